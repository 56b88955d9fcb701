/*
 * Builds the addresses of the shop and the offers and hands them to the shell to open. Opening the
 * offers first raises an event with the source, which a listener can log.
 */
#include "Lark/Ads/Services/WebStoreService.h"

#include <utility>

#include "Core/Text.h"
#include "Lark/Shell/Navigation/URL.h"

namespace Lark::Ads {

// Keeps a reference to the link settings, so they must outlive the service.
WebStoreService::WebStoreService(LinkSettings const& links, std::set<std::string> supportedLocalizations)
    : _links(links), _supportedLocalizations(std::move(supportedLocalizations))
{
}

void WebStoreService::OpenWebStore(Api::UserObjectPtr const& /*user*/, std::string_view /*source*/) const
{
    Shell::URL::Open(_links.WebStore);
}

void WebStoreService::OpenOffersWithUser(Api::UserObjectPtr const& user, std::string const& source) const
{
    OnOffersOpened(source);
    // Lower case matches the set: "FI" finds "fi" and leads to "/fi/offerslark", while a language
    // outside the set leads to "/offerslark".
    auto const language = user ? Text::ToLower(user->Language) : "";
    Shell::URL::Open(
        _links.ProductSite + "/" + (_supportedLocalizations.contains(language) ? language + "/" : "") + "offerslark");
}

}

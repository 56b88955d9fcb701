#pragma once

#include <set>
#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/Services.h"

namespace Lark::Ads {

// Opens the web shop and the offers on the product's site. The caller passes the place in the application that the user
// came from.
class WebStoreService final : public IAppService {
public:
    // Settings with the countries that have the buttons; see UserAppSettingsService.
    static constexpr char LarkWebStoreEnabledCountriesKey[] = "LarkWebStoreEnabledCountries";
    static constexpr char LarkWebOffersEnabledCountriesKey[] = "LarkWebOffersEnabledCountries";

    // The languages that have offers of their own, in lower case.
    WebStoreService(LinkSettings const& links, std::set<std::string> supportedLocalizations);

    Event<std::string const&> OnOffersOpened; // By whom.

    void OpenWebStore(Api::UserObjectPtr const& user, std::string_view source) const;
    void OpenOffersWithUser(Api::UserObjectPtr const& user, std::string const& source) const;

private:
    LinkSettings const& _links;
    std::set<std::string> _supportedLocalizations;
};

}

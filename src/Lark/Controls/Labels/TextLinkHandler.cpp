/*
 * Finds the link under a click on a label and acts on it. A link is a kind and its data with a
 * colon between them, and Follow chooses by the kind: a route or profile in the app, an address to
 * open, the support, or the handlers of OnCustomAction. An unknown kind does nothing.
 */
#include "Lark/Controls/Labels/TextLinkHandler.h"

#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Device/Links.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

void FollowUrl(std::string_view data)
{
    auto const config = Services::Get<AppConfig>();
    // Without the configuration the site is the default one of LinkSettings.
    auto const site = config ? config->LinkSettings.ProductSite : LinkSettings().ProductSite;
    std::string address(data);
    if (data == "terms" || data == "rcterms")
        address = site + "/terms-of-use/";
    else if (data == "privacy")
        address = site + "/privacy-policy/";
    else if (data == "cookies")
        address = site + "/cookies-policy/";
    else if (data.find("://") == data.npos)
        address = "https://" + address;
    Shell::URL::Open(address);
}

// A number as people write it: only digits count, and the plus sign before a country's code.
std::string PhoneNumber(std::string_view text)
{
    std::string number;
    for (auto const character : text) {
        // "+1 (555) 01-23" becomes "+15550123". A plus sign after the first accepted character is
        // dropped.
        if ((character >= '0' && character <= '9') || (character == '+' && number.empty()))
            number += character;
    }
    return number;
}

}

void TextLinkHandler::OnPointerClick(PointerEvent& event)
{
    // The label may be set in the template, or else is the one on this node.
    auto const label = _text ? _text.Get() : GetComponent<Label>();
    if (label)
        Follow(label->LinkAt(event.Position));
}

void TextLinkHandler::Follow(std::string_view link)
{
    auto const colon = link.find(':');
    auto const kind = link.substr(0, colon);
    // "user:42:Ada" gives the kind "user", the data "42:Ada" and the part "42". A link without a
    // colon is all kind and has no data.
    auto const data = colon == link.npos ? std::string_view() : link.substr(colon + 1);
    // Without what may follow behind another colon.
    auto const part = std::string(data.substr(0, data.find(':')));
    if (kind == "customAction") {
        OnCustomAction();
    } else if (kind == "route") {
        // Gets all the data, as a route may have colons of its own. The same goes for an address
        // below.
        Shell::Router::Next(std::string(data));
    } else if (kind == "url") {
        FollowUrl(data);
    } else if (kind == "user") {
        auto const id = StringExtensions::AsLong(part);
        // Neither an id of 0 nor the signed-in user's own opens a profile.
        if (id != 0 && id != Shell::SignedInUserId())
            Shell::Router::Next("/profile/" + std::to_string(id));
    } else if (kind == "email") {
        Shell::URL::Open("mailto:" + part);
    } else if (kind == "call") {
        Shell::URL::Open("tel:" + PhoneNumber(part));
    } else if (kind == "open" && part == "support") {
        Shell::Support::OpenSupport();
    }
}

MemberTable const& TextLinkHandler::Members()
{
    static auto const table = MemberTable::Of<TextLinkHandler>({
        Field<&TextLinkHandler::_text>().Optional(),
        Field<&TextLinkHandler::OnCustomAction>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<TextLinkHandler>("TextLinkHandler");

}

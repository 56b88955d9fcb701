/*
 * Ties the web shop's button to a setting: the base class gets the condition from IsOpen and the
 * node from Target, and a tap opens the shop for the current user.
 */
#include "Lark/Ads/Screens/ExternalLinksElement.h"

#include "Lark/Ads/Services/WebStoreService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/UserAppSettingsService.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Ads {

bool ExternalLinksElement::IsOpen() const
{
    // The key belongs to WebStoreService, and the settings service decides whether it is enabled
    // for this user.
    return Services::Need<Shell::UserAppSettingsService>().TryIsEnabledForUser(
        WebStoreService::LarkWebStoreEnabledCountriesKey);
}

void ExternalLinksElement::OnClick_WebStore()
{
    Services::Need<WebStoreService>().OpenWebStore(Services::Need<Shell::CurrentUser>().User(), "ExternalLinksElement");
}

MemberTable const& ExternalLinksElement::Members()
{
    static auto const table = MemberTable::Of<ExternalLinksElement>({
        Field<&ExternalLinksElement::_shopButton>(),
        Handler<&ExternalLinksElement::OnClick_WebStore>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ExternalLinksElement>("ExternalLinksElement");

}

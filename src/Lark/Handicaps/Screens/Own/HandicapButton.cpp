#include "Lark/Handicaps/Screens/Own/HandicapButton.h"

#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Own/HandicapOverlay.h"
#include "Lark/Handicaps/Screens/Own/ProviderHandicapOverlay.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

// For Iceland and Denmark the button has settings of its own, apart from those of the logins.
static bool IsProviderOffered()
{
    auto const& settings = Services::Need<Settings::AppSettingsService>();
    switch (Whs().Manager.ProviderType()) {
    case WHSProvider::GSI:
        return settings.GetBool("IsGISEnabled", true);
    case WHSProvider::DGU:
        return settings.GetBool("IsDGUEnabled", true);
    default:
        return HasActiveProvider();
    }
}

void HandicapButton::OnCreate() { GetComponent<Button>()->OnClick.Add(this, &HandicapButton::OnClick_Handicap); }

void HandicapButton::OnClick_Handicap()
{
    if (!ProviderAPI::IsReady())
        return;
    if (IsProviderOffered())
        OpenHandicap();
    else
        HandicapOverlay::Open();
}

void HandicapButton::OpenHandicap()
{
    if (!Whs().Manager.Current())
        HandicapOverlay::Open();
    else if (Whs().Manager.ProviderType() != WHSProvider::SGF)
        ProviderHandicapOverlay::Open();
    else if (Whs().Manager.IsLoggedIn())
        Whs().OpenHistory();
    else
        Whs().OpenProvider();
}

static auto const Registered = ComponentType::Add<HandicapButton>("HandicapButton");

}

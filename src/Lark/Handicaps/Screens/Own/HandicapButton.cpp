#include "Lark/Handicaps/Screens/Own/HandicapButton.h"

#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Own/HandicapOverlay.h"
#include "Lark/Handicaps/Screens/Own/ProviderHandicapOverlay.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void HandicapButton::OnCreate() { GetComponent<Button>()->OnClick.Add(this, &HandicapButton::OnClick_Handicap); }

void HandicapButton::OnClick_Handicap()
{
    if (ProviderAPI::IsReady())
        OpenHandicap();
}

void HandicapButton::OpenHandicap()
{
    if (!HasActiveProvider())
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

#include "Lark/Maps/Screens/Hole/ShotPlanner.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Stage/Component.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

// Keeps its node on the green, so that the end of the plan can be seen above the dimmer of the map's hint.
class GPSViewOnboardingGreenIndicator final : public Stage::Component {
    void OnLateUpdate() override
    {
        GetNode()->SetWorldPosition(MapManager::Instance().ShotPlanner().EndPoint()->WorldPosition());
    }
};

static auto const Registered =
    Stage::ComponentType::Add<GPSViewOnboardingGreenIndicator>("GPSViewOnboardingGreenIndicator");

}

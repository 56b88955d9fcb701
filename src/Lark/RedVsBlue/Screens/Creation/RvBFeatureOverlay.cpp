#include "Lark/RedVsBlue/Screens/Creation/RvBFeatureOverlay.h"

#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

using GameSession::GameService;

void RvBFeatureOverlay::Open()
{
    Shell::AppCanvas::Instance()->OpenResourceToView(
        "UI/Overlays/RvBFeatureOverlay", /*ignoreStatusBarAndSafeArea=*/true);
    Services::Need<GameService>().Analytics.Log("RvBFeatureOverlayOpened");
}

void RvBFeatureOverlay::CreateRvBEvent()
{
    Services::Need<GameService>().Analytics.TrackRvBCreate();
    Close();
    Shell::Router::Next("/rvb/create");
}

void RvBFeatureOverlay::Close() { Stage::PoolingSystem::Release(this); }

MemberTable const& RvBFeatureOverlay::Members()
{
    static auto const table = MemberTable::Of<RvBFeatureOverlay>({
        Handler<&RvBFeatureOverlay::CreateRvBEvent>(),
        Handler<&RvBFeatureOverlay::Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBFeatureOverlay>("RvBFeatureOverlay");

}

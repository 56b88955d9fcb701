#include "Lark/Tournaments/Screens/Creation/MultiroundFeatureOverlay.h"

#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

void MultiroundFeatureOverlay::Open()
{
    Shell::AppCanvas::Instance()->OpenResourceToView(
        "UI/Overlays/MultiroundFeatureOverlay", /*ignoreStatusBarAndSafeArea=*/true);
}

void MultiroundFeatureOverlay::CreateUserTournament()
{
    Services::Need<GameSession::GameService>().Analytics.TrackUserTournamentCreate();
    Close();
    Shell::Router::Next("/multiround/create");
}

void MultiroundFeatureOverlay::Close() { Stage::PoolingSystem::Release(this); }

MemberTable const& MultiroundFeatureOverlay::Members()
{
    static auto const table = MemberTable::Of<MultiroundFeatureOverlay>({
        Handler<&MultiroundFeatureOverlay::CreateUserTournament>(),
        Handler<&MultiroundFeatureOverlay::Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundFeatureOverlay>("MultiroundFeatureOverlay");

}

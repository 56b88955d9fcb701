#include "Lark/Tournaments/Screens/Creation/TournamentCreatedOverlay.h"

#include <utility>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

void TournamentCreatedOverlay::Open(std::string_view templatePath, std::function<void()> addFirstRound)
{
    if (s_open)
        return;
    s_open = Shell::AppCanvas::Instance()->OpenResourceToView<TournamentCreatedOverlay>(
        templatePath, /*ignoreStatusBarAndSafeArea=*/true);
    s_open->_addFirstRound = std::move(addFirstRound);
    TaskUtils::Forget(s_open->SlideIn());
}

void TournamentCreatedOverlay::CloseIfOpen() { Stage::PoolingSystem::Release(s_open); }

Task<> TournamentCreatedOverlay::SlideIn()
{
    auto const sheet = _slideAnimation->GetNode();
    sheet->SetActive(false);
    co_await _delay.Only(TaskUtils::SafeDelay(int(_openDelay * 1000)));
    sheet->SetActive(true);
    Stage::Layout::Rebuild(sheet);
    _slideAnimation->Open();
}

Task<> TournamentCreatedOverlay::OnClick_Ok()
{
    auto const addFirstRound = std::exchange(_addFirstRound, {});
    if (!addFirstRound)
        co_return;
    addFirstRound();
    _slideAnimation->CloseAndHide();
    co_await _delay.Only(TaskUtils::SafeDelay(int(_closeDelay * 1000)));
    Stage::PoolingSystem::Release(this);
}

MemberTable const& TournamentCreatedOverlay::Members()
{
    static auto const table = MemberTable::Of<TournamentCreatedOverlay>({
        Field<&TournamentCreatedOverlay::_slideAnimation>(),
        Field<&TournamentCreatedOverlay::_openDelay>(),
        Field<&TournamentCreatedOverlay::_closeDelay>(),
        Handler<&TournamentCreatedOverlay::OnClick_Ok>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<TournamentCreatedOverlay>("TournamentCreatedOverlay");

}

#include "Lark/Tournaments/Screens/Rounds/MultiroundCourseConfigHoles.h"

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Round/CourseSetupBlocks.h"
#include "Lark/Setup/Screens/Round/SetupErrors.h"
#include "Lark/Setup/Screens/StartHoles.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Game::HolesType;
namespace GameManager = GameSession::GameManager;

void MultiroundCourseConfigHoles::Setup(Game::EventRoundPtr const& round)
{
    _round = round;
    auto const holes = round->HolesType();
    _holeFormat->SetTerm(holes == HolesType::Front9 ? "UIGameSetupViewScript_3_1"
            : holes == HolesType::Back9             ? "UIGameSetupViewScript_3_3"
                                                    : "UIGameSetupViewScript_3_2");
    _startingHole->SetText(std::to_string(round->StartHole()));
}

void MultiroundCourseConfigHoles::OnClick_PickHoleFormat()
{
    Setup::SelectHolesTypeOverlay::Open(_round, /*ignoreGameSync=*/!_sendsChanges);
}

void MultiroundCourseConfigHoles::OnClick_PickStartingHole()
{
    auto const onPicked = [self = Handle(this)](int hole) {
        if (self)
            TaskUtils::Forget(self->OnStartingHolePicked(hole));
    };
    Setup::StartHoles::Pick(_round, _round->StartHole(), "RoundConfig_StartingHoleText", onPicked);
}

Task<> MultiroundCourseConfigHoles::OnStartingHolePicked(int hole)
{
    auto const game = GameManager::Current();
    auto const round = game->GetRoundById(_round->Id());
    if (!round)
        co_return;
    Setup::StartHoles::SetForAll(*game, *round, hole);
    GameManager::SetCurrentHole(hole);
    if (!_sendsChanges)
        co_return;
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error = co_await GameManager::ForceRefreshCurrentGame();
    Setup::ReportError(error, "MultiroundCourseConfigHoles", "OnStartingHolePicked");
}

MemberTable const& MultiroundCourseConfigHoles::Members()
{
    static auto const table = MemberTable::Of<MultiroundCourseConfigHoles>({
        Field<&MultiroundCourseConfigHoles::_holeFormat>(),
        Field<&MultiroundCourseConfigHoles::_startingHole>(),
        Field<&MultiroundCourseConfigHoles::_sendsChanges>(),
        Handler<&MultiroundCourseConfigHoles::OnClick_PickHoleFormat>(),
        Handler<&MultiroundCourseConfigHoles::OnClick_PickStartingHole>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundCourseConfigHoles>("MultiroundCourseConfigHoles");

}

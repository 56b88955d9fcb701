#include "Lark/Setup/Screens/StartHoles.h"

#include "Lark/Controls/Input/Pickers/PickerInt.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Setup::StartHoles {

using namespace Game;
namespace GameManager = GameSession::GameManager;
using Texts::ScriptLocalization::Get;

std::pair<int, int> Range(EventRoundPtr const& round)
{
    auto const holes = round ? round->HolesType() : HolesType::Full18;
    return {holes == HolesType::Back9 ? 10 : 1, holes == HolesType::Front9 ? 9 : 18};
}

void Pick(EventRoundPtr const& round, int current, std::string_view descriptionTerm, std::function<void(int)> onPicked)
{
    auto const [first, last] = Range(round);
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<Controls::PickerInt>("UI/Elements/PickerInt")
        ->Setup(Get("PickStartingHole_Title"), first, last, std::move(onPicked), Get(descriptionTerm),
            /*startIndex=*/0, current);
}

void SetForAll(GameEvent& game, EventRound& round, int hole)
{
    round.SetStartHole(hole);
    for (auto const& group : game.GetGroups(round.Id()))
        group->SetStartHole(hole);
}

void GoOn()
{
    GameManager::SetCurrentHole(GameSession::GameScoringUtils::GetFirstHoleWithoutScore(
        GameManager::Current(), GameManager::CurrentRound(), GameManager::CurrentGroup()));
}

}

#include "Lark/Setup/Screens/Contests/ContestHolePicker.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Contests/ContestViewContestElement.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;

void ContestHolePicker::Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    _events.Clear();
    auto const course = game && round ? game->GetCourseByRoundId(round->Id()) : nullptr;
    _scrollRect->GetNode()->SetActive(course != nullptr);
    if (!course)
        return;
    _events += ContestEvents::OnContestHoleSelected.Add([this](Game::ContestType type, int hole, bool isSelected) {
        TaskUtils::Forget(UpdateSelectedHoles(type, hole, isSelected));
    });
    _events += ContestEvents::OnContestHolesOpened.Add([this] { _scrollRect->SetNormalizedPosition({0, 0}); });
    _closestToPin->Setup(round, Game::ContestType::ClosestToPin, *course);
    _longestDrive->Setup(round, Game::ContestType::LongestDrive, *course);
    _straightestDrive->Setup(round, Game::ContestType::StraightestDrive, *course);
}

void ContestHolePicker::Update(Game::EventRoundPtr const& round)
{
    if (!round)
        return;
    for (auto const& block : {_closestToPin, _longestDrive, _straightestDrive})
        block->UpdateCurrentHoles(round);
}

void ContestHolePicker::Clear()
{
    _events.Clear();
    for (auto const& block : {_closestToPin, _longestDrive, _straightestDrive})
        block->ResetUI();
}

Task<> ContestHolePicker::UpdateSelectedHoles(Game::ContestType type, int holeNumber, bool isSelected)
{
    if (type == Game::ContestType::None)
        co_return;
    co_await ChangeRound([=](Game::GameEvent& game, Game::EventRoundPtr const& round) {
        auto& contests = round->Contests;
        auto& holes = type == Game::ContestType::ClosestToPin ? contests.ClosestToPin
            : type == Game::ContestType::LongestDrive         ? contests.LongestDrive
                                                              : contests.StraightestDrive;
        std::erase(holes, holeNumber);
        if (isSelected)
            holes.push_back(holeNumber);
        std::ranges::sort(holes);
        game.OnPropertyChanged(); // Keeps an answer that is under way from undoing it.
    });
    Update(GameManager::CurrentRound());
}

MemberTable const& ContestHolePicker::Members()
{
    static auto const table = MemberTable::Of<ContestHolePicker>({
        Field<&ContestHolePicker::_scrollRect>(),
        Field<&ContestHolePicker::_closestToPin>(),
        Field<&ContestHolePicker::_longestDrive>(),
        Field<&ContestHolePicker::_straightestDrive>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ContestHolePicker>("ContestHolePicker");

}

#include <algorithm>
#include <vector>

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Play/Screens/GameView.h"
#include "Lark/Setup/Screens/Contests/ContestViewContestElement.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

namespace GameManager = GameSession::GameManager;

// Puts contests on the holes of the current round.
class ContestSetupView final : public Play::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ContestSetupView, GameView>({
            Field<&ContestSetupView::_scrollRect>(),
            Field<&ContestSetupView::_closestToPin>(),
            Field<&ContestSetupView::_longestDrive>(),
            Field<&ContestSetupView::_straightestDrive>(),
            Handler<&ContestSetupView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool, Game::GameEventPtr const& game, Game::EventRoundPtr const& round,
        Game::RoundGroupPtr const&) override
    {
        _events.Clear();
        auto const course = game && round ? game->GetCourseByRoundId(round->Id()) : nullptr;
        _scrollRect->GetNode()->SetActive(course != nullptr);
        if (!course)
            return;
        _events += ContestEvents::OnContestHoleSelected.Add(
            [this](ContestType type, int hole, bool isSelected) { UpdateSelectedHoles(type, hole, isSelected); });
        _events += ContestEvents::OnContestMeasuringChanged.Add(MarkChanged);
        _events += ContestEvents::OnContestHolesOpened.Add([this] { _scrollRect->SetNormalizedPosition({0, 0}); });
        _closestToPin->Setup(round, ContestType::ClosestToPin, *course);
        _longestDrive->Setup(round, ContestType::LongestDrive, *course);
        _straightestDrive->Setup(round, ContestType::StraightestDrive, *course);
    }

    // An answer of the server replaces the round that the blocks edit.
    void OnCurrentGameChanged(
        Game::GameEventPtr const&, Game::EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        if (!round)
            return;
        for (auto const& block : {_closestToPin, _longestDrive, _straightestDrive})
            block->UpdateCurrentHoles(round);
    }

    void OnClose() override
    {
        _events.Clear();
        for (auto const& block : {_closestToPin, _longestDrive, _straightestDrive})
            block->ResetUI();
        TaskUtils::Forget(GameManager::ForceIndependentSync());
    }

    void UpdateSelectedHoles(ContestType type, int holeNumber, bool isSelected)
    {
        auto const round = GameManager::CurrentRound();
        if (!round || type == ContestType::None)
            return;
        auto& contests = round->Contests;
        auto& holes = type == ContestType::ClosestToPin ? contests.ClosestToPin
            : type == ContestType::LongestDrive         ? contests.LongestDrive
                                                        : contests.StraightestDrive;
        std::erase(holes, holeNumber);
        if (isSelected)
            holes.push_back(holeNumber);
        std::ranges::sort(holes);
        MarkChanged();
        OnCurrentGameChanged(GameManager::Current(), round, nullptr);
    }

    // Saves the edit on the device, and keeps an answer that is under way from undoing it.
    static void MarkChanged() { GameManager::Current()->OnPropertyChanged("Rounds"); }

    void OnClick_Previous() { Shell::Router::PreviousOrDefault(); }

    Handle<Stage::ScrollView> _scrollRect;
    Handle<ContestViewContestElement> _closestToPin;
    Handle<ContestViewContestElement> _longestDrive;
    Handle<ContestViewContestElement> _straightestDrive;
    Subscriptions _events;
};

static auto const Registered = Stage::ComponentType::Add<ContestSetupView>("ContestSetupView");

}

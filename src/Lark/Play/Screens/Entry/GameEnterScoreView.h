#pragma once

#include <cstdint>
#include <memory>

#include "Core/ViewInterfaces.h"
#include "Lark/Ads/Screens/TopBarAdController.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/Play/Services/HoleInPlay.h"

namespace Lark::GameSession {

class GameViewTopBar;

}

namespace Lark::Stage {

class ScrollView;

}

namespace Lark::Statistics {

class HoleStatsView;

}

namespace Lark::Play {

class EnterScoreViewOnboarding;
class HoleScoresController;
class ScoreEntryHead;
class ScoreSheet;
struct ScoreEntryOutcome;

// Where a group enters its scores. A tap on a row opens the keyboard; when a hole is complete the view moves on to the
// next, and after the last it offers to end the round.
class GameEnterScoreView final : public GameSession::GameView, public Ads::ICornerAdView, public IRefreshable {
public:
    static MemberTable const& Members();

    Ads::InHouseAdUnit CornerAdUnit() const override { return Ads::InHouseAdUnit::ScoreEntryCorner; }
    void Refresh() override; // And go to the first hole without a score.
    void AdvanceToNextHole(bool stopAtPlayed);

private:
    using GameView::OnClose;
    using GameView::OnOpen;

    void OnCreate() override;
    void OnRectChanged() override;
    void OnGameViewOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious, Game::GameEventPtr const& game,
        Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override;
    void OnClose() override;
    void OnCurrentGameChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group) override;
    void OnFocusRegained() override { _updateHoleOnNextSync = true; }

    bool LeavesWhatWasRemoved(Game::GameEventPtr const& game, Game::EventRound const& round);
    void Setup();
    void ShowHead();
    void Arrange();
    void OnHoleSelected(int holeNumber);
    bool GoOn(); // Once the hole has got its scores on any phone. Announces the next.
    void GoTo(int hole); // As the group goes on.

    void EnterScoreClicked(int64_t playerId);
    void OnEnterScoreOverlayClosed(ScoreEntryOutcome const& outcome);
    Task<> FollowUpEntry(int playedHole);
    bool GoesBackToUnplayed();
    Task<> AskWhatIsDue();
    Task<> AnnounceNextHole();

    void OnClick_ResolveMatchplayResults();
    Task<> OnClick_TakePlace();
    void OnClick_EnterContestResults();

    Handle<GameSession::GameViewTopBar> _topBar;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<ScoreEntryHead> _head;
    Handle<ScoreSheet> _sheet;
    Handle<HoleScoresController> _holeScoresController;
    Handle<Stage::Node> _matchPlayTieButton;
    Handle<Stage::Node> _onlookerPanel;
    Handle<Stage::Node> _takePlaceButton;
    Handle<Statistics::HoleStatsView> _holeStatsElement;
    Handle<EnterScoreViewOnboarding> _onboarding;

    bool _isShown = false; // The game has been loaded, and the view isn't closed.
    bool _scoreEntryOpen = false;
    bool _updateHoleOnNextSync = false;
    Game::HolesType _shownHoles = Game::HolesType::Full18;
    int _shownStartHole = 0;
    int _playedHole = 0; // After which the next one is still to be announced.
    int64_t _shownGroupId = 0;
    // In which the golfer was last seen as a player. Whoever leaves it and joins again gets another object.
    std::weak_ptr<Game::GameEvent> _playedGame;
    HoleInPlay _holeInPlay;
    Subscription _overlayClosing;
    Stage::LatestLoad _followUp{this};
};

}

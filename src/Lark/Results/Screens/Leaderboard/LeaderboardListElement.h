/*
 * Declares a leaderboard row and the scorecard below it, which the row fills through its
 * ScorecardController when that calls back.
 */
#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Lark/Results/Screens/Leaderboard/ScorecardController.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {
class PlayerBadge;
}

namespace Lark::Controls {

class CountryFlagImage;

}

namespace Lark::Play {

class RudevIndicators;

}

namespace Lark::Results {

class ScorecardBuilder;
class ScorecardExtraButtons;

// The card that opens below a player or a team: both nines, the totals and the buttons.
class ScorecardElement final : public Stage::Component {
public:
    static MemberTable const& Members();
    // Can be called again for another card; it sets both nines, the totals and the buttons anew.
    void Init(BoardContext const& board, Game::Scorecard const& card);

private:
    Handle<ScorecardBuilder> _out;
    Handle<ScorecardBuilder> _in;
    Handle<Stage::Label> _score;
    Handle<Stage::Label> _position;
    Handle<ScorecardExtraButtons> _buttons;
};

// A player or a team on the leaderboard.
class LeaderboardListElement final : public Stage::Component {
public:
    static MemberTable const& Members();
    // Keeps onOpened for as long as the row shows this card, so whatever it captures must live
    // that long. It is called with the card's height on each opening, not on closing, and must not
    // be empty.
    void SetData(
        BoardContext const& board, Game::ScorecardPtr const& card, std::function<void(float cardHeight)> onOpened);

private:
    void ShowScore(BoardContext const& board, Game::Scorecard const& card);

    Handle<Stage::Label> _position;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    Handle<Stage::Label> _toPar;
    Handle<Stage::Label> _thru;
    Handle<Stage::Label> _score;
    Handle<Play::RudevIndicators> _lives;
    Handle<Stage::Node> _skinsImage;
    Handle<Stage::Node> _hiddenHolesIcon;
    Handle<Stage::Node> _friendIndicator;
    Handle<Controls::CountryFlagImage> _flag;
    Handle<Handicaps::PlayerBadge> _badge;
    Handle<ScorecardController> _scorecardController;
    // Filled only by the callback that SetData gives to _scorecardController.
    Handle<ScorecardElement> _scorecard;
};

}

#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Lark/Results/Screens/Leaderboard/ScorecardController.h"
#include "Stage/Text/Label.h"

namespace Lark::Stage {

class Box;

}

namespace Lark::Results {

class ScorecardBuilder;
class ScorecardExtraButtons;

// A player with the handicap, or a team with its players. An arrow marks the side that leads, a cup the winner.
class BetterLeaderboardMatchplayListElementSide final : public Stage::Component {
public:
    static MemberTable const& Members();
    void SetData(BoardContext const& board, Game::MatchplayData const& match, Game::MatchPlayWinner side);

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _firstLine;
    Handle<Stage::Label> _secondLine;
    Handle<Stage::Label> _teamMark; // Beside the team's name.
    Handle<Stage::Label> _playerMark;
};

// Both sides of a match with the result between them, on the leaderboard and on a final card. The left side is red.
class BetterLeaderboardMatchplayListElement final : public Stage::Component {
public:
    static MemberTable const& Members();
    void SetData(BoardContext const& board, Game::MatchplayData const& match);

private:
    Handle<BetterLeaderboardMatchplayListElementSide> _leftSide;
    Handle<BetterLeaderboardMatchplayListElementSide> _rightSide;
    Handle<Stage::Box> _resultBg;
    Handle<Stage::Label> _resultText;
    Handle<Stage::Label> _thruText;
};

// A match on the leaderboard, with the card that opens below it.
class LeaderBoardMatchPlayListElement final : public Stage::Component {
public:
    static MemberTable const& Members();
    void SetData(
        BoardContext const& board, Game::MatchplayDataPtr const& match, std::function<void(float cardHeight)> onOpened);

private:
    void FillCard(BoardContext const& board, Game::MatchplayData const& match);

    Handle<BetterLeaderboardMatchplayListElement> _header;
    Handle<ScorecardController> _scorecardController;
    Handle<ScorecardBuilder> _out;
    Handle<ScorecardBuilder> _in;
    Handle<ScorecardExtraButtons> _buttons;
};

}

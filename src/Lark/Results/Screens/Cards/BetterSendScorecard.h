/*
 * Declares a card with two public ways to fill it, one for a player's or a team's scorecard and
 * one for a match. Each sets anew which parts are visible, so the same card may go from one to the
 * other.
 */
#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Stage/Component.h"

namespace Lark::Media {

class UserAvatar;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

class BetterLeaderboardMatchplayListElement;
class RoundSummaryMatchPlayScorecard;
class RoundSummaryScorecard;

// The final card of a player, a team or a match (template UI/Results/Cards/Card).
class BetterSendScorecard final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(BoardContext const& board, Game::Scorecard const& scorecard);
    // Needs a match that is not null; the statistics stay hidden.
    void SetDataMatchplay(BoardContext const& board, Game::MatchplayDataPtr const& match);

private:
    // Comes first in both public methods, before the parts of the chosen layout are filled.
    void ShowRound(BoardContext const& board, bool isMatch);
    void ShowPlayer(BoardContext const& board, int64_t playerId);
    // Takes the id of a team, either of the game or of a group in the round.
    void ShowTeam(BoardContext const& board, int64_t cardId);
    void RefreshStatistics(Game::HoleScores const& holeScores, int64_t playerId);

    Handle<Stage::Node> _owner; // The line with the avatar, the title and the tee.
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subtitle;
    Handle<Stage::Node> _tee;
    Handle<Stage::Label> _teebox;
    Handle<Stage::Label> _gameName;
    Handle<Stage::Label> _golfClub;
    Handle<Stage::Label> _roundDate;
    Handle<RoundSummaryScorecard> _scorecard;
    Handle<RoundSummaryMatchPlayScorecard> _matchPlayScorecard;
    Handle<BetterLeaderboardMatchplayListElement> _leaderBoardMatchPlayListElement;
    Handle<Stage::Node> _statistics;
    Handle<Stage::Label> _fairways;
    Handle<Stage::Label> _putts;
    Handle<Stage::Label> _gir;
};

}

/*
 * Declares the component that sets the two sides of an event against each other, with private
 * setters that each take a part of Setup's work. The model and style types are only
 * forward-declared, so a source file that builds or reads them must include their headers itself.
 */
#pragma once

#include <string>

#include "Stage/Component.h"

namespace Lark::Game {
class SuperGameEvent;
}

namespace Lark::Stage {
class Box;
class Label;
}

namespace Lark::GameSession {
struct RvBSuperEventResults;
}

namespace Lark::Shell {
struct GameLeaderboardStyle;
}

namespace Lark::RedVsBlue {

// The two sides with their points, and who leads.
class RvBLeaderboardVersusElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // `roundId` is that of the round that is being looked at, or 0.
    void Setup(Game::SuperGameEvent const& superGame, GameSession::RvBSuperEventResults const& results, int64_t roundId,
        Shell::GameLeaderboardStyle const& style);
    void Clear();

private:
    void SetRoundStatus(GameSession::RvBSuperEventResults const& results, int64_t roundId);
    void SetLeader(double lead, bool isFinal, Shell::GameLeaderboardStyle const& style); // Positive for the left.
    void SetProjection(std::string const& left, std::string const& right);

    Handle<Stage::Box> _playerScoreIndicator;
    // At most one arrow is active, and none at a tie.
    Handle<Stage::Node> _leftSideArrow;
    Handle<Stage::Node> _rightSideArrow;
    // Active only for the winner of a finished event.
    Handle<Stage::Node> _leftSideFill;
    Handle<Stage::Node> _rightSideFill;
    Handle<Stage::Label> _leftTeamNameText;
    Handle<Stage::Label> _rightTeamNameText;
    Handle<Stage::Label> _leftTeamScoreText;
    Handle<Stage::Label> _rightTeamScoreText;
    // Both projections are blank once the event or the viewed round is finished.
    Handle<Stage::Label> _leftTeamProjectedScoreText;
    Handle<Stage::Label> _rightTeamProjectedScoreText;
    Handle<Stage::Label> _roundStatusTitle;
};

}

/*
 * Declares the row for one round. The caller supplies the number and format, and since Setup sets
 * each text anew, a pooled row can be filled again for another round.
 */
#pragma once

#include <cstdint>

#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::GameSession {
struct RvBRoundResult;
}

namespace Lark::Shell {
struct GameLeaderboardStyle;
}

namespace Lark::RedVsBlue {

// The points of both sides in one round.
class RvBScoringWidgetRoundElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(GameSession::RvBRoundResult const& result, int roundNumber, Shell::GameLeaderboardStyle const& style,
        int64_t gameFormatId);

private:
    Handle<Stage::Label> _leftSideScoreText;
    Handle<Stage::Label> _rightSideScoreText;
    Handle<Stage::Label> _gameFormatText;
    Handle<Stage::Label> _roundText;
};

}

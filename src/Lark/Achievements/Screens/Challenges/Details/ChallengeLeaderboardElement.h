/*
 * Declares a leaderboard row that keeps the user's id for later clicks, but not the entry it was
 * filled from.
 */
#pragma once

#include <cstdint>
#include <string>

#include "Lark/GameSession/Model/Leaderboard.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

// A participant of a challenge: UI/Challenges/LeaderboardRow.
class ChallengeLeaderboardElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(GameSession::Leaderboard::Entry const& entry, std::string const& defaultScore); // That is shown for 0.

private:
    void OnElementClick();

    Handle<Stage::Label> _name;
    Handle<Stage::Label> _position;
    Handle<Stage::Label> _score;

    // 0 stands for no user, which turns off the click and the heavier font.
    int64_t _userId = 0;
};

}

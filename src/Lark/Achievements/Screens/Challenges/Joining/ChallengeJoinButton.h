#pragma once

#include <functional>

#include "Core/Task.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"

namespace Lark::Achievements {

// Makes the button on its node join a challenge: OnClick="OnClick_JoinChallenge".
class ChallengeJoinButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(ChallengePtr challenge, std::function<void()> joinCallback);

private:
    Task<> OnClick_JoinChallenge();

    ChallengePtr _challenge;
    std::function<void()> _joinCallback;
};

}

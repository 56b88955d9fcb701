#pragma once

#include "Stage/Component.h"

namespace Lark::Achievements {

// Leaves a challenge, or withdraws the consent to its terms.
class LeaveChallengeButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(bool useOptOutUI);

private:
    Handle<Stage::Node> _leaveChallenge;
    Handle<Stage::Node> _optOut;
};

}

#pragma once

#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"

namespace Lark::Achievements {

class ChallengeHighlightElement;

// Congratulates the golfer on challenges that have just been completed.
class ChallengeCompletedView final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(ChallengeList const& challenges); // Nothing opens for none.

private:
    void SetChallenges(ChallengeList const& challenges);
    void Close();

    Handle<ChallengeHighlightElement> challengeElement;
    Handle<Stage::Node> content;
};

}

/*
 * Declares a promotion page whose owner supplies the challenge and the action that moves to the
 * next page.
 */
#pragma once

#include <functional>

#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

class ChallengeImage;

// A page of the promotion: UI/Challenges/PromoPage.
class ChallengePromoElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Challenge const& challenge, std::function<void()> changePageAction);
    void FlipLogo(bool backside); // The page changes once the back shows.

private:
    Handle<Stage::Label> _nameText;
    Handle<Stage::Label> _descriptionText;
    Handle<Stage::Label> _timeLeft;
    Handle<Stage::Label> _daysCaption;
    Handle<Stage::Label> _participants;
    Handle<ChallengeImage> _challengeImage;

    // Set in Setup and handed to the image on each flip; runs only when the flip ends on the back.
    std::function<void()> _changePageAction;
};

}

/*
 * Declares an overlay of promotion pages that share one join button. The challenges and their page
 * elements are kept in the same order, so one page index serves both.
 */
#pragma once

#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Controls/Overlays/SlideOverlay.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

class UIPagingComponent;

}

namespace Lark::Stage {

class Button;
class Graphic;
class Label;

}

namespace Lark::Achievements {

class ChallengePromoElement;

// Offers challenges before a round is set up, one on each page, and then goes on to the route.
class ChallengePromotionOverlay final : public Controls::SlideOverlay {
public:
    static MemberTable const& Members();

    static void Open(ChallengeList promos, std::string routeTo); // Without any, nothing happens.

private:
    void Setup(ChallengeList promos, std::string routeTo);
    // The pager's current page, clamped to the range of _promos.
    std::size_t Page() const;
    void OnJoined(ChallengePtr const& challenge);
    Task<> AnimateNextPage();
    void SetJoinButton();
    Task<> OnClick_Join();
    void OnClick_Info();
    void OnClick_Skip();

    Handle<Stage::Node> _contentRoot;
    Handle<ChallengePromoElement> _challengePromoElement;
    Handle<Controls::UIPagingComponent> _pager;
    Handle<Stage::Graphic> _joinButtonBackground;
    Handle<Stage::Button> _joinButton;
    Handle<Stage::Label> _joinText;
    Handle<Stage::Node> _rect;
    float _closingSlidingTime = 0.5f;

    // Holds the copies so that the next Setup can release them.
    std::vector<Handle<ChallengePromoElement>> _promoElements;
    ChallengeList _promos;
    // May be empty; closing then goes nowhere.
    std::string _routeTo;
    // While it is active, OnClick_Skip does nothing.
    Stage::TweenSlot _closing;
    // Holds the half second between a finished flip and the page change.
    Stage::LatestLoad _pause{this, Stage::LatestLoad::Until::Released};
};

}

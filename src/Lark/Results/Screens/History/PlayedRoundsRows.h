#pragma once

#include "Core/Event.h"
#include "Lark/Results/Model/GameStats.h"
#include "Lark/Results/Services/UserRoundListsAPI.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

#include <functional>
#include <string_view>

namespace Lark::Controls {

class ListElementSidewaysSwipeComponent;
class ListScrollRect;
class SlideToDelete;

}

namespace Lark::Stage {

class CanvasGroup;
class Label;

}

namespace Lark::Results {

class PlayedGameElement;

// How many rounds of a kind there are: in all, this year and last year.
class PlayedRoundsHeader final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(GameStats const& stats, RoundPagerType type);

private:
    void SlideIn(float fromX);

    Handle<Stage::CanvasGroup> _totalRect;
    Handle<Stage::Label> _totalValue;
    Handle<Stage::Label> _currValue;
    Handle<Stage::Label> _prevValue;
    Handle<Stage::Label> _currYear;
    Handle<Stage::Label> _prevYear;
    float _fadeOffset = 80;
    float _animDuration = 0.3f;
    RoundPagerType _type = RoundPagerType::All;
    Stage::TweenSlot _sliding;
};

// The title of a year or a month.
class PlayedRoundsListHeader final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view text);
    // Until the next Setup it leaves the list together with this round, its last one.
    void CollapseWith(int64_t roundId, Event<int64_t>& onRoundDeleted, Controls::ListScrollRect& list);

private:
    void OnDisable() override { _deletions.End(); }

    Handle<Stage::Label> _text;
    Handle<Controls::ListElementSidewaysSwipeComponent> _slider;
    Subscription _deletions;
};

// A round in the list.
class PlayedRoundRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(LegacyRoundPtr const& round, int64_t userId);
    // Until the next Setup a swipe offers to delete the round. The callbacks come before and after the row slides away.
    void AllowDeleting(Controls::ListScrollRect& list, std::function<void()> onSlide, std::function<void()> onDeleted);

private:
    void OnClick_Delete();

    Handle<PlayedGameElement> _element;
    Handle<Controls::SlideToDelete> _slideToDelete;
    LegacyRoundPtr _round;
    std::function<void()> _onConfirmed;
    std::function<void()> _onCancelled;
};

}

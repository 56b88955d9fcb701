/*
 * Declares a card that keeps its own copies of the achievement and the click callback, so it
 * doesn't depend on the list it was filled from. It has content only after Setup or
 * SetupForOverlay, and either may be called again on the same card.
 */
#pragma once

#include <functional>

#include "Lark/Achievements/Model/Achievement.h"
#include "Stage/Component.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Button;
class Image;
class Label;

}

namespace Lark::Achievements {

class AchievementsProgressionBar;

// One achievement as a card: UI/Achievements/Card, and the larger EarnedCard.
class AchievementCardElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    using Callback = std::function<void(Achievement const&)>;

    void Setup(Achievement const& achievement, bool isCurrentUser, Callback onClick);
    void SetupForOverlay(Achievement const& achievement, Callback onClick);
    void PlayCollectAnimation(std::function<void()> callback);
    // Leaves the card unclickable until the next setup.
    void SetCollected();

    // The reference stays tied to the card: after another setup it shows the new achievement.
    Achievement const& GetAchievement() const { return _achievement; }

private:
    void SetupCommon(Achievement const& achievement, Callback onClick);
    bool TryShowUncollected();
    void ShowOwnProgress();
    void OnClick_Card();

    Handle<Stage::Label> _titleText;
    Handle<Stage::Image> _iconImage;
    Handle<Stage::Node> _collectImageNode;
    Handle<Stage::Button> _button;
    Handle<AchievementsProgressionBar> _achievementsProgressionBar;
    // The node that the collect animation moves and scales; its resting state is Y 0 and scale 1.
    Handle<Stage::Node> _animTransform;
    Handle<Stage::Label> _levelText;
    float _animStartDuration = 0.4f;
    Stage::Ease _animStartEase = Stage::Ease::InBack;
    float _animEndDuration = 0.4f;
    Stage::Ease _animEndEase = Stage::Ease::OutBack;

    Achievement _achievement;
    // May be empty, and a click then does nothing.
    Callback _onClick;
    Stage::TweenSlot _animSequence;
};

}

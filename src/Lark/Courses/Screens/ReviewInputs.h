#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Stage/Component.h"
#include "Stage/Tween.h"

namespace Lark::Stage {

class Button;
class CanvasGroup;
class Label;

}

// What a review is written with.
namespace Lark::Courses {

// Stars to tap: UI/Courses/StarInput.
class CourseReviewStarElement final : public Stage::Component {
public:
    using OnRatingToggled = std::function<void(std::string const& categoryKey, int rating)>;
    using OnAnimationFinished = std::function<void(int rating)>;

    static MemberTable const& Members();

    // The key is empty for the overall rating. Calls neither callback.
    void Setup(int initialRating, std::string key, OnRatingToggled onRatingToggled,
        OnAnimationFinished onAnimationFinished = {});
    void SetStarRating(int rating, bool animate, bool updateData); // With updateData it calls onRatingToggled.
    void Reset() { Setup(0, {}, {}); }

    void OnClick_Star(int starCount);

private:
    float TargetScale(std::size_t index) const { return int(index) < _currentRating ? 1 : 0; }
    void SetStarFill();
    void Animate();
    void KillTweens();

    std::vector<Handle<Stage::Node>> _stars; // The filled ones, which grow over their outlines.
    Stage::Ease _animationEase = Stage::Ease::OutCubic;
    bool _emptyOnRetoggle = false; // A tap on the chosen star clears the rating.

    int _currentRating = 0;
    std::string _categoryKey;
    OnRatingToggled _onRatingToggled;
    OnAnimationFinished _onAnimationFinished;
    std::vector<Stage::TweenPtr> _tweens;
};

// The stars of one category, with the words for both ends of its scale: UI/Courses/CategoryInput.
class CourseReviewCategoryElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string const& key, int rating, CourseReviewStarElement::OnRatingToggled onRatingToggled,
        CourseReviewStarElement::OnAnimationFinished onAnimationFinished = {});
    void Reset() { _reviewStarElement->Reset(); }

private:
    Handle<Stage::Label> _categoryTitle;
    Handle<Stage::Label> _lowerScaleKeyword;
    Handle<Stage::Label> _higherScaleKeyword;
    Handle<CourseReviewStarElement> _reviewStarElement;
};

// A tag to choose: UI/Courses/TagToggle. It only reports taps; its owner decides whether it is on.
class CourseReviewTagToggle final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string id, std::function<void(std::string const& id)> onClicked); // It is off and can be tapped.
    void SetToggleGraphic(bool isOn);
    void SetInteractable(bool isInteractable);
    void Reset();
    std::string const& TagId() const { return _tagId; }

    void OnClick_ToggleTag();

private:
    Handle<Stage::Button> _button;
    Handle<Stage::Label> _toggleText;
    Handle<Stage::CanvasGroup> _group;
    float _uninteractableAlpha = 0.5f;

    std::string _tagId;
    std::function<void(std::string const&)> _onClicked;
};

}

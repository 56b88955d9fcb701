/*
 * Takes the golfer's input for a review: star ratings, the categories around them and tags that
 * can be switched. A tap on a star passes through OnClick_Star to SetStarRating, which stores the
 * rating, reports it and then moves the stars to their new scale. The category element keeps no
 * rating, but hands key and callbacks on to its stars. Callbacks may set the same element up
 * again, so the order of steps around them matters.
 */
#include "Lark/Courses/Screens/ReviewInputs.h"

#include <cmath>

#include "Lark/Courses/Model/CourseReview.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

using namespace Stage;

namespace {

// No delay is set between the stars, so those that change move together.
constexpr float PerStarAnimDurationSeconds = 0.14f;

// For one star and for five.
std::pair<std::string, std::string> GetScaleWords(std::string const& key)
{
    using namespace CourseReviewUtils;
    using Texts::ScriptLocalization::Get;
    // The words describe the scale and do not always praise: five stars for difficulty mean
    // "Hard". A key not listed here gets two empty words.
    if (key == CategoryKeyValue || key == CategoryKeyCondition || key == CategoryKeyGreens)
        return {Get("Poor"), Get("Great")};
    if (key == CategoryKeyPace)
        return {Get("Slow"), Get("Fast")};
    if (key == CategoryKeyDifficulty)
        return {Get("Easy"), Get("Hard")};
    return {};
}

}

void CourseReviewStarElement::Setup(
    int initialRating, std::string key, OnRatingToggled onRatingToggled, OnAnimationFinished onAnimationFinished)
{
    _categoryKey = std::move(key);
    _onRatingToggled = std::move(onRatingToggled);
    _onAnimationFinished = std::move(onAnimationFinished);
    // Showing the initial rating is no choice of the golfer's, so neither callback is called for
    // it.
    SetStarRating(initialRating, /*animate=*/false, /*updateData=*/false);
}

void CourseReviewStarElement::OnClick_Star(int starCount)
{
    // With 3 stars set, a tap on the fourth gives 4. A tap on the third gives 0 if
    // _emptyOnRetoggle is set, and otherwise does nothing, not even a report.
    bool const isRetoggle = starCount == _currentRating;
    if (!isRetoggle || _emptyOnRetoggle)
        SetStarRating(isRetoggle ? 0 : starCount, /*animate=*/true, /*updateData=*/true);
}

void CourseReviewStarElement::SetStarRating(int rating, bool animate, bool updateData)
{
    // Stored before the callback, so that a Setup made from within it is not overwritten
    // afterwards.
    _currentRating = rating;
    // The key is passed as a copy too, because Setup replaces _categoryKey while the callback may
    // still be reading it.
    if (auto const onToggled = _onRatingToggled; updateData && onToggled) // A copy, since it may call Setup.
        onToggled(std::string(_categoryKey), rating);
    // Needed in both cases, or an earlier tween would go on changing scales that are set below.
    KillTweens();
    if (animate)
        Animate();
    else
        SetStarFill();
}

void CourseReviewStarElement::SetStarFill()
{
    for (std::size_t i = 0; i < _stars.size(); ++i)
        _stars[i]->SetLocalScale(TargetScale(i));
}

void CourseReviewStarElement::Animate()
{
    for (std::size_t i = 0; i < _stars.size(); ++i) {
        // Floats are compared with a tolerance. A star already at its target gets no tween, so the
        // list can stay empty.
        if (std::abs(_stars[i]->LocalScale().X - TargetScale(i)) < 1e-5f)
            continue;
        _tweens.push_back(
            Tweens::Scale(_stars[i].Get(), TargetScale(i), PerStarAnimDurationSeconds)->SetEase(_animationEase));
    }
    // With nothing to move, the finished callback is not called.
    if (_tweens.empty())
        return;
    // All tweens last equally long, so hooking the last one reports once for the whole row rather
    // than once for each star. The rating is read when it ends, not when it starts.
    _tweens.back()->OnComplete([this] {
        if (auto const onFinished = _onAnimationFinished)
            onFinished(_currentRating);
    });
}

void CourseReviewStarElement::KillTweens()
{
    // Empties the member before the first Kill; the old list lives on as the loop's own temporary.
    for (auto const& tween : std::exchange(_tweens, {}))
        tween->Kill();
}

void CourseReviewCategoryElement::Setup(std::string const& key, int rating,
    CourseReviewStarElement::OnRatingToggled onRatingToggled,
    CourseReviewStarElement::OnAnimationFinished onAnimationFinished)
{
    auto const [low, high] = GetScaleWords(key);
    _categoryTitle->SetText(CourseReviewUtils::CategoryTitle(key));
    _lowerScaleKeyword->SetText(low);
    _higherScaleKeyword->SetText(high);
    _reviewStarElement->Setup(rating, key, std::move(onRatingToggled), std::move(onAnimationFinished));
}

// A new tag starts switched off and can be tapped, whatever the element showed before.
void CourseReviewTagToggle::Setup(std::string id, std::function<void(std::string const&)> onClicked)
{
    _tagId = std::move(id);
    _onClicked = std::move(onClicked);
    // An empty id, as Reset passes it, gets a blank text without a lookup.
    _toggleText->SetText(_tagId.empty() ? "" : CourseReviewUtils::TagText(_tagId));
    SetToggleGraphic(false);
    SetInteractable(true);
}

void CourseReviewTagToggle::SetToggleGraphic(bool isOn)
{
    // A node can carry several looks, and all of them have to agree.
    for (auto const look : GetNode()->GetComponents<SelectionLook>())
        look->ShowSelected(isOn);
}

void CourseReviewTagToggle::SetInteractable(bool isInteractable)
{
    _button->SetInteractable(isInteractable);
    _group->SetAlpha(isInteractable ? 1 : _uninteractableAlpha);
}

// Also drops the callback, so a tap on a reset tag does nothing.
void CourseReviewTagToggle::Reset() { Setup({}, {}); }

// Only reports the tap. The look does not change here; that takes a call of SetToggleGraphic.
void CourseReviewTagToggle::OnClick_ToggleTag()
{
    if (auto const onClicked = _onClicked) // A copy, since it may call Setup.
        onClicked(std::string(_tagId));
}

MemberTable const& CourseReviewStarElement::Members()
{
    static auto const table = MemberTable::Of<CourseReviewStarElement>({
        Field<&CourseReviewStarElement::_stars>(),
        Field<&CourseReviewStarElement::_animationEase>(),
        Field<&CourseReviewStarElement::_emptyOnRetoggle>(),
        Handler<&CourseReviewStarElement::OnClick_Star>(),
    });
    return table;
}

MemberTable const& CourseReviewCategoryElement::Members()
{
    static auto const table = MemberTable::Of<CourseReviewCategoryElement>({
        Field<&CourseReviewCategoryElement::_categoryTitle>(),
        Field<&CourseReviewCategoryElement::_lowerScaleKeyword>(),
        Field<&CourseReviewCategoryElement::_higherScaleKeyword>(),
        Field<&CourseReviewCategoryElement::_reviewStarElement>(),
    });
    return table;
}

MemberTable const& CourseReviewTagToggle::Members()
{
    static auto const table = MemberTable::Of<CourseReviewTagToggle>({
        Field<&CourseReviewTagToggle::_button>(),
        Field<&CourseReviewTagToggle::_toggleText>(),
        Field<&CourseReviewTagToggle::_group>(),
        Field<&CourseReviewTagToggle::_uninteractableAlpha>(),
        Handler<&CourseReviewTagToggle::OnClick_ToggleTag>(),
    });
    return table;
}

static auto const RegisteredStars = ComponentType::Add<CourseReviewStarElement>("CourseReviewStarElement");
static auto const RegisteredCategory = ComponentType::Add<CourseReviewCategoryElement>("CourseReviewCategoryElement");
static auto const RegisteredTag = ComponentType::Add<CourseReviewTagToggle>("CourseReviewTagToggle");

}

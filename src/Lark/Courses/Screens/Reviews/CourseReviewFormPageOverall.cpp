/*
 * Takes the overall star rating and offers the tags that belong to it. Setup builds the chips for
 * the rating already in the form and shows them in full, while SetData sets up the stars at each
 * entry and leaves the chips alone. A new rating goes through SetRating, which clears the chosen
 * tags, rebuilds the chips and reveals them by a tween. A tap on a chip changes Review.Chips, and
 * RefreshChips then brings the chips in line with that list.
 */
#include <algorithm>
#include <array>

#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Screens/ReviewInputs.h"
#include "Lark/Courses/Screens/Reviews/CourseReviewFormPage.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// The stars, and the tags that go with so many.
class CourseReviewFormPageOverall final : public CourseReviewFormPage {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseReviewFormPageOverall, CourseReviewFormPage>({
            Field<&CourseReviewFormPageOverall::_title>(),
            Field<&CourseReviewFormPageOverall::_overallStars>(),
            Field<&CourseReviewFormPageOverall::_tagRoot>(),
            Field<&CourseReviewFormPageOverall::_reviewTagTemplate>(),
            Field<&CourseReviewFormPageOverall::_showMoreButton>(),
            Field<&CourseReviewFormPageOverall::_tagsTitle>(),
            Field<&CourseReviewFormPageOverall::_tagsCg>(),
            Field<&CourseReviewFormPageOverall::_animatedSpacer>(),
            Field<&CourseReviewFormPageOverall::_continueButton>(),
            Field<&CourseReviewFormPageOverall::_scrollRect>(),
            Handler<&CourseReviewFormPageOverall::ShowMoreTags>(),
        });
        return table;
    }

    void Setup(Form& form) override
    {
        CourseReviewFormPage::Setup(form);
        auto const course = Services::Need<CourseAPI>().GetById(form.CourseId);
        _title->SetText(
            course ? Get("CourseReview_HowWas", "", Texts::Outside(course->CourseName)) : Get("CourseReview_HowWasIt"));
        // A reveal still running would write over the full one set on the next line.
        _tagAnimation.Kill();
        RevealTags(1);
        ShowTags();
    }

    void SetData() override
    {
        _scrollRect->SetVerticalPosition(1);
        // Setup calls neither callback, so showing the stored rating does not run SetRating and
        // the chosen tags are kept.
        _overallStars->Setup(_form->Review.Overall, {}, [this](auto const&, int rating) { SetRating(rating); });
        _continueButton->SetInteractable(_form->Review.Overall > 0);
    }

private:
    static constexpr size_t InitialTagCount = 6;
    static constexpr size_t MaxChosenTags = 6;

    // Chosen tags never survive another rating.
    void SetRating(int rating)
    {
        constexpr float StarsFill = 0.14f;
        _form->Review.Overall = rating;
        // Must precede ShowTags, which reads the list to find the chosen tags.
        _form->Review.Chips.clear();
        _continueButton->SetInteractable(true);
        ShowTags();
        // Keeps the new chips at zero alpha during the tween's delay; without it they would show
        // in full before they fade in.
        RevealTags(0);
        _tagAnimation = Tweens::Value(0.f, 1.f, 0.4f, [this](float share) { RevealTags(share); })
                            ->SetDelay(StarsFill)
                            ->SetEase(Ease::OutCubic)
                            ->SetOwner(this);
    }

    void RevealTags(float share)
    {
        constexpr float MaxSpacerSize = 300;
        _tagsCg->SetAlpha(share);
        // The spacer shrinks as the tags appear: 300 at share 0, 225 at 0.25, 0 at 1.
        _animatedSpacer->SetMinHeight((1 - share) * MaxSpacerSize);
    }

    void ShowTags()
    {
        constexpr std::array Titles{"CourseReviewOverallPage_OneStarTagTitle",
            "CourseReviewOverallPage_TwoStarTagTitle", "CourseReviewOverallPage_ThreeStarTagTitle",
            "CourseReviewOverallPage_FourStarTagTitle", "CourseReviewOverallPage_FiveStarTagTitle"};
        auto const& review = _form->Review;
        auto const tags = CourseReviewUtils::GetTagsByRating(review.Overall);
        // Three stars take index 2. The lookup needs a rating from 1 to 5 and is skipped when
        // there are no tags.
        _tagsTitle->SetText(tags.empty() ? "" : Get(Titles[size_t(review.Overall - 1)]));

        PoolingSystem::Release(_chips, /*clearList=*/true);
        bool hidesChosenTag = false;
        for (auto const& tag : tags) {
            // The chips made so far serve as the index: the seventh tag finds six and starts
            // hidden.
            bool const isInitial = _chips.size() < InitialTagCount;
            auto const chip = PoolingExtensions::AddChildren(_tagRoot.Get(), _reviewTagTemplate.Get())
                                  ->GetComponent<CourseReviewTagToggle>();
            chip->Setup(tag, [this](std::string const& key) { OnTagToggled(key); });
            chip->GetNode()->SetActive(isInitial);
            // A stored review may have chosen a tag beyond the sixth; one is enough to unfold the
            // whole list, so the choice stays visible.
            hidesChosenTag |= !isInitial && IsChosen(tag);
            _chips.emplace_back(chip);
        }
        _showMoreButton->SetActive(tags.size() > InitialTagCount);
        if (hidesChosenTag)
            ShowMoreTags();
        // Comes last, as Setup leaves each chip off and tappable.
        RefreshChips();
    }

    void ShowMoreTags()
    {
        _showMoreButton->SetActive(false);
        for (auto const& chip : _chips)
            chip->GetNode()->SetActive(true);
    }

    bool IsChosen(std::string const& key) const { return std::ranges::count(_form->Review.Chips, key) > 0; }

    void OnTagToggled(std::string const& key)
    {
        CourseScreens::PlayHaptic();
        // erase returns how many it removed, so 0 means that the tag was not chosen and is added
        // now.
        if (std::erase(_form->Review.Chips, key) == 0)
            _form->Review.Chips.push_back(key);
        RefreshChips();
    }

    void RefreshChips()
    {
        for (auto const& chip : _chips) {
            bool const isOn = IsChosen(chip->TagId());
            chip->SetToggleGraphic(isOn);
            // This is what enforces the limit. With six chosen, the other chips stop taking taps,
            // but the chosen ones can still be taken off.
            chip->SetInteractable(isOn || _form->Review.Chips.size() < MaxChosenTags);
        }
    }

    Handle<Label> _title;
    Handle<CourseReviewStarElement> _overallStars;
    Handle<Node> _tagRoot;
    Handle<Node> _reviewTagTemplate;
    Handle<Node> _showMoreButton;
    Handle<Label> _tagsTitle;
    Handle<CanvasGroup> _tagsCg;
    Handle<LayoutElement> _animatedSpacer;
    Handle<Button> _continueButton;
    Handle<ScrollView> _scrollRect;

    std::vector<Handle<CourseReviewTagToggle>> _chips;
    TweenSlot _tagAnimation;
};

static auto const Registered = Stage::ComponentType::Add<CourseReviewFormPageOverall>("CourseReviewFormPageOverall");

}

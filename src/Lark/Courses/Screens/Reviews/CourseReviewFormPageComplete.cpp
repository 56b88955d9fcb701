/*
 * Animates the thanks at the end of the form with one tween slot used twice. SetData puts the
 * stars in their start pose and runs FanOut from 0 to 1; on completion Float takes over the slot
 * and sways them in an endless loop. Both place the stars through Pose, so the sway begins exactly
 * where the fan ended.
 */
#include <cmath>

#include "Lark/Courses/Screens/Reviews/CourseReviewFormPage.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

using namespace Stage;

// Thanks for a new review: three stars fan out, and then float.
class CourseReviewFormPageComplete final : public CourseReviewFormPage {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseReviewFormPageComplete, CourseReviewFormPage>({
            Field<&CourseReviewFormPageComplete::_title>(),
            Field<&CourseReviewFormPageComplete::_centerStar>(),
            Field<&CourseReviewFormPageComplete::_leftStar>(),
            Field<&CourseReviewFormPageComplete::_rightStar>(),
            Field<&CourseReviewFormPageComplete::_sideStartColor>(),
            Field<&CourseReviewFormPageComplete::_sideEndColor>(),
        });
        return table;
    }

    void SetData() override
    {
        auto const user = Shell::SignedInUser();
        _title->SetText(
            Texts::ScriptLocalization::Get("CourseReview_Thanks", "", user ? Texts::Outside(user->FirstName()) : ""));
        // The tween waits 0.3 seconds, so the start pose has to be set by hand: the centre star
        // invisible, the side stars at the origin.
        FanOut(0);
        _animation = Tweens::Value(0.f, 1.f, 0.6f, [this](float share) { FanOut(share); })
                         ->SetDelay(0.3f)
                         ->SetEase(Ease::OutBack)
                         ->SetOwner(this)
                         ->OnComplete([this] { Float(); });
    }

    void OnClose() override
    {
        // Float's loop has no end of its own, so it must be killed before the page is put away.
        _animation.Kill();
        CourseReviewFormPage::OnClose();
    }

private:
    void Float()
    {
        // The yoyo runs between Pose(1, 1) and Pose(0.95, 0.8): the side stars go from 210 to
        // 199.5 units out, and the middle one tilts by 72 * 0.2 = 14.4 degrees.
        _animation = Tweens::Value(0.f, 1.f, 1.2f, [this](float share) { Pose(1 - 0.05f * share, 1 - 0.2f * share); })
                         ->SetDelay(0.1f)
                         ->SetEase(Ease::InOutSine)
                         ->SetLoops(Tween::Endless, LoopKind::Yoyo)
                         ->SetOwner(this);
    }

    void FanOut(float share)
    {
        constexpr float SideEndScale = 0.65f;
        // OutBack runs past 1 before it settles. At a share of 1.1 the centre star's scale and the
        // positions follow to 1.1, while alpha, colours and side scale stop at their end values.
        float const clamped = std::clamp(share, 0.f, 1.f);
        _centerStar->SetAlpha(clamped);
        _centerStar->GetNode()->SetLocalScale(share);
        for (auto const& star : {_leftStar, _rightStar}) {
            star->SetColor(Lerp(_sideStartColor, _sideEndColor, clamped));
            star->GetNode()->SetLocalScale(std::lerp(1.f, SideEndScale, clamped));
        }
        Pose(share, share);
    }

    // How far the stars at the sides have moved out, and how far the one in the middle has turned upright.
    void Pose(float sides, float center)
    {
        constexpr Vec2 RightEnd{210, -36};
        constexpr float SideDegrees = 15;
        constexpr float CenterStartDegrees = 72;
        _leftStar->GetNode()->SetAnchoredPosition({-RightEnd.X * sides, RightEnd.Y * sides});
        _rightStar->GetNode()->SetAnchoredPosition({RightEnd.X * sides, RightEnd.Y * sides});
        _leftStar->GetNode()->SetRotation(SideDegrees * sides);
        _rightStar->GetNode()->SetRotation(-SideDegrees * sides);
        _centerStar->GetNode()->SetRotation(CenterStartDegrees * (1 - center));
    }

    Handle<Label> _title;
    Handle<Graphic> _centerStar;
    Handle<Graphic> _leftStar;
    Handle<Graphic> _rightStar;
    Color _sideStartColor;
    Color _sideEndColor;
    TweenSlot _animation;
};

static auto const Registered = Stage::ComponentType::Add<CourseReviewFormPageComplete>("CourseReviewFormPageComplete");

}

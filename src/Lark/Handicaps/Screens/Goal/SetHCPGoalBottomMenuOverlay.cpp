/*
 * Runs the sheet on which a golfer sets a handicap goal. Open prepares the texts, suggests a goal
 * on the slider and slides the sheet in. Moving the slider updates the shown goal, and saving
 * sends it to the milestone service. A successful save plays a check mark animation whose end
 * closes the sheet, and closing calls the caller's callback. The slider has the opposite sign to
 * the stored values, so ChosenGoal converts between them.
 */
#include "Lark/Handicaps/Screens/Goal/SetHCPGoalBottomMenuOverlay.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Hub.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Overlays/OverlayStatusMessage.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/UserMilestone.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"
#include "Stage/Tween.h"

namespace Lark::Handicaps {

using namespace Stage;

namespace {

float CurrentHcp()
{
    // Without a signed-in user, the default handicap stands in.
    auto const user = Shell::SignedInUser();
    return Handicap(user ? user->Hcp : HCPConstants::DefaultHandicap, /*isPlayingHcp=*/false).Value;
}

}

void SetHCPGoalBottomMenuOverlay::Open(bool goalAchieved, std::function<void()> onCloseCallback)
{
    auto const sheet = OpenOverlay<SetHCPGoalBottomMenuOverlay>("UI/Overlays/SetHCPGoalBottomMenuOverlay");
    sheet->_onCloseCallback = std::move(onCloseCallback);
    sheet->_doneLayout->GetNode()->SetActive(false);
    sheet->_titleText->SetTerm(goalAchieved ? "SetHCPGoal_Overlay_GoalAchieved_Title" : "SetHCPGoal_Overlay_Title");
    sheet->_subtitleText->SetTerm(
        goalAchieved ? "SetHCPGoal_Overlay_GoalAchieved_Subtitle" : "SetHCPGoal_Overlay_Subtitle");
    // The label is shown only after an achieved goal, though PopulateSetGoalElements fills it in
    // both cases.
    sheet->_currentHcpText->GetNode()->SetActive(goalAchieved);
    sheet->PopulateSetGoalElements();
    // Comes last, so that the sheet moves into view with its texts and slider already set.
    sheet->SlideIn();
}

void SetHCPGoalBottomMenuOverlay::OnEnable()
{
    Hub::Publish(Controls::OverlayStatusMessage{.Overlay = this, .IsOpen = true});
}

void SetHCPGoalBottomMenuOverlay::OnDisable()
{
    // Stops a check mark animation that is still running, as its end would call OnClick_Close on a
    // sheet already disabled.
    _done.Kill();
    Hub::Publish(Controls::OverlayStatusMessage{.Overlay = this, .IsOpen = false});
}

void SetHCPGoalBottomMenuOverlay::Answer()
{
    // Both OnClosing and OnClosed come here. The member is emptied before the call, so the second
    // one finds nothing to call, even if the callback itself leads back here. An empty callback is
    // skipped.
    if (auto const callback = std::exchange(_onCloseCallback, {}))
        callback();
}

// Suggests an index that is better by a fifth.
void SetHCPGoalBottomMenuOverlay::PopulateSetGoalElements()
{
    auto const hcp = CurrentHcp();
    // Stored -18 gives -(-18 + 3.6) = 14.4 on the slider. A plus handicap stored as 2 gives -(2 +
    // 0.4) = -2.4. The absolute value makes the step an improvement for either sign.
    auto const suggested = -(hcp + std::abs(0.2f * hcp));
    auto const limit = [](float value) { return std::clamp(value, -10.f, 54.f); };
    // The range reaches further towards better values. A suggestion of 14.4 gives 14.4 - (4.32 +
    // 10) = 0.08 as the minimum and 24.4 as the maximum. The limits matter at the ends: for -9.6
    // the minimum would be -22.48 and becomes -10.
    _hcpSlider->SetMinValue(limit(suggested - (0.3f * std::abs(suggested) + 10)));
    _hcpSlider->SetMaxValue(limit(suggested + 10));
    // Set without notifying, so that opening the sheet doesn't count as a move of the slider. The
    // goal text is therefore written separately below.
    _hcpSlider->SetValueWithoutNotify(suggested);
    _hcpGoal->SetText(Handicap::HcpToUserString(ChosenGoal(), "N1"));
    _currentHcpText->SetText(Texts::ScriptLocalization::Get(
        "SetHCPGoal_Overlay_CurrentHCP", "Current HCP: {0}", Handicap::HcpToUserString(hcp, "N1")));
}

// A slider value of 14.37 becomes 143.7, then 144, and returns -14.4. The label and the saved goal
// both use this, so they agree.
float SetHCPGoalBottomMenuOverlay::ChosenGoal() const { return -std::nearbyint(_hcpSlider->Value() * 10) / 10; }

void SetHCPGoalBottomMenuOverlay::OnSliderTick_GoalChanged()
{
    auto const text = Handicap::HcpToUserString(ChosenGoal(), "N1");
    // Compared before the label is overwritten. The slider may move many times within the same
    // tenth, and the device should only tick when the shown number changes.
    if (text != _hcpGoal->Text())
        Services::Need<Shell::DeviceManager>().SetHaptic(Shell::HapticType::Light);
    _hcpGoal->SetText(text);
}

Task<> SetHCPGoalBottomMenuOverlay::OnClick_Save()
{
    // Lives in the coroutine until it ends, so it covers the whole wait for the service.
    Shell::LoadingIndicator::Scope const loading(BlockingWait);
    // The start and the target both have the stored sign. The start is read again now, not kept
    // from when the sheet was opened.
    auto const goal = co_await Services::Need<Statistics::MilestoneAPI>().CreateUserMilestone(
        Shell::SignedInUserId(), Statistics::MilestoneTypes::HcpGoal, CurrentHcp(), ChosenGoal());
    // After an error no animation starts, so nothing here closes the sheet and the chosen goal
    // remains on the slider.
    if (goal.HasError())
        ShowError(goal.Error(), "SetHCPGoalBottomMenuOverlay::OnClick_Save");
    else
        PlayDoneTween();
}

void SetHCPGoalBottomMenuOverlay::PlayDoneTween()
{
    constexpr float Duration = 0.65f;
    auto const icon = _checkMarkIcon->GetNode();
    // Open had hidden this layout. The starting alpha, scales and rotation are set before the
    // sequence is built, so that it animates from them.
    _doneLayout->GetNode()->SetActive(true);
    _doneLayout->SetAlpha(0);
    _checkMarkBg->SetLocalScale(0.5f);
    icon->SetLocalScale(0.25f);
    icon->SetRotation(65);
    _checkMarkIcon->SetAlpha(0);
    // The joined tweens run alongside the icon's scaling, and the longest of them takes 0.65 s.
    // The sheet closes after 0.24 + 0.4 + 0.65 + 1.5 = 2.79 s.
    _done = Tweens::NewSequence()
                ->Append(Tweens::Fade(_doneLayout.Get(), 1, 0.24f))
                ->AppendInterval(0.4f)
                ->Append(Tweens::Scale(icon, 1.f, Duration)->SetEase(Ease::OutBack))
                ->Join(Tweens::Rotation(icon, 0, Duration)->SetEase(Ease::OutBack))
                ->Join(Tweens::Scale(_checkMarkBg.Get(), 1.f, Duration)->SetEase(Ease::OutBack))
                ->Join(Tweens::Fade(_checkMarkIcon.Get(), 1, 0.3f))
                ->AppendInterval(1.5f)
                ->SetOwner(this)
                ->OnComplete([this] { OnClick_Close(); });
}

MemberTable const& SetHCPGoalBottomMenuOverlay::Members()
{
    // Lists the two handlers beside the fields, as no code in this class calls them directly.
    static auto const table = MemberTable::Of<SetHCPGoalBottomMenuOverlay, HandicapSheet>({
        Field<&SetHCPGoalBottomMenuOverlay::_titleText>(),
        Field<&SetHCPGoalBottomMenuOverlay::_subtitleText>(),
        Field<&SetHCPGoalBottomMenuOverlay::_currentHcpText>(),
        Field<&SetHCPGoalBottomMenuOverlay::_hcpGoal>(),
        Field<&SetHCPGoalBottomMenuOverlay::_hcpSlider>(),
        Field<&SetHCPGoalBottomMenuOverlay::_doneLayout>(),
        Field<&SetHCPGoalBottomMenuOverlay::_checkMarkBg>(),
        Field<&SetHCPGoalBottomMenuOverlay::_checkMarkIcon>(),
        Handler<&SetHCPGoalBottomMenuOverlay::OnSliderTick_GoalChanged>(),
        Handler<&SetHCPGoalBottomMenuOverlay::OnClick_Save>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<SetHCPGoalBottomMenuOverlay>("SetHCPGoalBottomMenuOverlay");

}

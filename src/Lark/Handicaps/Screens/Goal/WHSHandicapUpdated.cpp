/*
 * Announces a changed handicap index in a pooled overlay that plays as one long tween sequence.
 * HandleHcpSyncCompletion queues Open, and Open starts Setup, which fetches the golfer's goal and
 * stores everything the later steps need in _update. The sequence then rolls the number, opens the
 * goal with its progress if there is a range to show, and brings in the buttons last. OK leads to
 * OnClose, directly or by way of the goal menu. OnClose returns the overlay to the pool and tells
 * the action queue that it may go on.
 */
#include "Lark/Handicaps/Screens/Goal/WHSHandicapUpdated.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>
#include <random>

#include "Core/CollectionExtensions.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Motion/ScrollingNumber.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Screens/Goal/Confetti.h"
#include "Lark/Handicaps/Screens/Goal/SetHCPGoalBottomMenuOverlay.h"
#include "Lark/Handicaps/Screens/Goal/ShareHCPUpdateElement.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/RoutingHistory.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Statistics/Model/UserMilestone.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::ActionQueue::HandicapUpdated;
using Texts::ScriptLocalization::Get;

namespace {

constexpr float FadeDuration = 0.3f; // Seconds.
constexpr float GoalHeight = 234;
constexpr float CloseButtonOffset = 100;

// Longer ways roll for longer, within limits: 0 steps take 0.8 s, 27 steps take 0.8 + 0.5 * 2.2 =
// 1.9 s, and 54 or more take 3 s.
float RollDuration(int steps) { return 0.8f + std::clamp(float(steps) / 54, 0.f, 1.f) * 2.2f; }

std::string GetSubtitleText(Statistics::HandicapUpdate const& update)
{
    // A reached goal comes before the direction of the change, so its text wins even if the index
    // has got worse.
    if (update.GoalAchieved)
        return update.GoalText();
    // The distribution includes both of its ends, hence size() - 1. The list must not be empty, or
    // that subtraction would wrap around.
    auto const anyOf = [](std::vector<char const*> const& terms) {
        return Get(terms[std::uniform_int_distribution<std::size_t>(0, terms.size() - 1)(
            CollectionExtensions::RandomNumbers())]);
    };
    // Stored values have the opposite sign of shown ones. From -12.4 to -11.9 the stored value
    // grows while the golfer sees 12.4 fall to 11.9, so this is the "Down" case. An unchanged
    // index falls through to the "Up" terms.
    if (update.NewHcp > update.OldHcp)
        return anyOf({"HCP_Updated_Motivational_HCP_Down_1", "HCP_Updated_Motivational_HCP_Down_2",
            "HCP_Updated_Motivational_HCP_Down_3"});
    return anyOf({"HCP_Updated_Motivational_HCP_Up_1", "HCP_Updated_Motivational_HCP_Up_2",
        "HCP_Updated_Motivational_HCP_Up_3", "HCP_Updated_Motivational_HCP_Up_4"});
}

// Fades in while it grows from nothing.
TweenPtr Appear(CanvasGroup& group)
{
    // The tween keeps a reference to the group, so the group has to outlive it.
    return Tweens::Value(0, 1, FadeDuration, [&group](float share) {
        group.SetAlpha(share);
        group.GetNode()->SetLocalScale(share);
    });
}

}

void WHSHandicapUpdated::HandleHcpSyncCompletion(float oldHcp, float newHcp)
{
    auto const view = Shell::RouteViewController::CurrentView();
    auto const route = Shell::Router::History().GetLatestEntry().Uri;
    // Both values are copied because the action may run long after this call. The route is checked
    // now, not when the action's turn comes.
    if (view && !route.starts_with("/gamesetup") && !route.starts_with("/handicap/sendscorecard"))
        Shell::ActionQueue::Enqueue(HandicapUpdated, [=] { Open(oldHcp, newHcp); });
}

void WHSHandicapUpdated::Open(float oldHcp, float newHcp)
{
    // Nobody awaits Setup, so Open returns while the goal is still being fetched.
    TaskUtils::Forget(OpenOverlay<WHSHandicapUpdated>("UI/Overlays/WHSHandicapUpdated")->Setup(oldHcp, newHcp));
}

// The view below may change meanwhile, which brings its bars to the front.
void WHSHandicapUpdated::OnEnable()
{
    _navigation = Shell::Router::History().OnHistoryUpdated.Add(
        [this](auto const&, bool) { Shell::AppCanvas::Instance()->MoveBarsBehind(GetNode()); });
}

Task<> WHSHandicapUpdated::Setup(float oldHcp, float newHcp)
{
    // Comes before the wait, so that nothing from an earlier use of this instance shows while the
    // goal loads.
    Reset();
    auto& milestones = Services::Need<Statistics::MilestoneAPI>();
    {
        // The scope ends before the sequence is built, so the indicator doesn't cover the
        // animation.
        Shell::LoadingIndicator::Scope const loading({.ForceShow = true});
        auto const goal = co_await _load.Only(
            milestones.GetUserMilestone(Shell::SignedInUserId(), Statistics::MilestoneTypes::HcpGoal));
        // A failed fetch counts as no goal here: the new index is still announced, only without
        // the goal part.
        _update = {.OldHcp = oldHcp, .NewHcp = newHcp, .Goal = goal.HasError() ? nullptr : goal.Value()};
        // The changed goal is saved in the background, and the animation doesn't wait for the
        // answer. A true result has to mean that there is a goal, as it is dereferenced at once.
        if (_update.UpdateMilestoneProgression(ServerTime::Time()))
            TaskUtils::Forget(milestones.UpdateUserMilestone(*_update.Goal));
        // A goal that couldn't be fetched may well exist, and a new one would replace it.
        _offersGoal = _update.GoalAchieved || (!goal.HasError() && !goal.Value());
    }
    // Each step appends to the same sequence, so the order of these calls is the order on screen.
    // They read _update, which must be complete by now.
    auto const sequence = Tweens::NewSequence();
    AnimateIndex(*sequence);
    if (_update.HasGoalRange())
        AnimateGoal(*sequence);
    AnimateButtons(*sequence);
    _sequence = sequence->SetOwner(this);
}

void WHSHandicapUpdated::Reset()
{
    // The sequence has to stop first, or a tween still running would overwrite the values set
    // below.
    _sequence.Kill();
    for (auto const& group : {_titles, _hcpValue, _goal, _shareButton, _closeButton})
        group->SetAlpha(0);
    _shareButton->IsInteractable = _closeButton->IsInteractable = false;
    _titleRoll->SetAnchoredY(0);
    _arrow->GetNode()->SetLocalScale(0);
    _arrow->GetNode()->SetRotation(0);
    _hcpChangeText->SetAlpha(0);
    _subtitleText->SetAlpha(0);
    // Without height the goal takes up no room in the layout until AnimateGoal opens it.
    _goal->GetComponent<LayoutElement>()->SetGiven(1, 0);
    _goalPercentage->SetText("0%");
    _milestoneProgressBar->SetValue(0);
    // The button starts 100 units below its place, and AnimateButtons slides it up to 0.
    _closeButton->GetNode()->SetAnchoredY(-CloseButtonOffset);
}

void WHSHandicapUpdated::AnimateIndex(Sequence& sequence)
{
    // The roll shows the index as golfers read it, with the stored sign turned round: -12.4
    // becomes 12.4.
    auto const from = -_update.OldHcp;
    auto const to = -_update.NewHcp;
    _hcpChangeText->SetText(_update.ChangeText());
    sequence.Append(Appear(*_hcpValue))->Join(Appear(*_titles))->AppendInterval(0.3f);
    // There may be no tween to play, and then the sequence goes straight on to the arrow.
    if (auto const roll =
            _hcpScrollNumber->GetAsTween(from, to, RollDuration(_hcpScrollNumber->GetScrollStepTotal(from, to))))
        sequence.Append(roll);
    sequence.AppendInterval(0.2f)
        ->Append(Tweens::Fade(_hcpChangeText.Get(), 0.8f, 0.4f))
        ->Join(Tweens::Rotation(_arrow->GetNode(), _update.HasRisen() ? 90 : -90, 0.2f))
        ->Join(Tweens::Scale(_arrow->GetNode(), 1.f, 0.2f));
}

// Needs a goal with a target value, as both are dereferenced. Setup calls it only if HasGoalRange
// says so.
void WHSHandicapUpdated::AnimateGoal(Sequence& sequence)
{
    _goalText->SetText(Get("Goal") + " " + Handicap::HcpToUserString(*_update.Goal->CustomTargetValue, "N1"));
    auto const open = [this](float height) { _goal->GetComponent<LayoutElement>()->SetGiven(1, height); };
    sequence.AppendInterval(0.5f)
        ->Append(Tweens::Value(0, GoalHeight, 0.5f, open))
        ->Join(Tweens::Fade(_goal.Get(), 1, 0.5f));

    auto const progress = _update.GoalProgress();
    // Below one percent the bar stays at the 0 and "0%" that Reset has set. The buttons still
    // follow, since AnimateButtons appends to the sequence anyway.
    if (progress < 0.01f)
        return;
    auto const fill = [this](float share) {
        _milestoneProgressBar->SetValue(share);
        _goalPercentage->SetText(Format::Text("{0}%", int(std::nearbyint(100 * share))));
    };
    // One step per percent: a progress of 0.5 gives 50 steps and takes about 2.8 s. Bar and text
    // are driven by the same value, so they can't drift apart.
    sequence.AppendInterval(0.3f)->Append(Tweens::Value(0, progress, RollDuration(int(100 * progress)), fill));
    if (!_update.GoalAchieved)
        return;
    // Moving the roll down by its own height brings the title for a reached goal, which stands
    // above the usual one, into place. The pause at the end gives the confetti a second before the
    // subtitle.
    sequence.Append(Tweens::AnchoredY(_titleRoll.Get(), -_titleRoll->Height(), 0.24f))
        ->AppendCallback([this] { _confettiLeft->Play(); })
        ->AppendInterval(0.2f)
        ->AppendCallback([this] { _confettiRight->Play(); })
        ->AppendInterval(1);
}

void WHSHandicapUpdated::AnimateButtons(Sequence& sequence)
{
    _subtitleText->SetText(GetSubtitleText(_update));
    // Reset hides this text by its alpha alone, so the scale for growing in is set here.
    _subtitleText->GetNode()->SetLocalScale(0);
    sequence.AppendInterval(0.25f)
        ->Append(Tweens::Fade(_subtitleText.Get(), 1, FadeDuration))
        ->Join(Tweens::Scale(_subtitleText->GetNode(), 1.f, FadeDuration))
        ->AppendInterval(0.4f)
        ->AppendCallback([this] { _shareButton->IsInteractable = _closeButton->IsInteractable = true; })
        ->Append(Tweens::Fade(_closeButton.Get(), 1, 0.37f))
        ->Join(Tweens::AnchoredY(_closeButton->GetNode(), 0, 0.37f))
        ->Join(Appear(*_shareButton));
}

void WHSHandicapUpdated::OnClick_Share()
{
    _shareSheet->Open();
    // Uses the _update that Setup has left, so what is shared matches what was announced.
    _shareHCPUpdateElement->Setup(_update);
}

void WHSHandicapUpdated::OnClick_Ok()
{
    // The announcement stays open beneath the goal menu until the menu calls back.
    if (_offersGoal)
        SetHCPGoalBottomMenuOverlay::Open(_update.GoalAchieved, [this] { OnClose(); });
    else
        OnClose();
}

void WHSHandicapUpdated::OnClose()
{
    Reset();
    PoolingSystem::Release(this);
    // Comes last, so the overlay is already released when the queue hears that this action is
    // over.
    Shell::ActionQueue::ActionFinished(HandicapUpdated);
}

MemberTable const& WHSHandicapUpdated::Members()
{
    static auto const table = MemberTable::Of<WHSHandicapUpdated>({
        Field<&WHSHandicapUpdated::_titles>(),
        Field<&WHSHandicapUpdated::_titleRoll>(),
        Field<&WHSHandicapUpdated::_hcpValue>(),
        Field<&WHSHandicapUpdated::_hcpScrollNumber>(),
        Field<&WHSHandicapUpdated::_arrow>(),
        Field<&WHSHandicapUpdated::_hcpChangeText>(),
        Field<&WHSHandicapUpdated::_goal>(),
        Field<&WHSHandicapUpdated::_goalText>(),
        Field<&WHSHandicapUpdated::_goalPercentage>(),
        Field<&WHSHandicapUpdated::_milestoneProgressBar>(),
        Field<&WHSHandicapUpdated::_confettiLeft>(),
        Field<&WHSHandicapUpdated::_confettiRight>(),
        Field<&WHSHandicapUpdated::_subtitleText>(),
        Field<&WHSHandicapUpdated::_shareButton>(),
        Field<&WHSHandicapUpdated::_closeButton>(),
        Field<&WHSHandicapUpdated::_shareSheet>(),
        Field<&WHSHandicapUpdated::_shareHCPUpdateElement>(),
        Handler<&WHSHandicapUpdated::OnClick_Share>(),
        Handler<&WHSHandicapUpdated::OnClick_Ok>(),
    });
    return table;
}

// Runs during static initialisation, and the variable is there only to cause the call.
static auto const Registered = ComponentType::Add<WHSHandicapUpdated>("WHSHandicapUpdated");

}

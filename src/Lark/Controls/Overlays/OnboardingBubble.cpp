/*
 * Runs a tour of phases, each with a bubble beside a target and a hole in the dimmer over it.
 * StartOnBoarding enters phase 0, GoToNextPhase moves on, and CleanUpOnboarding ends the tour,
 * whether after the last phase, by navigation or by a new start. They change _phaseIndex through
 * SetPhase, which undoes the former phase before it applies the next; NoPhase means that no tour
 * runs. OnLateUpdate then places the hole, bubble and arrow anew in each frame, so a target may
 * move or scroll.
 */
#include "Lark/Controls/Overlays/OnboardingBubble.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <utility>

#include "Lark/Controls/Overlays/FadeOverlayCutOut.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// Space between the edge of the hole and the near edge of the bubble.
constexpr float GapToCutOut = 56;
// Closest the arrow's centre line may come to the side of the bubble.
constexpr float ArrowToCorner = 80;

}

void OnboardingBubble::OnCreate()
{
    // A button may be listed in several phases or in both lists. The set gives it one listener;
    // with two, a single click would flip a custom action on and off again or skip a phase.
    std::set<Button*> buttons;
    for (auto const& phase : _onBoardingPhases) {
        for (auto const* const list : {&phase.ContinueButtons, &phase.CustomActionButtons}) {
            for (auto const& button : *list) {
                if (button && buttons.insert(button.Get()).second)
                    button->OnClick.Add(this, [this, clicked = button.Get()] { OnButton(clicked); });
            }
        }
    }
}

void OnboardingBubble::StartOnBoarding(std::function<void()> onComplete)
{
    // Ends a tour that still runs, so its callback is called before the new one takes its place.
    CleanUpOnboarding();
    _onOnboardingComplete = std::move(onComplete);
    // Touches may lighten the dimmer only once it has faded in, so the two fades don't compete.
    _fadeOverlay->FadeIn([this] { _allowFadingDimmerOnTouch = true; });
    _bubble->GetNode()->SetActive(true);
    _bubble->GetNode()->SetLocalScale(0.8f);
    _bubble->SetAlpha(0);
    _appearance = Tweens::NewSequence()
                      ->Append(Tweens::Fade(_bubble.Get(), 1, 0.25f))
                      ->Join(Tweens::Scale(_bubble->GetNode(), 1, 0.5f)->SetEase(Ease::OutCubic))
                      ->SetOwner(this);
    _navigation = Shell::Router::History().OnHistoryUpdated.Add([this](auto const&, bool) { CleanUpOnboarding(); });
    // The first phase has no former place to glide from: a share of 1 puts the bubble straight at
    // its goal.
    _glided = 1;
    SetPhase(0);
}

void OnboardingBubble::GoToNextPhase()
{
    if (_phaseIndex == NoPhase)
        return;
    // With three phases, index 2 is the last: 2 + 1 equals 3, and the tour ends instead of moving
    // on.
    if (_phaseIndex + 1 == std::ssize(_onBoardingPhases))
        return CleanUpOnboarding();
    // The glide starts from where the arrow and bubble are now, which may be midway in an earlier
    // glide. These are the two coordinates that FollowTarget moves.
    _glideStart = {_bubbleArrow->AnchoredPosition().X, _bubble->GetNode()->LocalPosition().Y};
    _glided = 0;
    _glide = Tweens::Value(0.0f, 1.0f, _bubblePivotAnimationTime, [this](float share) { _glided = share; })
                 ->SetEase(Ease::InOutSine)
                 ->SetOwner(this);
    SetPhase(_phaseIndex + 1);
}

void OnboardingBubble::CleanUpOnboarding()
{
    if (_phaseIndex == NoPhase)
        return;
    // Comes first: it resets _phaseIndex, so a handler of OnExitPhase that calls this method again
    // returns at the check above.
    SetPhase(NoPhase);
    _navigation.End();
    _glide.Kill();
    _allowFadingDimmerOnTouch = _isDimmerLightened = false;
    _bubble->GetNode()->SetActive(false);
    _fadeOverlay->FadeOut();
    // The member is emptied before the call. The callback can thus start another tour, and this
    // one can't call back twice.
    if (auto const onComplete = std::exchange(_onOnboardingComplete, {}))
        onComplete();
}

void OnboardingBubble::SetPhaseBubbleTargetTransform(std::string_view contentTerm, Node* target)
{
    // No match and several matches are both refused, since the text is the only key to the phase.
    if (std::ranges::count(_onBoardingPhases, contentTerm, &OnBoardingPhase::ContentTerm) != 1)
        throw std::invalid_argument("The tour needs exactly one phase with the text " + std::string(contentTerm));
    std::ranges::find(_onBoardingPhases, contentTerm, &OnBoardingPhase::ContentTerm)->Target = target;
}

void OnboardingBubble::SetPhase(int index)
{
    auto const setButtonsEnabled = [this](int phase, bool areEnabled) {
        // at() throws for an index without a phase, so a tour needs at least one.
        for (auto const& button : _onBoardingPhases.at(size_t(phase)).DisableButtons) {
            if (button)
                button->SetInteractable(areEnabled);
        }
    };
    // The former phase is undone before the new one is applied. A button that both phases disable
    // is enabled here and disabled again below, and so ends up disabled.
    if (auto const former = std::exchange(_phaseIndex, index); former != NoPhase) {
        setButtonsEnabled(former, /*areEnabled=*/true);
        OnExitPhase(former);
    }
    if (index == NoPhase)
        return;
    setButtonsEnabled(index, /*areEnabled=*/false);
    auto const& phase = _onBoardingPhases[size_t(index)];
    // Reset in each phase, so that the first click on a custom action reports true.
    _customActionState = false;
    _contentText->SetText(Texts::ScriptLocalization::Get(phase.ContentTerm));
    _buttonText->SetText(Texts::ScriptLocalization::Get(phase.ButtonTerm));
    _fadeOverlay->GetNode()->SetSize(phase.CutOutSize);
    // An arrow that points up sits in the middle of the bubble's top edge, otherwise of its bottom
    // edge.
    Vec2 const edge{0.5f, phase.PointsUp ? 1.0f : 0.0f};
    _bubbleArrow->SetAnchors(edge, edge);
    OnEnterPhase(index);
}

void OnboardingBubble::OnButton(Button const* button)
{
    if (_phaseIndex == NoPhase)
        return;
    auto const& phase = _onBoardingPhases[size_t(_phaseIndex)];
    auto const isClicked = [&](auto const& listed) { return listed.Get() == button; };
    // A button in both lists reports its custom action first and then continues.
    if (std::ranges::any_of(phase.CustomActionButtons, isClicked)) {
        _customActionState = !_customActionState;
        OnCustomAction(_customActionState);
    }
    if (std::ranges::any_of(phase.ContinueButtons, isClicked))
        GoToNextPhase();
}

void OnboardingBubble::OnLateUpdate()
{
    if (_phaseIndex == NoPhase)
        return;
    auto const& phase = _onBoardingPhases[size_t(_phaseIndex)];
    // Without a target the hole and the bubble stay where they were last.
    if (phase.Target)
        FollowTarget(phase);
    bool const isLightened = _allowFadingDimmerOnTouch && phase.FadeDimmerOnTouch && GetScene().GetInput().IsHeld();
    // The exchange starts a fade only when the state changes. Otherwise a held touch would start a
    // new one in every frame.
    if (std::exchange(_isDimmerLightened, isLightened) != isLightened)
        _fadeOverlay->Fade(isLightened ? _fadeDimmerOnTouchToAlpha : _fadeOverlay->DefaultAlpha());
}

// The hole goes wherever the target does; the bubble and its arrow stay on the page.
void OnboardingBubble::FollowTarget(OnBoardingPhase const& phase)
{
    auto const page = GetNode()->LocalRect();
    auto const bubble = _bubble->GetNode();
    auto const hole = GetNode()->ToLocal(phase.Target->WorldRect().Center()) + phase.CutOutOffset;
    _fadeOverlay->GetNode()->SetLocalPosition(hole);

    // From centre to centre. A hole 100 high and a bubble 300 high give 200 + 56 = 256, which
    // leaves 56 between their edges.
    auto const distance = (phase.CutOutSize.Y + bubble->Height()) / 2 + GapToCutOut;
    // How far the arrow and the bubble may go from the centre. A bubble 600 wide lets the arrow go
    // 300 - 80 = 220 to either side; on a page 1600 high, a bubble 300 high may move 650 up or
    // down. For a bubble taller than the page the maximum gives 0, which centres it.
    auto const reach = Vec2{bubble->Width() / 2 - ArrowToCorner, std::max(0.0f, page.Height - bubble->Height()) / 2};
    auto const wanted = hole - page.Center() + Vec2{0, phase.PointsUp ? -distance : distance};
    // X stays relative to the centre because it is used for the arrow inside the centred bubble. Y
    // is used for the bubble itself, so the page's centre is added back.
    Vec2 const goal{std::clamp(wanted.X, -reach.X, reach.X), page.Center().Y + std::clamp(wanted.Y, -reach.Y, reach.Y)};
    // The goal is worked out anew in each frame, so a glide still ends at the right place if the
    // target moves meanwhile.
    auto const place = Lerp(_glideStart, goal, _glided);
    _bubbleArrow->SetAnchoredPosition({place.X, 0});
    bubble->SetLocalPosition({page.Center().X, place.Y});
}

MemberTable const& OnboardingBubble::OnBoardingPhase::Members()
{
    static auto const table = MemberTable::Of<OnBoardingPhase>({
        Field<&OnBoardingPhase::Target>().Optional(),
        Field<&OnBoardingPhase::PointsUp>(),
        Field<&OnBoardingPhase::CutOutSize>(),
        Field<&OnBoardingPhase::CutOutOffset>(),
        Field<&OnBoardingPhase::FadeDimmerOnTouch>(),
        Field<&OnBoardingPhase::ContentTerm>(),
        Field<&OnBoardingPhase::ButtonTerm>(),
        Field<&OnBoardingPhase::DisableButtons>(),
        Field<&OnBoardingPhase::ContinueButtons>(),
        Field<&OnBoardingPhase::CustomActionButtons>(),
    });
    return table;
}

MemberTable const& OnboardingBubble::Members()
{
    // The three events are listed as fields too, next to the handles and timings.
    static auto const table = MemberTable::Of<OnboardingBubble>({
        Field<&OnboardingBubble::_onBoardingPhases>(),
        Field<&OnboardingBubble::_bubble>(),
        Field<&OnboardingBubble::_bubbleArrow>(),
        Field<&OnboardingBubble::_fadeOverlay>(),
        Field<&OnboardingBubble::_contentText>(),
        Field<&OnboardingBubble::_buttonText>(),
        Field<&OnboardingBubble::_bubblePivotAnimationTime>(),
        Field<&OnboardingBubble::_fadeDimmerOnTouchToAlpha>(),
        Field<&OnboardingBubble::OnEnterPhase>(),
        Field<&OnboardingBubble::OnExitPhase>(),
        Field<&OnboardingBubble::OnCustomAction>(),
        Handler<&OnboardingBubble::GoToNextPhase>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<OnboardingBubble>("OnboardingBubble");

}

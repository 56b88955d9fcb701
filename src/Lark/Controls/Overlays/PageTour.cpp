/*
 * Guides the user through parts of a scrolling page by feeding an OnboardingBubble with phases
 * made from the plan's steps. Show opens the tour and starts it; Start waits, drops steps that
 * can't be shown and hands the rest over. The bubble then reports each phase to OnEnterStep, which
 * fills the labels and scrolls. When the bubble is done, Finish scrolls back to the top and
 * releases the tour, while OnDisable covers the ways it can end early.
 */
#include "Lark/Controls/Overlays/PageTour.h"

#include <algorithm>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Overlays/OnboardingBubble.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// Added to the width and the height as a whole, so 12 on each side.
constexpr float RoomAroundTarget = 24;

}

void PageTour::Show(Plan plan)
{
    auto const tour =
        Shell::AppCanvas::Instance()->OpenResourceToView<PageTour>("UI/Home/Tour", /*ignoreStatusBarAndSafeArea=*/true);
    tour->_plan = std::move(plan);
    // Navigation releases the tour directly, without scrolling the page back as Finish does.
    tour->_navigation =
        Shell::Router::History().OnHistoryUpdated.Add([tour](auto const&, bool) { PoolingSystem::Release(tour); });
    TaskUtils::Forget(tour->Start());
}

void PageTour::OnCreate() { _bubble->OnEnterPhase.Add(this, &PageTour::OnEnterStep); }

Task<> PageTour::Start()
{
    // The maximum turns a StartDelay of 0 into 1 millisecond, so there is a wait in any case.
    co_await _wait.Only(TaskUtils::SafeDelay(std::max(_plan.StartDelay, 1))); // The page is laid out by then.
    // Done after the wait, as targets may appear or vanish during it. Phases and steps must match
    // in number and order, because OnEnterStep uses the phase index for _plan.Steps.
    std::erase_if(_plan.Steps, [](Step const& step) { return !step.Target || !step.Target->IsActiveInHierarchy(); });
    if (_plan.Steps.empty()) {
        PoolingSystem::Release(this);
        co_return;
    }

    auto const screen = GetNode();
    auto const content = _plan.Scroll->Content.Get();
    std::vector<OnboardingBubble::OnBoardingPhase> phases;
    for (auto const& step : _plan.Steps) {
        auto const area = step.Target->WorldRect();
        auto const size = screen->ToLocal(area.Max()) - screen->ToLocal(area.Min());
        // How far the target will move up once its step scrolls. With a wanted offset of 500 and
        // the content at 100, it rises by 400. PointsUp is chosen for that later place, not the
        // present one.
        float const rise =
            step.Target->IsChildOf(content) ? ScrollOffsetFor(*step.Target) - content->AnchoredPosition().Y : 0;
        phases.push_back({.Target = step.Target,
            .PointsUp = screen->ToLocal(area.Center()).Y + rise > screen->LocalRect().Center().Y,
            .CutOutSize = size + Vec2{RoomAroundTarget, RoomAroundTarget},
            .ContentTerm = step.TextTerm,
            .ButtonTerm = &step == &_plan.Steps.back() ? "Done" : "Next"});
    }
    _bubble->SetPhases(std::move(phases));
    _bubble->StartOnBoarding([this] { TaskUtils::Forget(Finish()); });
}

// A target goes to the upper third of the page, which leaves room for the bubble below it.
float PageTour::ScrollOffsetFor(Node const& target) const
{
    auto const content = _plan.Scroll->Content.Get();
    if (!target.IsChildOf(content))
        return 0;
    float const viewHeight = _plan.Scroll->GetNode()->Height();
    // Distance from the content's top down to the target's centre. In a view 900 high with content
    // 2000 high, a depth of 800 gives 800 - 300 = 500. A depth of 200 gives 0 and one of 1900
    // gives 1100, the ends of the scroll range.
    float const depth = content->LocalRect().Max().Y - content->ToLocal(target.WorldRect().Center()).Y;
    return std::clamp(depth - viewHeight / 3, 0.0f, std::max(0.0f, content->Height() - viewHeight));
}

void PageTour::OnEnterStep(int index)
{
    _stepIndex = index;
    auto const& step = _plan.Steps.at(std::size_t(index));
    _icon->GetNode()->SetActive(!step.Icon.empty());
    if (!step.Icon.empty())
        _icon->SetIcon(step.Icon);
    // The parent is switched, so whatever stands beside the title goes with it.
    _title->GetNode()->Parent()->SetActive(!step.TitleTerm.empty());
    _title->SetTerm(step.TitleTerm);
    _pageProgress->SetText(Format::Text("{0}/{1}", index + 1, int(_plan.Steps.size())));
    if (step.Target)
        ScrollTo(ScrollOffsetFor(*step.Target));
}

void PageTour::ScrollTo(float offset)
{
    // Stops the scroll view's own movement, which would otherwise work against the tween.
    _plan.Scroll->StopMovement();
    _scrolling = Tweens::AnchoredY(_plan.Scroll->Content.Get(), offset, _animTime)->SetEase(Ease::OutExpo);
}

void PageTour::OnClick_Next()
{
    // OnNext runs while the step is still current. If it ends the tour, GoToNextPhase finds no
    // phase and does nothing.
    if (auto const onNext = _plan.Steps.at(std::size_t(_stepIndex)).OnNext)
        onNext();
    _bubble->GoToNextPhase();
}

Task<> PageTour::Finish()
{
    // OnDisable ends the bubble's tour as well and so leads here; a tour that is already inactive
    // must not scroll or release itself again.
    if (!IsActiveAndEnabled())
        co_return;
    ScrollTo(0);
    co_await _wait.Only(TaskUtils::SafeDelay(int(_animTime * 1000))); // While the dimmer fades.
    PoolingSystem::Release(this);
}

void PageTour::OnDisable()
{
    _navigation.End();
    if (_bubble)
        _bubble->CleanUpOnboarding();
    // Emptied before the call, so that OnClose runs once even if the tour is disabled again.
    auto const onClose = std::exchange(_plan.OnClose, {});
    if (onClose && Services::Instance()) // Lark isn't ending.
        onClose();
}

MemberTable const& PageTour::Members()
{
    static auto const table = MemberTable::Of<PageTour>({
        Field<&PageTour::_bubble>(),
        Field<&PageTour::_icon>(),
        Field<&PageTour::_title>(),
        Field<&PageTour::_pageProgress>(),
        Field<&PageTour::_animTime>(),
        Handler<&PageTour::OnClick_Next>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<PageTour>("PageTour");

}

/*
 * Keeps one page of a row open and moves between pages, with a row of indicators that follows.
 * PagingBase turns a page number into a position through GetPosForPage and hands it to
 * SetPosition, at once in SetPage or step by step through a tween in ScrollToPage.
 * UIPagingComponent supplies both for a scroll view, along with the page count, and turns swipes,
 * drags and indicator taps into calls of ScrollToPage. Initialize has to come before any placing,
 * so SetPage and ScrollToPage call it themselves.
 */
#include "Lark/Controls/Tabs/UIPagingComponent.h"

#include <algorithm>
#include <cmath>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Stage/Input/Gestures.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

// ---- PagingBase

void PagingBase::OnEnable()
{
    // Before the first start this is left to Initialize. Later it completes a movement that was
    // cut off, since CurrentPage is already its target.
    if (_initialized)
        SetPage(CurrentPage);
}

void PagingBase::Initialize()
{
    // Set before the work: RefreshPageCount can reach SetPage, which calls Initialize again and
    // must return at once.
    if (std::exchange(_initialized, true))
        return;
    _indicators.Template = pageIndicatorObject;
    _indicators.Holder = pageIndicatorHolder;
    _indicators.MaxIndicators = _maxIndicators;
    PoolingSystem::ReleaseChildren(pageIndicatorHolder.Get());
    Prepare();
    RefreshPageCount();
    // RefreshPageCount skips an inactive node, so the page is placed here in any case.
    SetPosition(GetPosForPage(CurrentPage));
}

void PagingBase::RefreshPageCount()
{
    if (GetNode()->IsSelfActive())
        RefreshPages();
}

void PagingBase::RefreshPages()
{
    auto const count = PageCount();
    _indicators.Build(count, GetPlace(), TapAction());
    // With 3 pages left and page 4 open, page 2 opens. With none left, SetPage raises -1 to 0.
    if (CurrentPage >= count)
        SetPage(count - 1);
    else
        SetPosition(GetPosForPage(CurrentPage));
}

void PagingBase::SetPage(int page)
{
    Initialize();
    StopMovement();
    CurrentPage = std::max(page, 0);
    _indicators.ShowPage(PageCount(), GetPlace());
    SetPosition(GetPosForPage(CurrentPage));
    OnPageChanged(_lastPage, CurrentPage, PageCount());
}

Task<> PagingBase::ScrollToPage(int page, std::optional<float> duration, int delay)
{
    if (delay >= 1)
        co_await TaskUtils::SafeDelay(delay);
    Initialize();
    // CurrentPage changes when the movement starts, while OnPageChanged fires when it ends.
    // Scrolling to the page already open is allowed and brings dragged pages back; the event then
    // carries the same page twice.
    _lastPage = CurrentPage;
    CurrentPage = page;
    _tween = Tweens::Value(Position(), GetPosForPage(page), duration.value_or(_scrollDuration),
        [this](float value) { SetPosition(value); })
                 ->SetEase(_ease)
                 ->SetOwner(this)
                 ->OnComplete([this] { OnPageChanged(_lastPage, CurrentPage, PageCount()); });
    _indicators.ScrollToPage(PageCount(), GetPlace());
}

void PagingBase::NextPage()
{
    // CurrentPage is already the target of a running movement, so two quick calls from page 0 lead
    // to page 2.
    if (IsValidPage(CurrentPage + 1))
        ScrollToPage(CurrentPage + 1);
}

void PagingBase::PrevPage()
{
    if (IsValidPage(CurrentPage - 1))
        ScrollToPage(CurrentPage - 1);
}

// Returns nothing for a swipe that began outside the area or on something that covers it, so that
// the caller leaves the pages alone. A finger moving right draws in the page before, hence -1.
std::optional<int> PagingBase::StepOf(Gesture const& swipe, Node* area)
{
    auto const hit = Pointers::Hit(area->GetScene(), swipe.Start);
    if (!area->ContainsWorldPoint(swipe.Start) || !hit || !hit->IsChildOf(area))
        return {};
    switch (swipe.Direction) {
    case SwipeDirection::Right:
    case SwipeDirection::UpRight:
    case SwipeDirection::DownRight:
        return -1;
    case SwipeDirection::Left:
    case SwipeDirection::UpLeft:
    case SwipeDirection::DownLeft:
        return 1;
    default:
        return 0;
    }
}

MemberTable const& PagingBase::Members()
{
    static auto const table = MemberTable::Of<PagingBase>({
        Field<&PagingBase::pageIndicatorObject>(),
        Field<&PagingBase::pageIndicatorHolder>(),
        Field<&PagingBase::_maxIndicators>(),
        Field<&PagingBase::_scrollDuration>(),
        Field<&PagingBase::_ease>(),
        Field<&PagingBase::CurrentPage>(),
        Field<&PagingBase::OnPageChanged>(),
        Handler<&PagingBase::NextPage>(),
        Handler<&PagingBase::PrevPage>(),
    });
    return table;
}

// ---- UIPagingComponent

void UIPagingComponent::OnCreate()
{
    // A screen 1080 pixels wide gives 54.
    if (_swipeTreshold <= 0)
        _swipeTreshold = float(GetScene().Screen().Width) / 20;
    if (!scrollRect)
        scrollRect = Handle<ScrollView>(GetComponent<ScrollView>());
    if (_useDragEvents)
        return;
    auto const recognizer = GetNode()->GetOrAddComponent<SwipeGesture>();
    recognizer->MinDistance = _swipeTreshold;
    recognizer->HasDiagonals = true;
    recognizer->EndsAtOnce = false; // Until then the pages follow the finger.
    _swipes = recognizer->OnGesture.Add([this](Gesture const& swipe) {
        auto const step = scrollRect ? StepOf(swipe, scrollRect->GetNode()) : std::nullopt;
        // Past either end, say from page 4 of 0 to 4, it scrolls to the open page again, which
        // undoes what the finger moved.
        if (step)
            ScrollToPage(IsValidPage(CurrentPage + *step) ? CurrentPage + *step : CurrentPage);
    });
}

int UIPagingComponent::PageCount() const
{
    // The list is asked first, as its own item count decides there and not the children of its
    // content.
    if (auto const list = dynamic_cast<ListScrollRect*>(scrollRect.Get()))
        return list->ItemCount();
    if (!scrollRect || !scrollRect->Content)
        return 0;
    return int(std::ranges::count_if(
        scrollRect->Content->Children(), [](NodePtr const& page) { return page->IsSelfActive(); }));
}

float UIPagingComponent::GetPosForPage(int page) const
{
    auto const count = PageCount();
    // 5 pages lie at 0, 0.25, 0.5, 0.75 and 1. A single page would divide by zero.
    return page != 0 && count > 1 ? float(page) / float(count - 1) : 0;
}

void UIPagingComponent::Prepare()
{
    if (!scrollRect)
        return;
    // Inertia would carry the pages on after the finger has left, against the tween that OnEndDrag
    // starts.
    scrollRect->HasInertia = false;
    scrollRect->ScrollSensitivity = 0; // A mouse wheel would leave it between two pages.
}

void UIPagingComponent::RefreshPages()
{
    if (scrollRect) {
        scrollRect->IsHorizontal = PageCount() != 1;
        if (auto const content = scrollRect->Content.Get()) {
            if (!scrollRect->IsHorizontal)
                content->SetAnchoredX(0); // A single page has no positions.
            Layout::Rebuild(content); // The positions count in its width.
        }
    }
    // Comes last, as it places the open page and needs the new layout for that.
    PagingBase::RefreshPages();
}

float UIPagingComponent::Position() const { return scrollRect ? scrollRect->HorizontalPosition() : 0; }

void UIPagingComponent::SetPosition(float position)
{
    if (scrollRect)
        scrollRect->SetHorizontalPosition(position);
}

std::function<void(int)> UIPagingComponent::TapAction()
{
    // Read when the indicators are built, so a change of InputEnabled counts from the next
    // RefreshPages on.
    if (!InputEnabled)
        return {};
    return [pager = Handle<UIPagingComponent>(this)](int page) {
        if (pager)
            pager->ScrollToPage(page);
    };
}

void UIPagingComponent::OnBeginDrag(PointerEvent&)
{
    StopMovement(); // It would pull against the finger.
}

void UIPagingComponent::OnEndDrag(PointerEvent& event)
{
    // A swipe is recognised after this and turns the page all the same.
    auto page = CurrentPage;
    auto const distance = event.Position - event.PressPosition;
    // With a threshold of 54, a drag by -100 across and 30 down goes on a page. One by -100 and
    // 120 is more vertical than horizontal and stays.
    if (_useDragEvents && std::fabs(distance.Y) <= std::fabs(distance.X) && std::fabs(distance.X) > _swipeTreshold)
        page += distance.X < 0 ? 1 : -1;
    ScrollToPage(IsValidPage(page) ? page : CurrentPage);
}

MemberTable const& UIPagingComponent::Members()
{
    static auto const table = MemberTable::Of<UIPagingComponent, PagingBase>({
        Field<&UIPagingComponent::scrollRect>().Optional(),
        Field<&UIPagingComponent::InputEnabled>(),
        Field<&UIPagingComponent::_useDragEvents>(),
        Field<&UIPagingComponent::_swipeTreshold>(),
    });
    return table;
}

// PagingBase is abstract and so has no entry of its own.
static ComponentType const Registered = ComponentType::Add<UIPagingComponent>("UIPagingComponent");

}

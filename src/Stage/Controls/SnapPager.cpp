/*
 * Lays pages side by side in the scrolled content and moves the content until one page stands in
 * the middle of the view. Starting, ending a drag and GoTo only choose _target and set
 * _isSnapping; OnLateUpdate then moves the content frame by frame and calls Arrive at the goal.
 * Pages are placed before their offsets are used for moving, because OffsetFor counts from the
 * content's left edge.
 */
#include "Stage/Controls/SnapPager.h"

#include "Stage/Drawing/Redraw.h"
#include "Stage/Scene.h"

#include <algorithm>
#include <cmath>

namespace Lark::Stage {

SnapPager::SnapPager()
{
    IsHorizontal = true;
    IsVertical = false;
    RoutesAcrossDrags = true;
    ScrollSensitivity = 0; // A mouse wheel would leave it between two pages.
}

std::vector<Node*> SnapPager::Pages() const
{
    std::vector<Node*> pages;
    if (Content) {
        for (auto const& child : Content->Children()) {
            if (child->IsSelfActive())
                pages.push_back(child.get());
        }
    }
    return pages;
}

// Side by side. Narrow pages leave room at both ends, so that the first and the last can stand in the middle.
void SnapPager::PlacePages()
{
    if (!Content)
        return;
    auto const pages = Pages();
    // A page of 300 in a view of 400 gets 50 at each end; a page wider than the view gets none.
    auto const room = [this](Node const* page) { return std::max(0.f, (ViewNode()->Width() - page->Width()) / 2); };
    float x = pages.empty() ? 0 : room(pages.front());
    for (auto const page : pages) {
        page->SetAnchors({0, page->AnchorMin().Y}, {0, page->AnchorMax().Y});
        // x is the page's left edge, but the anchored position belongs to its pivot: 50 for a page
        // of 300 with its pivot at 0.5 gives 200.
        page->SetAnchoredX(x + page->Width() * page->Pivot().X);
        x += page->Width() + Spacing;
    }
    Content->SetAnchors({0, Content->AnchorMin().Y}, {0, Content->AnchorMax().Y});
    Content->SetPivot({0, Content->Pivot().Y});
    // The loop adds a Spacing after the last page too, which is taken off again. Two pages of 300
    // with a Spacing of 20 in a view of 400 take x from 50 to 370 and 690, so the width is 690 -
    // 20 + 50 = 720.
    Content->SetWidth(pages.empty() ? 0 : std::max(0.f, x - Spacing + room(pages.back())));
}

float SnapPager::OffsetFor(int page) const
{
    auto const pages = Pages();
    if (page < 0 || page >= int(pages.size()))
        return 0;
    auto const node = pages[std::size_t(page)];
    // Works for every pivot. In the same example the second page's middle is at 520, so its offset
    // is 200 - 520 = -320.
    auto const middle = node->AnchoredPosition().X + node->Width() * (0.5f - node->Pivot().X);
    return ViewNode()->Width() / 2 - middle;
}

int SnapPager::NearestPage() const
{
    if (!Content)
        return 0;
    int nearest = 0;
    auto smallest = std::numeric_limits<float>::max();
    for (int i = 0, count = PageCount(); i < count; ++i) {
        auto const distance = std::fabs(OffsetFor(i) - Content->AnchoredPosition().X);
        if (distance < smallest) {
            smallest = distance;
            nearest = i;
        }
    }
    return nearest;
}

void SnapPager::OnStart()
{
    // From here on JumpTo moves the content itself; before, it leaves that to this method.
    _hasStarted = true;
    PlacePages();
    auto const count = PageCount();
    if (count == 0 || !Content)
        return;
    // A move that was asked for earlier counts more than the start page.
    auto const page = std::clamp(_isSnapping ? _target : StartPage, 0, count - 1);
    Content->SetAnchoredX(OffsetFor(page));
    _target = page;
    // The content is there already, but the flag makes the next OnLateUpdate call Arrive, so that
    // OnPageCentered is raised for the first page too.
    _isSnapping = true;
}

void SnapPager::OnDisable()
{
    // OnBeginDrag has cleared the flag and the cut-off drag has chosen no page, so the content
    // returns to _target.
    _isSnapping |= IsDragging(); // Enabled again, it doesn't rest between two pages.
    _isTouched = false;
    ScrollView::OnDisable();
}

void SnapPager::GoTo(int page)
{
    auto const count = PageCount();
    if (count == 0)
        return;
    SnapTo(std::clamp(page, 0, count - 1));
}

void SnapPager::JumpTo(int page)
{
    // Raises the starting events before the content moves. _target is read afterwards, so a
    // listener that picks another page gets its way.
    GoTo(page);
    if (!_hasStarted || !Content || PageCount() == 0)
        return;
    PlacePages();
    Content->SetAnchoredX(OffsetFor(_target));
    Arrive();
}

void SnapPager::SnapTo(int page)
{
    auto const former = _target;
    _target = page;
    _isSnapping = true;
    // A listener of OnSnapBegan may remove the pager, so the handle is tested before the next
    // event.
    Handle<SnapPager> const alive(this);
    OnSnapBegan();
    if (alive && page != former)
        OnPageCentering(page, former);
}

void SnapPager::Arrive()
{
    // Cleared before the event, so that a listener can call GoTo and its move isn't cancelled
    // here.
    _isSnapping = false;
    auto const former = std::exchange(_centered, _target);
    OnPageCentered(_centered, former);
}

void SnapPager::OnPointerDown(PointerEvent&)
{
    _isTouched = true;
    OnPointerIsDown();
}

void SnapPager::OnPointerUp(PointerEvent&)
{
    // The end of a drag and the release itself can both come here; the exchange raises the event
    // once for each press.
    if (std::exchange(_isTouched, false))
        OnPointerIsUp();
}

void SnapPager::OnBeginDrag(PointerEvent& event)
{
    ScrollView::OnBeginDrag(event);
    if (!IsDragging())
        return; // Goes to those above.
    _isSnapping = false;
    if (!_isTouched) // A button on the page took the press.
        OnPointerDown(event);
    OnDragBegan();
}

void SnapPager::OnEndDrag(PointerEvent& event)
{
    // Must be read before the base version, which ends the drag.
    bool const wasDragging = IsDragging();
    ScrollView::OnEndDrag(event);
    if (!wasDragging)
        return;
    OnPointerUp(event);
    auto page = NearestPage();
    auto const speed = Velocity().X;
    // Content that moves left brings up the next page. A swipe counts only while the nearest page
    // is still the target; a drag that has already passed the halfway point would otherwise skip a
    // page. GoTo clamps the result at both ends.
    if (std::fabs(speed) >= SwipeSpeed && page == _target)
        page += speed < 0 ? 1 : -1;
    SetVelocity({});
    GoTo(page);
}

void SnapPager::OnLateUpdate()
{
    ScrollView::OnLateUpdate();
    // At rest, a hidden pager skips the layout work. A snap goes on while hidden, so that its
    // arrival is still raised.
    if (!Content || (!_isSnapping && IsHidden(*GetNode())))
        return;
    PlacePages();
    if (_isSnapping && !IsDragging()) {
        auto const goal = OffsetFor(_target);
        auto const present = Content->AnchoredPosition().X;
        // With a SnapSpeed of 10, a frame of 1/60 second covers a sixth of the remaining distance.
        // The limit of 1 keeps a long frame from overshooting.
        auto const share = std::min(1.f, SnapSpeed * GetScene().RealDelta());
        // Shares of a shrinking distance would never quite reach the goal, so the last unit is
        // taken in one step. That also makes the comparison with the goal below exact.
        auto const next = std::fabs(goal - present) < 1 ? goal : Lerp(present, goal, share);
        Content->SetAnchoredX(next);
        SetVelocity({}); // Beyond its ends the view also springs back by itself.
        if (next == goal)
            Arrive();
    }
    // Content is tested again because listeners of the arrival may have removed it. A page right
    // of the middle gets a positive distance.
    if (OnPageMoved.CodeListenerCount() + OnPageMoved.TemplateListenerCount() > 0 && Content) {
        for (int i = 0, count = PageCount(); i < count; ++i)
            OnPageMoved(Pages()[std::size_t(i)], Content->AnchoredPosition().X - OffsetFor(i));
    }
}

void SnapPager::AddPage(Node* page, int index)
{
    if (!Content || !page)
        return;
    page->SetParent(Content.Get());
    if (index >= 0)
        page->SetSiblingIndex(index);
    // Comes before the placing, since Pages skips inactive children.
    page->SetActive(true);
    PlacePages();
}

}

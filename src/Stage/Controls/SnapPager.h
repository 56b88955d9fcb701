#pragma once

#include "Stage/Controls/ScrollView.h"

#include <vector>

namespace Lark::Stage {

// Pages side by side that come to rest in the middle, one at a time. The active children of the content are the pages;
// each gets the place after the one before it. Drags across them go to the view around the pager.
//
// A swipe raises, in this order: OnPointerIsDown, OnDragBegan, OnPointerIsUp, OnSnapBegan, OnPageCentering, OnPageCentered.
class SnapPager : public ScrollView, public PointerDownHandler, public PointerUpHandler {
public:
    static MemberTable const& Members();

    SnapPager();

    int StartPage = 0;
    float Spacing = 0; // Between two pages.
    float SnapSpeed = 10; // Share of the way left that is covered in a second. Infinite jumps at once.
    float SwipeSpeed = 300; // Units a second from which a swipe goes on to the next page.

    ControlEvent<> OnPointerIsDown;
    ControlEvent<> OnDragBegan;
    ControlEvent<> OnPointerIsUp;
    ControlEvent<> OnSnapBegan;
    ControlEvent<int, int> OnPageCentering; // New and former page: the target of a snap is another one.
    ControlEvent<int, int> OnPageCentered; // It has arrived. Also after moves by code.
    ControlEvent<Node*, float> OnPageMoved; // Distance of a page from the middle, in units; for effects.

    int PageCount() const { return int(Pages().size()); }
    std::vector<Node*> Pages() const;
    int CenteredPage() const { return _centered; }
    int TargetPage() const { return _target; }
    int NearestPage() const;

    void GoTo(int page); // Clamped.
    void GoToNext() { GoTo(_target + 1); }
    void GoToPrevious() { GoTo(_target - 1); }
    void JumpTo(int page); // Without movement; the events come all the same.

    void AddPage(Node* page, int index = -1); // -1 appends.
    void RemovePage(int index); // The caller gets the node back at the top of the scene, inactive.
    void RemoveAllPages();

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

protected:
    void OnStart() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    void PlacePages();
    float OffsetFor(int page) const; // Anchored x of the content that shows it.
    void SnapTo(int page);
    void Arrive();

    bool _isTouched = false; // OnPointerIsDown was raised last.
    int _centered = 0;
    int _target = 0;
    bool _isSnapping = false;
    bool _hasStarted = false;
};

}

#pragma once

#include "Stage/Controls/ScrollView.h"

#include <vector>

namespace Lark::Stage {

// Horizontal pages that snap to the centre, one at a time. The active children of the content are the pages, laid out
// left to right. Vertical drags go to the enclosing view.
//
// A swipe raises, in this order: OnPointerIsDown, OnDragBegan, OnPointerIsUp, OnSnapBegan, OnPageCentering, OnPageCentered.
class SnapPager : public ScrollView, public PointerDownHandler, public PointerUpHandler {
public:
    static MemberTable const& Members();

    SnapPager();

    int StartPage = 0;
    float Spacing = 0; // Between two pages.
    float SnapSpeed = 10; // Fraction of the remaining distance covered per second. Infinity jumps immediately.
    float SwipeSpeed = 300; // Units per second from which a swipe goes on to the next page.

    ControlEvent<> OnPointerIsDown;
    ControlEvent<> OnDragBegan;
    ControlEvent<> OnPointerIsUp;
    ControlEvent<> OnSnapBegan;
    ControlEvent<int, int> OnPageCentering; // The snap target has changed: new and previous page.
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
    void JumpTo(int page); // Without animation; the events are still raised.

    void AddPage(Node* page, int index = -1); // -1 appends.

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

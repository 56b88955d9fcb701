#pragma once

#include "Stage/Component.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Input/Pointer.h"
#include "Stage/TweenSlot.h"

namespace Lark::Social {

// Lets a row of cards come to rest at the edge of one. It goes on the node of the scroll view.
class StarSuggestionScrollSnapper final : public Stage::Component,
                                          public Stage::BeginDragHandler,
                                          public Stage::EndDragHandler {
public:
    static MemberTable const& Members();

    void Reset(float pageWidth);
    void OnFollowed(Stage::Node const& card); // Moves on, if it is the card in front.
    void OnHiding(float seconds); // The row closes the gap without springing.

    void OnBeginDrag(Stage::PointerEvent& /*event*/) override { _snap.Kill(); }
    void OnEndDrag(Stage::PointerEvent& event) override;

private:
    float CurrentPage() const;
    void Snap(float delay);

    Handle<Stage::ScrollView> _scrollRect;
    float _snapAnimationLength = 0.12f;
    float _pageWidth = 1;
    int _currentPageIndex = 0;
    Stage::TweenSlot _snap;
    Stage::TweenSlot _clamping;
};

}

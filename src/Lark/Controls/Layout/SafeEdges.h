#pragma once

#include "Core/Event.h"
#include "Stage/Layout/Layout.h"

// Keep a node out of the phone's insets, in a view or overlay that reaches into them. A node that stretches gets
// shorter, and one of fixed height moves.
namespace Lark::Controls {

Stage::Node const* FindPage(Stage::Node const* node); // The view or overlay around it, or null.

class SafeEdge : public Stage::Component, public Stage::LayoutController {
public:
    void SetLayoutHorizontal() override {}

protected:
    void OnEnable() override;
    void OnDisable() override { _safeAreaChange.End(); }
    void SetInsets(float top, float bottom);

private:
    float _top = 0;
    float _bottom = 0;
    Subscription _safeAreaChange;
};

class SafeBottom final : public SafeEdge {
public:
    void SetLayoutVertical() override;
};

// The template leaves room for the lowest status bar, of 74 units. This adds what the phone's is higher.
class SafeTop final : public SafeEdge {
public:
    void SetLayoutVertical() override;
};

}

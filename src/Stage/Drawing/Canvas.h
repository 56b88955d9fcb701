#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class Camera;

// Switches drawing and touch input for its subtree on and off, without disabling the components in it.
//
// A canvas on a root node fills the screen: the node is 1080 units wide (on wide screens 1920 high), and its scale is
// the number of pixels per unit.
class Canvas : public Component {
public:
    static MemberTable const& Members();

    // A disabled canvas is neither drawn nor hit, but its components keep running. With its own sorting order it is
    // drawn behind (below 0) or in front of the others, regardless of its position in the tree, and masks above it
    // don't clip it. The order is remembered while the override is off.
    bool OverridesSorting() const { return _overridesSorting; }
    void SetOverrideSorting(bool overridesSorting);
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order);

    bool IsRoot() const { return GetNode()->Parent() == nullptr; }
    Canvas* RootCanvas() const;
    float PixelsPerUnit() const; // Of the root canvas.

    // Size in units that the screen is fitted to.
    Vec2 ReferenceSize() const { return _referenceSize; }

    // The camera through which world and screen points are converted. None means the screen itself.
    Handle<Camera> WorldCamera;

    void FitScreen(); // For the scene.

protected:
    void OnCreate() override { FitScreen(); }
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override { FitScreen(); }

private:
    bool _overridesSorting = false;
    int _sortingOrder = 0;
    Vec2 _referenceSize{1080, 1920};
};

// Add it to a canvas's node to control pointer input separately: disabling it keeps pointers from the subtree. Without
// one, the subtree gets input while the canvas is enabled.
class PointerReceiver : public Component {
public:
    static MemberTable const& Members();

    bool WorksWhileHidden =
        false; // Stops pointers though the canvas is disabled: input is blocked before anything shows.
};

// Opacity and input of a subtree. The settings are independent: alpha 0 still takes touches.
class CanvasGroup : public Component {
public:
    static MemberTable const& Members();

    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha);

    bool IsInteractable = true; // Controls below react.
    bool BlocksPointers = true; // Graphics below are hit.
    bool IgnoresParents = false; // Groups above don't count for this subtree.

    // With all groups above.
    static float EffectiveAlpha(Node const* node);
    static bool IsInteractableAt(Node const* node);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float _alpha = 1;
};

// Clips its subtree to its rectangle, optionally with rounded corners. Clipped areas get no pointer input.
class Mask : public Component {
public:
    static MemberTable const& Members();

    float Radius() const { return _radius; }
    void SetRadius(float radius);
    Edges const& Padding() const { return _padding; } // Insets the clip rectangle; negative values extend it.
    void SetPadding(Edges const& padding);
    Rect ClipRect() const; // In the node's space.

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float _radius = 0;
    Edges _padding;
};

}

#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class Camera;

// Switches drawing and touching of its subtree, without a change to the components in it.
//
// A canvas on a node without parent fills the screen: its node is 1080 units wide (on wide screens 1920 high), and its
// scale gives the pixels a unit.
class Canvas : public Component {
public:
    static MemberTable const& Members();

    // Disabled: neither drawn nor touched, while all components run on.
    // With its own order it is drawn behind (below 0) or in front of the others, whatever its place in the tree, and
    // no mask above it clips it. The order is kept while the override is off.
    bool OverridesSorting() const { return _overridesSorting; }
    void SetOverrideSorting(bool overridesSorting);
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order);

    bool IsRoot() const { return GetNode()->Parent() == nullptr; }
    Canvas* RootCanvas() const;
    float PixelsPerUnit() const; // Of the root canvas.

    // Size in units that the screen is fitted to.
    Vec2 ReferenceSize() const { return _referenceSize; }
    void SetReferenceSize(Vec2 size);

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

// On the node of a canvas: disabled, it keeps pointers from the subtree. Without one they reach it while the canvas is
// enabled.
class PointerReceiver : public Component {
public:
    static MemberTable const& Members();

    bool WorksWhileHidden =
        false; // Stops pointers though the canvas is disabled: input is blocked before anything shows.
};

// Opacity and touch of a subtree. The three are separate: alpha 0 still takes touches.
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
    static bool TakesPointersAt(Node const* node);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float _alpha = 1;
};

// Cuts what its subtree draws to its rectangle, with rounded corners if wanted. Pointers don't reach what is cut off.
class Mask : public Component {
public:
    static MemberTable const& Members();

    float Radius() const { return _radius; }
    void SetRadius(float radius);
    Edges const& Padding() const { return _padding; } // Cuts earlier; negative values let it draw beyond its rectangle.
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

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
    Vec2 _referenceSize { 1080, 1920 };
};

// Whether pointers reach the subtree of its node's canvas. Without one they do.
class PointerReceiver : public Component {
};

// Opacity and touch of a subtree. The three are separate: alpha 0 still takes touches.
class CanvasGroup : public Component {
public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha);

    bool IsInteractable = true;   // Controls below react.
    bool BlocksPointers = true;   // Graphics below are hit.
    bool IgnoresParents = false;  // Groups above don't count for this subtree.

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
    float Radius() const { return _radius; }
    void SetRadius(float radius);
    Edges Padding() const { return _padding; }
    void SetPadding(Edges const& padding);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    float _radius = 0;
    Edges _padding;
};

}

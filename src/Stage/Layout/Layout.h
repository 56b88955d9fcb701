#pragma once

#include "Stage/Component.h"

#include <vector>

namespace Lark::Stage {

// The sizes that a component requests for its node along one axis. A negative value means no preference.
struct LayoutSize {
    float Min = -1;
    float Preferred = -1;
    float Flexible = -1; // Fraction of the space that is left.

    friend bool operator==(LayoutSize const&, LayoutSize const&) = default;
};

// A component that requests a size for its node. If a node has several, the highest priority with a preference wins;
// among equal priorities, the largest value.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    // Called in every pass, children first: the widths before any width is set, the heights after all widths are.
    virtual void CalculateLayoutHorizontal() {}
    virtual void CalculateLayoutVertical() {}
    virtual LayoutSize Sizes(int axis) const = 0; // 0 = width, 1 = height.
    virtual int LayoutPriority() const { return 0; }
    virtual bool IgnoresLayout() const { return false; } // Groups then leave the node alone.
    // Fills the width of a column (0) or the height of a row (1), without increasing the group's own preferred size.
    virtual bool FillsAcross(int /*axis*/) const { return false; }
};

// A component that places its children, or sets the size of its own node. Called parents first.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void SetLayoutHorizontal() = 0;
    virtual void SetLayoutVertical() = 0;
    // Groups place their children; the others only their own node.
    virtual bool PlacesChildren() const { return false; }
    // Lays out only one child whose requested size may have changed. False if that affects its siblings or ancestors,
    // in which case the whole group needs a layout.
    virtual bool PlaceAlone(Node* /*child*/, int /*axis*/) { return false; }
};

// Nodes whose layout is to be done before the next frame is drawn.
class LayoutQueue {
public:
    void Add(Node* node);
    void Run(); // Until nothing is marked any more, or after 20 rounds.
    bool IsRunning() const { return _depth > 0; } // Also during an immediate rebuild.

    // Marks a node and its ancestors to be visited by the running layout. Unmarked nodes are skipped as up to date.
    void Touch(Node* node) const;

    // Counts the passes that are under way.
    struct Pass {
        explicit Pass(LayoutQueue& queue) : Queue(queue) { ++Queue._depth; }
        ~Pass() { --Queue._depth; }
        LayoutQueue& Queue;
    };

private:
    bool TouchBelowMarked(Node* node) const;
    bool SettleAlone(Node* node);
    void Settle(Node* node);

    std::vector<Handle<Node>> _marked;
    std::vector<Handle<Node>> _round;
    int _depth = 0;
    uint32_t _number = 0;
};

namespace Layout {

// Lays the node and everything below it out now. The sizes are final on return. May be called at any time, also by a
// step of a running layout, and any number of times: a repeat changes nothing. The groups above follow before the next
// frame is drawn.
void Rebuild(Node* node);
// Schedules a layout before the next frame is drawn, starting at the topmost group that depends on the node's size.
void MarkForRebuild(Node* node);
bool IsRunning();

float MinSize(Node const* node, int axis);
float PreferredSize(Node const* node, int axis); // At least the minimum.
float FlexibleSize(Node const* node, int axis);
bool HasWish(Node const* node, int axis); // Whether any component requests a size.

}

}

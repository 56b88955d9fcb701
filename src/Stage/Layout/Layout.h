#pragma once

#include "Stage/Component.h"

#include <vector>

namespace Lark::Stage {

// What a component says about the size of its node along one axis. A negative value says nothing.
struct LayoutSize {
    float Min = -1;
    float Preferred = -1;
    float Flexible = -1; // Share of the space that is left.

    friend bool operator==(LayoutSize const&, LayoutSize const&) = default;
};

// A component that knows how large its node would like to be. Of several on a node the highest priority that says
// something wins; among equals the largest value.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    // Called in every pass, children first: the widths before any width is set, the heights after all widths are.
    virtual void CalculateLayoutHorizontal() {}
    virtual void CalculateLayoutVertical() {}
    virtual LayoutSize Sizes(int axis) const = 0; // 0 = width, 1 = height.
    virtual int LayoutPriority() const { return 0; }
    virtual bool IgnoresLayout() const { return false; } // Groups then leave the node alone.
    // Takes the whole width of a column (0) or height of a row (1), without making the group want it.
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
    // Places a child that may ask for another size than before. False when that matters to the others or to those above:
    // then the whole group has to be laid out.
    virtual bool PlaceAlone(Node* /*child*/, int /*axis*/) { return false; }
};

// Nodes whose layout is to be done before the next frame is drawn.
class LayoutQueue {
public:
    void Add(Node* node);
    void Run(); // Until nothing is marked any more, or after 20 rounds.
    bool IsRunning() const { return _depth > 0; } // Also during an immediate rebuild.

    // Has the running layout look at a node and the way to it. What nobody touches is still as it should be.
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
// Has it done before the next frame is drawn, from the topmost group that the node's size matters to.
void MarkForRebuild(Node* node);
bool IsRunning();

float MinSize(Node const* node, int axis);
float PreferredSize(Node const* node, int axis); // At least the minimum.
float FlexibleSize(Node const* node, int axis);
bool HasWish(Node const* node, int axis); // Whether any component says something about the size.

}

}

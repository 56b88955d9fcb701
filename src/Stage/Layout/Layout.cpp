/*
 * Lays out trees of nodes one axis at a time, all widths before any heights, since a height may
 * depend on the width. Calculate works from the children up, so that parents can sum up requests;
 * Arrange works down, so that a parent has its size before it places children. Rebuild does this
 * at once for a whole subtree. MarkForRebuild queues the node instead, and LayoutQueue::Run later
 * visits only marked nodes and the groups they affect, told apart by the round number that Touch
 * stamps on them.
 */
#include "Stage/Layout/Layout.h"

#include "Core/Log.h"
#include "Stage/Scene.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace Lark::Stage {

namespace {

// The topmost of these has to be laid out anew when the node's size matters to those above it.
bool HasGroup(Node const* node)
{
    for (auto const& part : node->LayoutParts()) {
        if (part.Controller && part.Controller->PlacesChildren() && part.Owner->IsEnabled())
            return true;
    }
    return false;
}

void CalculateNode(Node* node, int axis)
{
    // Goes by index and copies the part, so that a call that changes the list leaves no dangling
    // iterator or reference.
    for (std::size_t i = 0; i < node->LayoutParts().size(); ++i) {
        auto const part = node->LayoutParts()[i];
        if (!part.Source || !part.Owner->IsEnabled())
            continue;
        if (axis == 0)
            part.Source->CalculateLayoutHorizontal();
        else
            part.Source->CalculateLayoutVertical();
    }
}

// Matches PlacesChildren. Controllers of their own node run in both Calculate and Arrange, groups
// only in Arrange.
enum class Placing { OwnNode, Children };

void Control(Node* node, int axis, Placing placing)
{
    bool const isForChildren = placing == Placing::Children;
    for (std::size_t i = 0; i < node->LayoutParts().size(); ++i) {
        auto const part = node->LayoutParts()[i];
        if (!part.Controller || part.Controller->PlacesChildren() != isForChildren || !part.Owner->IsEnabled())
            continue;
        if (axis == 0)
            part.Controller->SetLayoutHorizontal();
        else
            part.Controller->SetLayoutVertical();
    }
}

// All of a subtree, or only what has been touched in the running round.
struct Everything {
    bool operator()(Node const*) const { return true; }
};
// Holds for nodes stamped in the given round; a branch without the stamp is skipped whole.
struct Touched {
    uint32_t Round;
    bool operator()(Node const* node) const { return node->TouchedInRound() == Round; }
};

// Children first. A fitter knows its size as soon as its node does, and the groups above count on that size.
template<typename Filter>
void Calculate(Node* node, int axis, Filter const& isWanted)
{
    for (int i = 0; i < node->ChildCount(); ++i) {
        if (node->Child(i)->IsSelfActive() && isWanted(node->Child(i)))
            Calculate(node->Child(i), axis, isWanted);
    }
    if (node->LayoutParts().empty())
        return;
    CalculateNode(node, axis);
    Control(node, axis, Placing::OwnNode);
}

template<typename Filter>
void Arrange(Node* node, int axis, Filter const& isWanted)
{
    if (!node->LayoutParts().empty()) {
        // The node takes its own size first, because the groups divide that size among the
        // children.
        Control(node, axis, Placing::OwnNode);
        Control(node, axis, Placing::Children);
    }
    for (int i = 0; i < node->ChildCount(); ++i) {
        if (node->Child(i)->IsSelfActive() && isWanted(node->Child(i)))
            Arrange(node->Child(i), axis, isWanted);
    }
}

// All that a node asks of the group above it. Rebuild compares it from before and after to see
// whether that group is affected.
struct Wish {
    LayoutSize Sizes[2];

    explicit Wish(Node const* node)
    {
        for (int axis = 0; axis < 2; ++axis)
            Sizes[axis] = {
                Layout::MinSize(node, axis), Layout::PreferredSize(node, axis), Layout::FlexibleSize(node, axis)};
    }
    friend bool operator==(Wish const&, Wish const&) = default;
};

// Picks one value from the node's enabled sources. If priority 0 says 80 and priority 1 says 50,
// the result is 50; if both have priority 0, it is 80. A source with a negative value is passed
// over whatever its priority.
float Ask(Node const* node, int axis, float LayoutSize::* value)
{
    float result = -1;
    auto priority = 0;
    for (auto const& part : node->LayoutParts()) {
        if (!part.Source || !part.Owner->IsEnabled())
            continue;
        auto const said = part.Source->Sizes(axis).*value;
        if (said < 0)
            continue;
        auto const own = part.Source->LayoutPriority();
        if (result < 0 || own > priority) {
            result = said;
            priority = own;
        } else if (own == priority) {
            result = std::max(result, said);
        }
    }
    // No preference comes out as 0, the same as a request for 0. HasWish tells the two apart.
    return std::max(0.f, result);
}

}

namespace Layout {

void Rebuild(Node* node)
{
    if (!node)
        return;
    bool const standsInGroup = node->Parent() && HasGroup(node->Parent());
    // Taken before the passes, because they can change what the sources answer.
    auto const before = standsInGroup ? std::optional<Wish>(node) : std::nullopt;
    {
        LayoutQueue::Pass const pass(node->GetScene().GetLayoutQueue());
        for (int axis = 0; axis < 2; ++axis) {
            Calculate(node, axis, Everything());
            Arrange(node, axis, Everything());
        }
    }
    if (standsInGroup && !(Wish(node) == *before)) // New widths lead to new heights, which those above count on too.
        MarkForRebuild(node->Parent());
}

void MarkForRebuild(Node* node)
{
    if (node)
        node->GetScene().GetLayoutQueue().Add(node);
}

bool IsRunning() { return Scene::HasCurrent() && Scene::Current().GetLayoutQueue().IsRunning(); }

float MinSize(Node const* node, int axis) { return Ask(node, axis, &LayoutSize::Min); }

float PreferredSize(Node const* node, int axis)
{
    return std::max(Ask(node, axis, &LayoutSize::Min), Ask(node, axis, &LayoutSize::Preferred));
}

bool HasWish(Node const* node, int axis)
{
    return std::any_of(node->LayoutParts().begin(), node->LayoutParts().end(), [axis](Node::LayoutPart const& part) {
        if (!part.Source || !part.Owner->IsEnabled())
            return false;
        auto const sizes = part.Source->Sizes(axis);
        return sizes.Min >= 0 || sizes.Preferred >= 0 || sizes.Flexible >= 0;
    });
}

float FlexibleSize(Node const* node, int axis) { return Ask(node, axis, &LayoutSize::Flexible); }

}

void LayoutQueue::Add(Node* node)
{
    // The flag keeps a node from being queued twice. Run clears it before the node is laid out.
    if (node->_isMarkedForLayout)
        return;
    // Most nodes stand in no layout at all.
    bool const matters = !node->LayoutParts().empty() || (node->Parent() && HasGroup(node->Parent()));
    if (!matters)
        return;
    node->_isMarkedForLayout = true;
    _marked.emplace_back(node);
}

// A marked node is laid out together with the groups above that have to move others for it. So a change in one row stays
// in that row when the row's size does.
void LayoutQueue::Run()
{
    for (int round = 0; !_marked.empty(); ++round) {
        if (round == 20) {
            Log::Warning("The layout doesn't settle, last at "
                + (_marked.front() ? _marked.front()->Path() : "a node that is gone"));
            for (auto const& node : _marked) {
                if (node)
                    node->_isMarkedForLayout = false;
            }
            _marked.clear();
            return;
        }
        _round.clear();
        // Marks set during this round go into the emptied _marked and make up the next one.
        _round.swap(_marked);
        // A new number makes the stamps of earlier rounds stale without a walk over the nodes.
        ++_number;
        // The layout of a node takes along what is marked below it.
        std::size_t kept = 0;
        for (auto& node : _round) {
            // Nodes to be laid out themselves move to the front. Those covered by a marked
            // ancestor, and handles of nodes that are gone, end up from kept onwards.
            if (node && !TouchBelowMarked(node.Get()))
                std::swap(_round[kept++], node);
        }
        for (auto i = kept; i < _round.size(); ++i) {
            if (_round[i])
                _round[i]->_isMarkedForLayout = false;
        }
        _round.resize(kept);
        for (auto const& marked : _round) {
            if (!marked || !marked->_isMarkedForLayout)
                continue;
            // Cleared first, so that a change during Settle can mark the node again for the next
            // round.
            marked->_isMarkedForLayout = false;
            if (marked->IsActiveInHierarchy()) // Else its activation marks it again.
                Settle(marked.Get());
        }
    }
}

void LayoutQueue::Touch(Node* node) const
{
    // Whatever is above a stamped node was stamped along with it, so the walk can stop there.
    for (auto way = node; way && way->_touchedInRound != _number; way = way->Parent())
        way->_touchedInRound = _number;
}

bool LayoutQueue::TouchBelowMarked(Node* node) const
{
    for (auto cover = node->Parent(); cover; cover = cover->Parent()) {
        // An inactive ancestor is no cover, since Run doesn't lay it out.
        if (cover->_isMarkedForLayout && cover->IsActiveInHierarchy()) {
            // The ancestor's pass descends only through stamped nodes, so the way down to this one
            // is stamped.
            Touch(node);
            return true;
        }
    }
    return false;
}

// Within its place in the group above, when the others there don't notice.
bool LayoutQueue::SettleAlone(Node* node)
{
    LayoutController* group = nullptr;
    for (auto const& part : node->Parent()->LayoutParts()) {
        if (part.Controller && part.Controller->PlacesChildren() && part.Owner->IsEnabled()) {
            // With two enabled groups on the parent, the consent of one says nothing about the
            // other.
            if (std::exchange(group, part.Controller))
                return false;
        }
    }
    for (int axis = 0; axis < 2; ++axis) {
        Calculate(node, axis, Touched{_number});
        // A refusal on the second axis comes after the width has been arranged. Settle then
        // continues with the parent, whose pass covers this node again.
        if (!group->PlaceAlone(node, axis))
            return false;
        Arrange(node, axis, Touched{_number});
    }
    return true;
}

void LayoutQueue::Settle(Node* node)
{
    Pass const pass(*this);
    Touch(node);
    // Climbs until a group can place its child alone. If a row grows and its column refuses, the
    // column itself is tried next in the group above it, and so on.
    for (; node->Parent() && HasGroup(node->Parent()); node = node->Parent()) {
        if (SettleAlone(node))
            return;
    }
    // No group stands above this node, so the layout starts here.
    for (int axis = 0; axis < 2; ++axis) {
        Calculate(node, axis, Touched{_number});
        Arrange(node, axis, Touched{_number});
    }
}

}

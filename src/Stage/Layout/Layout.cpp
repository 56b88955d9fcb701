#include "Stage/Layout/Layout.h"

#include "Core/Log.h"
#include "Stage/Scene.h"

#include <algorithm>
#include <optional>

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

void Control(Node* node, int axis, bool isForChildren)
{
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

// Children first. A fitter knows its size as soon as its node does, and the groups above count on that size.
void Calculate(Node* node, int axis)
{
    for (int i = 0; i < node->ChildCount(); ++i) {
        if (node->Child(i)->IsSelfActive())
            Calculate(node->Child(i), axis);
    }
    if (node->LayoutParts().empty())
        return;
    CalculateNode(node, axis);
    Control(node, axis, false);
}

void Arrange(Node* node, int axis)
{
    if (!node->LayoutParts().empty()) {
        Control(node, axis, false);
        Control(node, axis, true);
    }
    for (int i = 0; i < node->ChildCount(); ++i) {
        if (node->Child(i)->IsSelfActive())
            Arrange(node->Child(i), axis);
    }
}

struct Wish {
    LayoutSize Sizes[2];

    explicit Wish(Node const* node)
    {
        for (int axis = 0; axis < 2; ++axis)
            Sizes[axis] = {
                Layout::MinSize(node, axis), Layout::PreferredSize(node, axis), Layout::FlexibleSize(node, axis)};
    }
    bool operator==(Wish const& other) const
    {
        for (int axis = 0; axis < 2; ++axis) {
            if (Sizes[axis].Min != other.Sizes[axis].Min || Sizes[axis].Preferred != other.Sizes[axis].Preferred
                || Sizes[axis].Flexible != other.Sizes[axis].Flexible)
                return false;
        }
        return true;
    }
};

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
    return std::max(0.f, result);
}

}

namespace Layout {

void Rebuild(Node* node)
{
    if (!node)
        return;
    bool const standsInGroup = node->Parent() && HasGroup(node->Parent());
    auto const before = standsInGroup ? std::optional<Wish>(node) : std::nullopt;
    {
        LayoutQueue::Pass const pass(node->GetScene().GetLayoutQueue());
        for (int axis = 0; axis < 2; ++axis) {
            Calculate(node, axis);
            Arrange(node, axis);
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
    if (node->_isMarkedForLayout)
        return;
    // Most nodes stand in no layout at all.
    bool const matters = !node->LayoutParts().empty() || (node->Parent() && HasGroup(node->Parent()));
    if (!matters)
        return;
    node->_isMarkedForLayout = true;
    _marked.emplace_back(node);
}

// A marked node is laid out together with the group that it stands in, and with those above as long as that changes
// what a group asks for. So a change in one row stays in that row when the row's size does.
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
        _round.swap(_marked);
        // The layout of a node takes everything below it along.
        bool const coversOthers = std::erase_if(_round, [](Handle<Node> const& node) {
            if (!node)
                return true;
            for (auto ancestor = node->Parent(); ancestor; ancestor = ancestor->Parent()) {
                if (ancestor->_isMarkedForLayout && ancestor->IsActiveInHierarchy()) {
                    node->_isMarkedForLayout = false;
                    return true;
                }
            }
            return false;
        }) > 0;
        for (auto const& marked : _round) {
            if (!marked || !marked->_isMarkedForLayout)
                continue;
            marked->_isMarkedForLayout = false;
            if (marked->IsActiveInHierarchy()) // Else its activation marks it again.
                Settle(marked.Get(), coversOthers);
        }
    }
}

void LayoutQueue::Settle(Node* node, bool hasOthersBelow)
{
    auto root = node;
    {
        Pass const pass(*this);
        for (int axis = 0; axis < 2; ++axis) {
            if (hasOthersBelow)
                Calculate(root, axis);
            else
                CalculateNode(root, axis);
        }
        while (root->Parent() && HasGroup(root->Parent())) {
            root = root->Parent();
            Wish const before(root);
            for (int axis = 0; axis < 2; ++axis)
                CalculateNode(root, axis);
            if (Wish(root) == before)
                break;
        }
    }
    Layout::Rebuild(root);
}

}

/*
 * Keeps the tree of nodes: who owns whom, which nodes are active, how large each one is and where
 * it lies on the screen. Size is pushed down at once: RefreshSize tells the components and then
 * goes on to the stretched children. Place is pulled: MarkMoved only marks a subtree, and
 * LocalToWorld builds a matrix when it is asked for. A change of activity first updates the flags
 * of the whole subtree and then runs the components' steps. Such a step may switch or destroy
 * nodes again, so DestroyNow and SetParent check a Handle afterwards.
 */
#include "Stage/Node.h"

#include "Core/CachedCast.h"
#include "Core/Log.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Drawing/Redraw.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Scene.h"

#include <numbers>

namespace Lark::Stage {

namespace {

// Turned about the x and y axes a node is seen from the front, as its shadow on the screen.
Affine TurnAndScale(Vec3 degrees, Vec3 scale)
{
    if (degrees == Vec3{})
        return {scale.X, 0, 0, scale.Y, 0, 0};
    auto const sine = [](float angle) { return std::sin(angle * std::numbers::pi_v<float> / 180); };
    auto const cosine = [&](float angle) {
        // Exact at right angles, so that a turned picture stays aligned with the pixels.
        auto const rest = std::fmod(std::fabs(angle), 360.f);
        if (rest == 90 || rest == 270)
            return 0.f;
        if (rest == 180)
            return -1.f;
        return std::cos(angle * std::numbers::pi_v<float> / 180);
    };
    // Exactly 0 at multiples of 180 degrees, where the rounded pi would leave a tiny remainder and
    // tilt the edges.
    auto const sineZ = std::fmod(degrees.Z, 180.f) == 0 ? 0 : sine(degrees.Z);
    auto const cosineZ = cosine(degrees.Z);
    // The part of the height that shows up sideways. It is 0 unless the node is turned about both
    // x and y.
    auto const tilt = sine(degrees.X) * sine(degrees.Y);
    // Turns a point about z first, then about y and x, and drops the depth.
    auto const turn = [&](float x, float y) -> Vec2 {
        auto const turnedX = x * cosineZ - y * sineZ;
        auto const turnedY = x * sineZ + y * cosineZ;
        return {turnedX * cosine(degrees.Y) + turnedY * tilt, turnedY * cosine(degrees.X)};
    };
    // The images of the two scaled axes are the columns of the matrix. With 90 degrees about z and
    // a scale of 2 and 3 they are (0, 2) and (-3, 0).
    auto const x = turn(scale.X, 0);
    auto const y = turn(0, scale.Y);
    return {x.X, x.Y, y.X, y.Y, 0, 0};
}

}

Node::Node(Scene& scene, std::string name) : _scene(scene), _name(std::move(name)) {}

Node::~Node() = default;

Node* Node::Create(std::string name, Node* parent)
{
    auto& scene = parent ? parent->_scene : Scene::Current();
    NodePtr node(new Node(scene, std::move(name)));
    auto const result = node.get();
    // Must be set before Siblings is called, which picks the parent's list or the scene's roots by
    // it.
    result->_parent = parent;
    result->Siblings().push_back(std::move(node));
    // Set directly rather than through RefreshActivity: there are no components or children yet
    // that would have to hear of it.
    result->_isActiveInHierarchy = !parent || parent->_isActiveInHierarchy;
    if (parent)
        Layout::MarkForRebuild(parent);
    return result;
}

std::vector<NodePtr>& Node::Siblings() const { return _parent ? _parent->_children : _scene._roots; }

// Hands the ownership to the caller. The node must still be in the list that _parent selects, so
// this has to run before _parent changes.
NodePtr Node::TakeFromParent()
{
    auto& siblings = Siblings();
    auto const place =
        std::find_if(siblings.begin(), siblings.end(), [this](NodePtr const& node) { return node.get() == this; });
    auto result = std::move(*place);
    siblings.erase(place);
    return result;
}

template<typename Call>
void Node::ForAllComponents(Call const& call)
{
    // By index, with the size read anew each time, since a call may add components or children and
    // so move the vectors' contents.
    for (std::size_t i = 0; i < _components.size(); ++i)
        call(*_components[i]);
    for (std::size_t i = 0; i < _children.size(); ++i)
        _children[i]->ForAllComponents(call);
}

// ---- Activity

void Node::SetActive(bool isActive)
{
    if (_isSelfActive == isActive || _isDestroyed)
        return;
    _isSelfActive = isActive;
    RefreshActivity();
    if (_parent)
        Layout::MarkForRebuild(_parent);
}

void Node::RefreshActivity()
{
    bool const isActive = _isSelfActive && (!_parent || _parent->_isActiveInHierarchy);
    if (isActive == _isActiveInHierarchy)
        return;
    // All flags first, so that a step finds the whole tree in its new state. Each component then runs the step that is
    // still due: a step before it may have switched things again.
    auto& scene = _scene;
    // Borrows the scene's list to reuse its memory. A step that changes activity again finds an
    // empty list there and fills its own, so the loop below isn't disturbed.
    auto changed = std::exchange(scene._changed, {});
    CollectActivity(changed);
    scene.RequestDraw();
    for (auto const& component : changed) {
        // The handle is null when an earlier step has destroyed the component.
        if (component)
            component->RefreshState();
    }
    // Emptied but with its memory kept, the list goes back for the next change.
    changed.clear();
    scene._changed = std::move(changed);
}

void Node::CollectActivity(std::vector<Handle<Component>>& changed)
{
    bool const isActive = _isSelfActive && (!_parent || _parent->_isActiveInHierarchy);
    // The descendants depend on this flag and their own, so an unchanged flag ends the walk. A
    // child switched off itself stays off when its parent is activated, and nothing below it is
    // visited.
    if (isActive == _isActiveInHierarchy)
        return;
    _isActiveInHierarchy = isActive;
    if (isActive && !_layoutParts.empty())
        Layout::MarkForRebuild(this); // What has changed meanwhile was left undone.
    for (auto const& component : _components)
        changed.emplace_back(component.get());
    for (auto const& child : _children)
        child->CollectActivity(changed);
}

void Node::Destroy()
{
    // Only queued. A node can get in twice, since _isDestroyed isn't set until DestroyNow, which
    // returns at once for a node that is already destroyed.
    if (!_isDestroyed)
        _scene._dyingNodes.emplace_back(this);
}

void Node::DestroyNow()
{
    if (_isDestroyed)
        return;
    Handle<Node> const alive(this);
    // Runs the disable steps while the node is still in the tree and not yet marked as destroyed;
    // SetActive would do nothing on a destroyed node.
    SetActive(false);
    if (!alive || _isDestroyed)
        return; // A disable step was faster.
    auto const parent = _parent;
    EndAll();
    // The scene keeps the memory for now, so that a component of this node can finish the call
    // that destroyed it. _parent is cleared only afterwards, because TakeFromParent needs it.
    _scene._deadNodes.push_back(TakeFromParent());
    _parent = nullptr;
    if (parent)
        Layout::MarkForRebuild(parent);
}

void Node::EndAll()
{
    // Set before the components end, so that SetActive, SetParent and DestroyNow have no effect on
    // this node when an end step calls them. The children stay in _children and are freed together
    // with the top node.
    _isDestroyed = true;
    for (std::size_t i = 0; i < _components.size(); ++i)
        _components[i]->End();
    for (std::size_t i = 0; i < _children.size(); ++i)
        _children[i]->EndAll();
    EndTracking();
}

// ---- Tree

void Node::SetParent(Node* parent, bool keepsWorldPosition)
{
    if (parent == _parent || _isDestroyed)
        return;
    // IsChildOf is also true for the node itself, so this refuses the node, its descendants and
    // destroyed nodes as parents. Otherwise the tree would get a cycle without a root.
    if (parent && (parent->IsChildOf(this) || parent->_isDestroyed)) {
        Log::Error("The node " + Path() + " can't move into " + parent->Path());
        return;
    }
    ForAllComponents([](Component& component) {
        // Components attached during a running build aren't created yet and must not get any calls
        // before that.
        if (component._isCreated)
            component.Run(&Component::OnBeforeParentChanged);
    });

    // A copy, taken under the former parent; the matrix in the node is overwritten later.
    auto const world = keepsWorldPosition ? LocalToWorld() : Affine();
    auto const formerParent = _parent;
    auto self = TakeFromParent();
    _parent = parent;
    Siblings().push_back(std::move(self));
    // Stretched anchors take their size from the new parent. RefreshSize returns early when the
    // size stays the same, so the move has to be marked separately.
    RefreshSize();
    MarkMoved();
    if (keepsWorldPosition) {
        auto const now = LocalToWorld();
        // Compares the length of an axis in the world before and after. If it was 2 and is now 4
        // under a larger parent, the local scale is halved. An axis of no length keeps its scale,
        // which avoids dividing by 0.
        auto const ratio = [](Vec2 before, Vec2 after) {
            return after.Length() > 0 ? before.Length() / after.Length() : 1;
        };
        SetLocalScale({_scale.X * ratio({world.A, world.B}, {now.A, now.B}),
            _scale.Y * ratio({world.C, world.D}, {now.C, now.D}), _scale.Z});
        SetWorldPosition({world.Tx, world.Ty});
    }
    _scene.RequestDraw();

    Handle<Node> const alive(this);
    RefreshActivity();
    if (!alive)
        return;
    ForAllComponents([](Component& component) {
        if (component._isCreated)
            component.Run(&Component::OnParentChanged);
    });
    if (formerParent && !formerParent->_isDestroyed)
        Layout::MarkForRebuild(formerParent);
    if (_parent)
        Layout::MarkForRebuild(_parent);
}

int Node::SiblingIndex() const
{
    auto const& siblings = Siblings();
    auto const place =
        std::find_if(siblings.begin(), siblings.end(), [this](NodePtr const& node) { return node.get() == this; });
    return int(place - siblings.begin());
}

void Node::SetSiblingIndex(int index)
{
    auto& siblings = Siblings();
    auto const from = siblings.begin() + SiblingIndex();
    // The index counts as the place after the move, and a negative one means the first.
    auto const to = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
    if (from == to)
        return;
    // Only the nodes between the two places shift by one. In A B C D, moving A to 2 gives B C A D,
    // and moving D to 1 gives A D B C.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    _scene.RequestDraw();
    if (_parent)
        Layout::MarkForRebuild(_parent);
}

void Node::SetAsLastSibling() { SetSiblingIndex(int(Siblings().size()) - 1); }

bool Node::IsChildOf(Node const* ancestor) const
{
    for (auto node = this; node; node = node->_parent) {
        if (node == ancestor)
            return true;
    }
    return false;
}

Node* Node::Find(std::string_view path) const
{
    // For "Header/Title" this is "Header", and the rest after the slash is searched in that child.
    // If the rest isn't found there, the loop tries further children of the same name.
    auto const name = path.substr(0, path.find('/'));
    for (auto const& child : _children) {
        if (child->_name == name) {
            if (name.size() == path.size())
                return child.get();
            if (auto const found = child->Find(path.substr(name.size() + 1)))
                return found;
        }
    }
    return nullptr;
}

Node* Node::FindDeep(std::string_view name) const
{
    // All direct children come before anything deeper, then each child's subtree in turn. So a
    // match far below the first child wins over one directly below the second.
    for (auto const& child : _children) {
        if (child->_name == name)
            return child.get();
    }
    for (auto const& child : _children) {
        if (auto const found = child->FindDeep(name))
            return found;
    }
    return nullptr;
}

std::string Node::Path() const { return _parent ? _parent->Path() + "/" + _name : _name; }

// ---- Components

Component* Node::AddComponent(std::unique_ptr<Component> component) { return Attach(std::move(component)); }

Component* Node::Attach(std::unique_ptr<Component> component)
{
    auto const result = component.get();
    result->_node = this;
    _components.push_back(std::move(component));

    // The lists and pointers filled here spare later searches through the components. They don't
    // own anything, and Detach has to clear them again.
    if (auto const graphic = CachedCast<Graphic>(*result))
        _graphics.push_back(graphic);
    if (auto const canvas = CachedCast<Canvas>(*result))
        _canvas = canvas;
    if (auto const group = CachedCast<CanvasGroup>(*result))
        _group = group;
    if (auto const mask = CachedCast<Mask>(*result))
        _mask = mask;
    auto const source = CachedCast<LayoutSource>(*result);
    auto const controller = CachedCast<LayoutController>(*result);
    if (source || controller) {
        _layoutParts.push_back({result, source, controller});
        Layout::MarkForRebuild(this);
    }

    // While a build is running, the creation is put off and the component noted in the scene's
    // list; otherwise it is created before the return.
    if (_scene._buildings > 0)
        _scene._unfinished.emplace_back(result);
    else
        result->Create();
    return result;
}

// Hands the ownership to the caller. The component must belong to this node, since the search
// below relies on finding it.
std::unique_ptr<Component> Node::Detach(Component* component)
{
    std::erase_if(_graphics, [component](Graphic* graphic) { return graphic == component; });
    std::erase_if(_layoutParts, [component](LayoutPart const& part) { return part.Owner == component; });
    if (_canvas == component)
        _canvas = nullptr;
    if (_group == component)
        _group = nullptr;
    if (_mask == component)
        _mask = nullptr;
    auto const place = std::find_if(
        _components.begin(), _components.end(), [component](auto const& other) { return other.get() == component; });
    auto result = std::move(*place);
    _components.erase(place);
    return result;
}

// ---- Rectangle

void Node::SetAnchors(Vec2 min, Vec2 max, Vec2 sizeDelta)
{
    if (min != _anchorMin || max != _anchorMax) {
        _anchorMin = min;
        _anchorMax = max;
        // Needed apart from RefreshSize, as new anchors move the node even when its size stays the
        // same.
        MarkMoved();
    }
    _sizeDelta = sizeDelta;
    RefreshSize();
}

void Node::SetPivot(Vec2 pivot)
{
    if (pivot == _pivot)
        return;
    _pivot = pivot;
    MarkMoved();
    // Graphics are built around the pivot.
    for (auto const graphic : _graphics)
        graphic->MarkMeshDirty();
}

void Node::SetAnchoredPosition(Vec2 position)
{
    if (position == _anchoredPosition)
        return;
    _anchoredPosition = position;
    MarkMoved();
}

void Node::SetSizeDelta(Vec2 sizeDelta)
{
    // Noted before the comparison, so that a size which a layout has already set still counts as
    // given when it is set explicitly. A stretched axis gives 0: with anchors 0 to 1 across and
    // equal ones upwards, a delta of (-20, 40) is noted as (0, 40).
    if (!Layout::IsRunning())
        _givenSize = {_anchorMin.X == _anchorMax.X ? sizeDelta.X : 0, _anchorMin.Y == _anchorMax.Y ? sizeDelta.Y : 0};
    if (sizeDelta == _sizeDelta)
        return;
    auto const former = _sizeDelta;
    _sizeDelta = sizeDelta;
    RefreshSize();
    if (Layout::IsRunning())
        return;
    // A size that the template gave it in a group is now this one.
    for (auto const& part : _layoutParts) {
        if (auto const element = dynamic_cast<LayoutElement*>(part.Owner)) {
            for (int axis = 0; axis < 2; ++axis) {
                // Only for an axis that has changed and already has a given preferred size. _size
                // is up to date here because RefreshSize has run.
                if (former[axis] != sizeDelta[axis] && element->Given(axis).Preferred >= 0)
                    element->SetGiven(axis, _size[axis]);
            }
            return;
        }
    }
}

void Node::SetOffsetMin(Vec2 offset)
{
    // Taken first, since SetSizeDelta changes OffsetMin. The opposite corner stays: with pivot
    // 0.5, position 0 and delta 100, moving the edge from -50 to -30 gives delta 80 and position
    // 10, so the other edge remains at 50.
    auto const change = offset - OffsetMin();
    SetSizeDelta(_sizeDelta - change);
    SetAnchoredPosition(_anchoredPosition + change * (Vec2{1, 1} - _pivot));
}

void Node::SetOffsetMax(Vec2 offset)
{
    auto const change = offset - OffsetMax();
    SetSizeDelta(_sizeDelta + change);
    // The pivot lies at its fraction of the added size, so with a pivot of 0 the position doesn't
    // change.
    SetAnchoredPosition(_anchoredPosition + change * _pivot);
}

void Node::SetSize(Vec2 size)
{
    auto const parentSize = _parent ? _parent->_size : Vec2{};
    // Takes off what the anchors span. In a parent 400 wide with anchors 0.25 and 0.75, a width of
    // 150 needs a delta of -50. A root has no parent size, so its delta is the size.
    SetSizeDelta(size - (_anchorMax - _anchorMin) * parentSize);
}

void Node::SetSizeAlong(int axis, float size)
{
    auto sizeDelta = _sizeDelta;
    sizeDelta[axis] = size - (_anchorMax[axis] - _anchorMin[axis]) * (_parent ? _parent->_size[axis] : 0);
    SetSizeDelta(sizeDelta);
}

void Node::Stretch()
{
    SetAnchors({0, 0}, {1, 1});
    SetSizeDelta({});
    SetAnchoredPosition({});
}

void Node::RefreshSize()
{
    auto const parentSize = _parent ? _parent->_size : Vec2{};
    auto const size = _sizeDelta + (_anchorMax - _anchorMin) * parentSize;
    // Also ends the recursion where a child's size turns out unchanged.
    if (size == _size)
        return;
    _size = size;
    MarkMoved();
    _scene.GetLayoutQueue().Touch(this);
    for (std::size_t i = 0; i < _components.size(); ++i) {
        if (_components[i]->_isCreated)
            _components[i]->Run(&Component::OnRectChanged);
    }
    for (std::size_t i = 0; i < _children.size(); ++i) {
        // With equal anchors a child's size doesn't depend on the parent. Its place may, but
        // MarkMoved has already covered that.
        if (_children[i]->_anchorMin != _children[i]->_anchorMax)
            _children[i]->RefreshSize();
    }
    // A running layout places the neighbours itself.
    if (_parent && !Layout::IsRunning())
        Layout::MarkForRebuild(this);
}

// ---- Place

Vec2 Node::AnchorReference() const
{
    if (!_parent)
        return {};
    // The pivot's fraction between the anchors, as a fraction of the parent. With both anchors at
    // 1 and a parent of width 400 and pivot 0.5, the position counts from 200 to the right of the
    // parent's pivot.
    auto const share = _anchorMin + (_anchorMax - _anchorMin) * _pivot;
    return (share - _parent->_pivot) * _parent->_size;
}

Vec2 Node::LocalPosition() const { return AnchorReference() + _anchoredPosition; }

void Node::SetLocalPosition(Vec2 position) { SetAnchoredPosition(position - AnchorReference()); }

void Node::SetLocalScale(Vec3 scale)
{
    if (scale == _scale)
        return;
    _scale = scale;
    MarkMoved();
}

void Node::SetEulerAngles(Vec3 degrees)
{
    if (degrees == _eulerAngles)
        return;
    _eulerAngles = degrees;
    MarkMoved();
}

// What has moved has moved its descendants too, so those of a marked node are marked already.
void Node::MarkMoved()
{
    RequestDrawFor(*this);
    auto const mark = [](auto const& self, Node& node) -> void {
        // Stopping here is right only because LocalToWorld brings all ancestors up to date before
        // it clears a node's mark, so no unmarked node lies below a marked one.
        if (std::exchange(node._hasMoved, true))
            return;
        for (auto const& child : node._children)
            self(self, *child);
    };
    mark(mark, *this);
}

Affine const& Node::LocalToWorld() const
{
    if (_hasMoved) {
        auto local = TurnAndScale(_eulerAngles, _scale);
        auto const position = LocalPosition();
        local.Tx = position.X;
        local.Ty = position.Y;
        // The local matrix applies first, then the parent's, which is refreshed on the way if it
        // was marked.
        _localToWorld = _parent ? _parent->LocalToWorld() * local : local;
        _hasMoved = false;
    }
    return _localToWorld;
}

Vec2 Node::WorldPosition() const
{
    auto const& matrix = LocalToWorld();
    return {matrix.Tx, matrix.Ty};
}

void Node::SetWorldPosition(Vec2 position) { SetLocalPosition(_parent ? _parent->ToLocal(position) : position); }

Node::Corners Node::WorldCorners() const
{
    auto const rect = LocalRect();
    auto const& matrix = LocalToWorld();
    return {{matrix.Apply(rect.Min()), matrix.Apply({rect.Left(), rect.Top()}), matrix.Apply(rect.Max()),
        matrix.Apply({rect.Right(), rect.Bottom()})}};
}

Rect Node::WorldRect() const
{
    auto const corners = WorldCorners();
    auto min = corners[0];
    auto max = corners[0];
    for (auto const& point : corners.Points) {
        min = {std::min(min.X, point.X), std::min(min.Y, point.Y)};
        max = {std::max(max.X, point.X), std::max(max.Y, point.Y)};
    }
    return Rect::FromCorners(min, max);
}

bool Node::ContainsWorldPoint(Vec2 point) const
{
    // A scale of 0 or a quarter turn about y flattens the node to a line or a point. Its matrix
    // then has no inverse, so the determinant must be tested before ToLocal.
    return LocalToWorld().Determinant() != 0 && LocalRect().Contains(ToLocal(point));
}

}

#pragma once

#include "Core/Handle.h"
#include "Stage/Geometry.h"

#include <concepts>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Lark::Stage {

class Canvas;
class CanvasGroup;
class Component;
class Graphic;
class LayoutController;
class LayoutSource;
class Mask;
class Node;
class Scene;

using NodePtr = std::unique_ptr<Node>;

// A named rectangle in the scene tree, to which components are attached.
//
// Its parent owns it; a root node belongs to the scene. To keep a reference beyond the current call, use a
// Handle<Node>, which becomes null when the node is destroyed.
class Node final : public Trackable {
public:
    // A new active node of 100 x 100 in the middle of its parent, or at the top of the scene.
    static Node* Create(std::string name, Node* parent = nullptr);
    ~Node();
    Node(Node const&) = delete;
    Node& operator=(Node const&) = delete;

    std::string const& Name() const { return _name; }
    void SetName(std::string_view name) { _name = name; }
    std::string const& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }
    Scene& GetScene() const { return _scene; }

    // The node's own flag, and whether all its ancestors are active too. Changing it calls the components' OnEnable or
    // OnDisable synchronously.
    bool IsSelfActive() const { return _isSelfActive; }
    bool IsActiveInHierarchy() const { return _isActiveInHierarchy; }
    void SetActive(bool isActive);

    // At the end of the frame, or immediately. Either way OnDisable and OnDestroy are called for the whole subtree, and
    // the memory is freed at the end of the frame, so a node may destroy itself.
    void Destroy();
    void DestroyNow();

    // ---- Tree. The order of children is the order of drawing and of layout: the last is in front.

    Node* Parent() const { return _parent; }
    // Keeps anchored position, size delta, scale and rotation, unless the place in the world is to be kept.
    // The node becomes the last child. None moves it to the top of the scene.
    void SetParent(Node* parent, bool keepsWorldPosition = false);
    std::span<NodePtr const> Children() const { return _children; }
    int ChildCount() const { return int(_children.size()); }
    Node* Child(int index) const { return _children[std::size_t(index)].get(); }
    int SiblingIndex() const;
    void SetSiblingIndex(int index); // Beyond the end counts as last.
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();
    bool IsChildOf(Node const* ancestor) const; // Also true for the node itself.
    Node* Find(std::string_view path) const; // "Header/Title", from the direct children on.
    Node* FindDeep(std::string_view name) const; // First with the name at any depth, parents before children.
    std::string Path() const; // "root/panel/button"

    // ---- Components

    // Calls OnCreate, and on an active node OnEnable, before it returns.
    template<std::derived_from<Component> T>
    T* AddComponent()
    {
        return static_cast<T*>(Attach(std::make_unique<T>()));
    }
    Component* AddComponent(std::unique_ptr<Component> component);

    // First component that is a T; T may be a base class or an interface. Null when there is none.
    template<typename T>
    T* GetComponent() const;
    template<typename T>
    T* GetOrAddComponent();
    template<typename T>
    std::vector<T*> GetComponents() const;
    // The node itself, then its descendants, parents first.
    template<typename T>
    T* GetComponentInChildren(bool includesInactive = false) const;
    template<typename T>
    std::vector<T*> GetComponentsInChildren(bool includesInactive = false) const;
    // The node itself, then its ancestors, inactive ones too.
    template<typename T>
    T* GetComponentInParent() const;
    std::span<std::unique_ptr<Component> const> Components() const { return _components; }

    // ---- Rectangle. Anchors are fractions of the parent's rectangle, the pivot is a fraction of the node's own.

    Vec2 AnchorMin() const { return _anchorMin; }
    Vec2 AnchorMax() const { return _anchorMax; }
    Vec2 Pivot() const { return _pivot; }
    Vec2 AnchoredPosition() const { return _anchoredPosition; } // Pivot, seen from the anchors.
    Vec2 SizeDelta() const { return _sizeDelta; } // Size minus the span of the anchors.
    // These change nothing but their own value, so the rectangle moves when anchors or pivot change.
    void SetAnchors(Vec2 min, Vec2 max) { SetAnchors(min, max, _sizeDelta); }
    void SetAnchorMin(Vec2 anchor) { SetAnchors(anchor, _anchorMax); }
    void SetAnchorMax(Vec2 anchor) { SetAnchors(_anchorMin, anchor); }
    void SetPivot(Vec2 pivot);
    void SetAnchoredPosition(Vec2 position);
    void SetAnchoredX(float x) { SetAnchoredPosition({x, _anchoredPosition.Y}); }
    void SetAnchoredY(float y) { SetAnchoredPosition({_anchoredPosition.X, y}); }
    void SetSizeDelta(Vec2 sizeDelta);
    // Both at once, which resizes everything below only once. For layouts: the given size stays.
    void SetAnchors(Vec2 min, Vec2 max, Vec2 sizeDelta);

    // Corners, seen from the lower left and the upper right anchor.
    Vec2 OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
    Vec2 OffsetMax() const { return _anchoredPosition + _sizeDelta * (Vec2{1, 1} - _pivot); }
    void SetOffsetMin(Vec2 offset);
    void SetOffsetMax(Vec2 offset);

    Vec2 Size() const { return _size; }
    float Width() const { return _size.X; }
    float Height() const { return _size.Y; }
    // Sets the size itself, whatever the anchors are, and keeps them.
    void SetSize(Vec2 size);
    void SetWidth(float width) { SetSizeAlong(0, width); }
    void SetHeight(float height) { SetSizeAlong(1, height); }
    void SetSizeAlong(int axis, float size); // 0 = width, 1 = height.
    // The same edges as the parent.
    void Stretch();
    // The size last set explicitly rather than by a layout. A group uses it for a child that requests no size.
    Vec2 GivenSize() const { return _givenSize; }

    // In local space, whose origin is the pivot.
    Rect LocalRect() const { return {-_pivot.X * _size.X, -_pivot.Y * _size.Y, _size.X, _size.Y}; }

    // ---- Position, rotation and scale, relative to the parent's pivot. They don't affect the layout.

    Vec2 LocalPosition() const;
    void SetLocalPosition(Vec2 position);
    Vec3 LocalScale() const { return _scale; }
    void SetLocalScale(Vec3 scale);
    void SetLocalScale(float scale) { SetLocalScale({scale, scale, scale}); }
    Vec3 EulerAngles() const { return _eulerAngles; } // Degrees; z turns counter-clockwise on the screen.
    void SetEulerAngles(Vec3 degrees);
    void SetRotation(float degrees) { SetEulerAngles({_eulerAngles.X, _eulerAngles.Y, degrees}); }

    // ---- World: the pixels of the screen, from its lower left corner.

    Affine const& LocalToWorld() const;
    Vec2 WorldPosition() const;
    void SetWorldPosition(Vec2 position);
    Vec2 ToWorld(Vec2 localPoint) const { return LocalToWorld().Apply(localPoint); }
    Vec2 ToLocal(Vec2 worldPoint) const { return LocalToWorld().Inverse().Apply(worldPoint); }
    // Bottom left, top left, top right, bottom right.
    struct Corners {
        Vec2 Points[4];
        Vec2 operator[](int index) const { return Points[index]; }
    };
    Corners WorldCorners() const;
    Rect WorldRect() const; // The box around the corners.
    bool ContainsWorldPoint(Vec2 point) const;

    // ---- Internal to the stage

    std::span<Graphic* const> Graphics() const { return _graphics; }
    struct LayoutPart {
        Component* Owner;
        LayoutSource* Source; // Null when it isn't one.
        LayoutController* Controller; // The same.
    };
    std::span<LayoutPart const> LayoutParts() const { return _layoutParts; }
    Canvas* OwnCanvas() const { return _canvas; }
    uint32_t TouchedInRound() const { return _touchedInRound; } // Of the layout.
    CanvasGroup* OwnGroup() const { return _group; }
    Mask* OwnMask() const { return _mask; }

    // The element of a template that it was made from, for further copies of it.
    struct TemplateOrigin {
        std::shared_ptr<void const> Scope;
        void* Element = nullptr;
    };
    TemplateOrigin const& Origin() const { return _origin; }
    void SetOrigin(TemplateOrigin origin) { _origin = std::move(origin); }

private:
    friend class Component;
    friend class LayoutQueue;
    friend class Scene;

    Node(Scene& scene, std::string name);

    Component* Attach(std::unique_ptr<Component> component);
    std::unique_ptr<Component> Detach(Component* component);
    std::vector<NodePtr>& Siblings() const;
    NodePtr TakeFromParent();
    void RefreshActivity();
    void CollectActivity(std::vector<Handle<Component>>& changed);
    template<typename Call>
    void ForAllComponents(Call const& call); // Of the subtree.
    void EndAll();
    void RefreshSize();
    void MarkMoved();
    Vec2 AnchorReference() const; // Where the anchored position is counted from, in the parent's space.

    Scene& _scene;
    std::string _name;
    std::string _tag;
    TemplateOrigin _origin;
    Node* _parent = nullptr;
    std::vector<NodePtr> _children;
    std::vector<std::unique_ptr<Component>> _components;

    std::vector<Graphic*> _graphics;
    std::vector<LayoutPart> _layoutParts;
    Canvas* _canvas = nullptr;
    CanvasGroup* _group = nullptr;
    Mask* _mask = nullptr;

    Vec2 _anchorMin{0.5f, 0.5f};
    Vec2 _anchorMax{0.5f, 0.5f};
    Vec2 _pivot{0.5f, 0.5f};
    Vec2 _anchoredPosition;
    Vec2 _sizeDelta{100, 100};
    Vec2 _size{100, 100};
    Vec2 _givenSize{100, 100};
    Vec3 _scale{1, 1, 1};
    Vec3 _eulerAngles;

    mutable Affine _localToWorld;
    mutable bool _hasMoved = true; // The matrix above is out of date, and so are those of all descendants.

    bool _isSelfActive = true;
    bool _isActiveInHierarchy = false;
    bool _isDestroyed = false;
    bool _isMarkedForLayout = false;
    uint32_t _touchedInRound = 0; // The size or something below has changed in it.
};

}

/*
 * Lets a node be dragged out of its container and dropped at another place among its siblings.
 * When a drag begins, the node moves to a floating parent and a placeholder takes its slot. While
 * it moves, the placeholder trades places with the sibling under the node's centre, or, with
 * several containers, listeners are told which element is there. On release the node takes over
 * the placeholder's slot. _draggableParent is set only during a drag, and the later steps do
 * nothing without it.
 */
#include "Lark/Controls/Lists/UIDraggableElement.h"

#include "Core/EnumNames.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void UIDraggableElement::OnCreate()
{
    if (!draggable)
        draggable = Handle<Node>(GetNode());
    // In this mode the component stays disabled until something else enables it.
    if (endType == OnEndDragType::merge)
        SetEnabled(false);
}

void UIDraggableElement::OnDisable() { SceneNodeExtensions::SetActiveIfNeeded(ActiveDragVisuals, false); }

void UIDraggableElement::OnDestroy()
{
    // The placeholder is kept between drags and sits under the container, not under this node, so
    // it has to be destroyed separately.
    if (_placeHolder)
        _placeHolder->Destroy();
}

void UIDraggableElement::OnBeginDrag(PointerEvent& event)
{
    if (swappableOnly || !draggable->Parent())
        return;
    SceneNodeExtensions::SetActiveIfNeeded(ActiveDragVisuals, true);
    auto const place = draggable->WorldPosition();
    // Keeps the grabbed spot under the pointer: a node at (100, 100) pressed at (90, 95) has a
    // grip of (10, 5), so a pointer at (200, 200) puts it at (210, 205).
    _grip = place - event.PressPosition;
    _draggableParent = Handle<Node>(draggable->Parent());
    // Must come before the node gets its new parent, as the placeholder copies its sibling index
    // in the old one.
    TakePlaceholder();
    auto const canvas = GetNode()->GetComponentInParent<Canvas>();
    if (floaterParent)
        draggable->SetParent(floaterParent.Get());
    else if (canvas)
        draggable->SetParent(canvas->GetNode());
    draggable->SetAsLastSibling();
    draggable->SetWorldPosition(event.Position + _grip);
    DragStarted(&event);
}

void UIDraggableElement::TakePlaceholder()
{
    if (!_placeHolder)
        _placeHolder = Handle<Node>(PoolingSystem::Get(_placeHolderTemplate));
    // Dragging works without a placeholder too, but then nothing is swapped and no sibling index
    // is restored at the end.
    if (!_placeHolder)
        return;
    _placeHolder->SetParent(_draggableParent.Get());
    _placeHolder->SetSize(draggable->Size());
    _placeHolder->SetActive(true);
    auto const from = draggable->GetComponent<LayoutElement>();
    auto const to = _placeHolder->GetComponent<LayoutElement>();
    // Copies the layout wishes so that the container keeps a gap of the same size, and its other
    // children don't jump.
    if (from && to) {
        to->SetPreferredWidth(from->PreferredWidth());
        to->SetPreferredHeight(from->PreferredHeight());
        to->SetIgnoreLayout(from->IgnoresLayout());
        to->SetMinWidth(from->MinWidth());
        to->SetMinHeight(from->MinHeight());
    }
    _placeHolder->SetSiblingIndex(draggable->SiblingIndex());
    // The placeholder may be made from a draggable template. This flag makes its own drag handlers
    // return at once.
    if (auto const element = _placeHolder->GetComponent<UIDraggableElement>())
        element->swappableOnly = true;
}

void UIDraggableElement::OnDrag(PointerEvent& event)
{
    if (swappableOnly || !_draggableParent)
        return;
    draggable->SetWorldPosition(event.Position + _grip);
    if (!swapOnEndOnly)
        TryPosition();
}

void UIDraggableElement::TryPosition()
{
    if (!_draggableParent || !_placeHolder)
        return;
    // The node's centre decides, not the pointer, so where it was gripped affects when a swap
    // happens.
    auto const center = draggable->WorldRect().Center();
    if (MultiContainer) {
        for (auto const& element : SwappableElements) {
            if (element && element->IsActiveInHierarchy() && element != _placeHolder && element != draggable
                && element->ContainsWorldPoint(center)) {
                // Nothing is moved here; that is up to the listeners. Despite its name the event
                // can be raised on every drag step, unless swapOnEndOnly is set, and once more on
                // release.
                MultiDragEnded(draggable.Get(), element.Get());
                return;
            }
        }
        return;
    }
    for (auto const& child : _draggableParent->Children()) {
        if (child.get() != _placeHolder.Get() && child.get() != draggable.Get() && child->IsSelfActive()
            && child->GetComponentInChildren<UIDraggableElement>(/*includesInactive=*/true)
            && child->ContainsWorldPoint(center)) {
            // Swapping reorders the children being iterated, so the loop must end right after it.
            SwapWithPlaceholder(child.get());
            return;
        }
    }
}

// Exchanges the two and leaves those between them in place: with the placeholder P last in A, B,
// C, P and B as candidate, the result is A, P, C, B.
void UIDraggableElement::SwapWithPlaceholder(Node* candidate)
{
    auto const first = candidate->SiblingIndex();
    auto const second = _placeHolder->SiblingIndex();
    if (first < second) {
        _placeHolder->SetSiblingIndex(first);
        candidate->SetSiblingIndex(second);
    } else {
        candidate->SetSiblingIndex(second);
        _placeHolder->SetSiblingIndex(first);
    }
}

void UIDraggableElement::OnEndDrag(PointerEvent& event)
{
    if (swappableOnly || !_draggableParent)
        return;
    // With swapOnEndOnly this is the only attempt of the whole drag.
    TryPosition();
    // With several containers a listener may have moved the placeholder to another one, so its
    // parent decides where the node lands.
    auto const home = MultiContainer && _placeHolder ? _placeHolder->Parent() : _draggableParent.Get();
    draggable->SetParent(home);
    if (_placeHolder) {
        // Read while the placeholder is still in the container; it stays there, inactive, until
        // the next drag.
        draggable->SetSiblingIndex(_placeHolder->SiblingIndex());
        _placeHolder->SetActive(false);
    }
    _draggableParent = {};
    // Raised once the node is back in a container and the drag is marked as over, so listeners can
    // read the final order.
    DragEnded(&event);
    SceneNodeExtensions::SetActiveIfNeeded(ActiveDragVisuals, false);
}

EnumNames const& NamesOf(OnEndDragType)
{
    static EnumNames const names{{"merge", OnEndDragType::merge}, {"swap", OnEndDragType::swap}};
    return names;
}

MemberTable const& UIDraggableElement::Members()
{
    // The two optional nodes have fallbacks: the component's own node for draggable, and the
    // enclosing canvas for floaterParent.
    static auto const table = MemberTable::Of<UIDraggableElement>({
        Field<&UIDraggableElement::draggable>().Optional(),
        Field<&UIDraggableElement::_placeHolderTemplate>(),
        Field<&UIDraggableElement::endType>(),
        Field<&UIDraggableElement::swappableOnly>(),
        Field<&UIDraggableElement::swapOnEndOnly>(),
        Field<&UIDraggableElement::ActiveDragVisuals>(),
        Field<&UIDraggableElement::floaterParent>().Optional(),
        Field<&UIDraggableElement::MultiContainer>(),
        Field<&UIDraggableElement::SwappableElements>(),
        Field<&UIDraggableElement::DragStarted>(),
        Field<&UIDraggableElement::DragEnded>(),
        Field<&UIDraggableElement::MultiDragEnded>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<UIDraggableElement>("UIDraggableElement");

}

#include "Lark/Controls/Motion/DragComponents.h"

#include <algorithm>
#include <cmath>

#include "Core/MemberTable.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

float PixelsPerUnit(Node const* node)
{
    auto const canvas = node->GetComponentInParent<Canvas>();
    return canvas ? canvas->PixelsPerUnit() : 1;
}

}

// ---- DragToCloseBehavior

void DragToCloseBehavior::OnCreate()
{
    _originalPos = GetNode()->LocalPosition();
    _drags = GetNode()->GetOrAddComponent<DragGesture>()->OnGesture.Add(
        [this](Gesture const& gesture) { OnGesture(gesture); });
}

void DragToCloseBehavior::OnGesture(Gesture const& gesture)
{
    auto const& screen = GetScene().Screen();
    if (!IsActiveAndEnabled() || screen.Width > screen.Height || gesture.FingerCount != 1)
        return;
    if (CancelDrag) {
        CancelDrag = gesture.Phase != GesturePhase::Ended;
        return;
    }
    if (gesture.Phase == GesturePhase::Started) {
        _movement.Kill();
        _fade.Kill();
        OnDragStart();
    }
    auto const movement = gesture.Total.Y;
    GetNode()->SetLocalPosition({0, movement / PixelsPerUnit(GetNode())});
    if (_background)
        _background->SetAlpha(1 - std::fabs(movement) / float(screen.Height));
    if (gesture.Phase == GesturePhase::Ended)
        PlayTween(movement);
}

void DragToCloseBehavior::PlayTween(float movement)
{
    constexpr float Outside = 2500;
    bool const isClosing = movement < -_dragDeltaToHide || movement >= _dragDeltaToHide;
    auto const target = !isClosing ? _originalPos.Y : movement < 0 ? -Outside : Outside;
    _movement =
        Tweens::LocalY(GetNode(), target, isClosing ? _defaultTweenTime : 0.1f)->SetOwner(this)->OnComplete([=, this] {
            OnDragFinish(isClosing);
            GetNode()->SetLocalPosition(_originalPos);
        });
    if (!_background)
        return;
    _fade = Tweens::Fade(_background.Get(), isClosing ? 0 : 1, _defaultTweenTime)->SetOwner(this)->OnComplete([this] {
        if (_background)
            _background->SetAlpha(1);
    });
}

MemberTable const& DragToCloseBehavior::Members()
{
    static auto const table = MemberTable::Of<DragToCloseBehavior>({
        Field<&DragToCloseBehavior::_dragDeltaToHide>(),
        Field<&DragToCloseBehavior::_defaultTweenTime>(),
        Field<&DragToCloseBehavior::_background>().Optional(),
    });
    return table;
}

// ---- DraggableElement

void DraggableElement::OnCreate()
{
    if (!_rectTransform)
        _rectTransform = Handle<Node>(GetNode());
    _originalPosition = _rectTransform->AnchoredPosition();
}

void DraggableElement::Setup(std::function<void()> closeView)
{
    _closeView = std::move(closeView);
    _return.Kill();
    _rectTransform->SetAnchoredPosition(_originalPosition);
}

void DraggableElement::OnDrag(PointerEvent& event)
{
    _return.Kill();
    auto const y = _rectTransform->AnchoredPosition().Y + event.Delta.Y / PixelsPerUnit(GetNode());
    if (y <= _originalPosition.Y)
        _rectTransform->SetAnchoredY(y);
}

void DraggableElement::OnEndDrag(PointerEvent&)
{
    if (_rectTransform->AnchoredPosition().Y < float(-_dragToCloseTreshold)) {
        if (_closeView)
            _closeView();
        return;
    }
    _return = Tweens::AnchoredY(_rectTransform.Get(), _originalPosition.Y, _animDuration);
}

MemberTable const& DraggableElement::Members()
{
    static auto const table = MemberTable::Of<DraggableElement>({
        Field<&DraggableElement::_rectTransform>().Optional(),
        Field<&DraggableElement::_dragToCloseTreshold>(),
        Field<&DraggableElement::_animDuration>(),
    });
    return table;
}

// ---- DragEventSender

void DragEventSender::AddListener(Node* listener)
{
    if (listener && std::ranges::none_of(targets, [=](Handle<Node> const& target) { return target == listener; }))
        targets.emplace_back(listener);
}

static void SendToAll(std::vector<Handle<Node>> targets, auto handler, PointerEvent& event)
{
    for (auto const& target : targets)
        if (target)
            Pointers::Send(target.Get(), handler, event);
}

void DragEventSender::OnPotentialDrag(PointerEvent& event)
{
    SendToAll(targets, &PotentialDragHandler::OnPotentialDrag, event);
}

void DragEventSender::OnBeginDrag(PointerEvent& event)
{
    SendToAll(targets, &BeginDragHandler::OnBeginDrag, event);
    // A list takes a row away that has left the view, also under the finger. So what moves the list goes on without it.
    auto const way = event.Position - event.PressPosition;
    if (targets.size() == 1 && std::fabs(way.Y) > std::fabs(way.X))
        event.Dragged = targets.front();
}

void DragEventSender::OnDrag(PointerEvent& event) { SendToAll(targets, &DragHandler::OnDrag, event); }
void DragEventSender::OnEndDrag(PointerEvent& event) { SendToAll(targets, &EndDragHandler::OnEndDrag, event); }

MemberTable const& DragEventSender::Members()
{
    static auto const table = MemberTable::Of<DragEventSender>({Field<&DragEventSender::targets>()});
    return table;
}

// ---- DragToUpdateEvent

void DragToUpdateEvent::OnEndDrag(PointerEvent& event)
{
    if (target)
        Pointers::Send(target.Get(), &EndDragHandler::OnEndDrag, event);
}

MemberTable const& DragToUpdateEvent::Members()
{
    static auto const table = MemberTable::Of<DragToUpdateEvent>({Field<&DragToUpdateEvent::target>().Optional()});
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<DragToCloseBehavior>("DragToCloseBehavior"),
    ComponentType::Add<DraggableElement>("DraggableElement"),
    ComponentType::Add<DragEventSender>("DragEventSender"),
    ComponentType::Add<DragToUpdateEvent>("DragToUpdateEvent"),
};

}

#include "Lark/Maps/Screens/DraggableSprite.h"

#include "Lark/Maps/Screens/GPSTileSetControl.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

void DraggableSprite::ToggleDraggable(bool isDraggable)
{
    draggable = isDraggable;
    if (image)
        image->CatchesPointer = isDraggable;
}

// Two fingers move the map.
bool DraggableSprite::FollowsFinger() const { return draggable && GetScene().GetInput().TouchCount() <= 1; }

void DraggableSprite::OnDrag(PointerEvent& event)
{
    if (!FollowsFinger())
        return;
    UpdateMarker(event.Position);
    if (auto const marker = CustomMarkerSystem::GetMarker(markerId))
        marker->OnDrag(*marker);
}

void DraggableSprite::OnEndDrag(PointerEvent& event)
{
    if (FollowsFinger())
        UpdateMarker(event.Position);
}

void DraggableSprite::UpdateMarker(Vec2 screenPosition)
{
    auto const marker = CustomMarkerSystem::GetMarker(markerId);
    if (!marker)
        return;
    auto const control = GPSTileSetControl::instance;
    auto const coords = control ? control->GetCoords(screenPosition) : Vec2();
    if (IsKnown(coords)) // It stays where the finger has left the map.
        marker->MoveTo(coords);
}

static ComponentType const Registered = ComponentType::Add<DraggableSprite>("DraggableSprite");

}

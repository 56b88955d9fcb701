/*
 * Keeps a list of custom markers and gives them pooled visuals at their places on the map. The
 * list is static and doesn't depend on an enabled component, while visuals are made only when
 * _instance is set; OnEnable catches up for markers added before. AddMarker merely lists a marker,
 * and its visual is made and placed by UpdateMarker.
 */
#include "Lark/Maps/Screens/CustomMarkerSystem.h"

#include <algorithm>
#include <random>

#include "Core/CollectionExtensions.h"
#include "Lark/Maps/Screens/GPSTileSetControl.h"
#include "Lark/Maps/Screens/SlippyMap.h"
#include "Stage/Drawing/Image.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Stage;

CustomMarker::CustomMarker(Vec2 position, std::string id, SpritePtr picture, SpritePtr animation, bool isDraggable)
    : markerId(std::move(id)),
      Position(position),
      sprite(std::move(picture)),
      animated(std::move(animation)),
      draggable(isDraggable)
{
    if (markerId.empty())
        markerId = std::to_string(
            std::uniform_int_distribution(100'000'000, 999'999'998)(CollectionExtensions::RandomNumbers()));
}

void CustomMarker::MoveTo(Vec2 position)
{
    // Stored first, because UpdateMarker places the visual by it and the listeners are handed the
    // marker itself.
    Position = position;
    CustomMarkerSystem::UpdateMarker(*this);
    OnPositionChanged(*this);
}

void CustomMarker::SetVisible(bool isVisible)
{
    // Without a visual this changes nothing, and UpdateMarker shows a new visual in any case.
    if (visualMarker)
        visualMarker->GetNode()->SetActive(isVisible);
}

// ---- VisualCustomMarker

void VisualCustomMarker::SetData(std::string id, SpritePtr sprite, SpritePtr animated)
{
    markerId = std::move(id);
    // A pooled visual may still carry the picture of another marker, so a missing sprite puts the
    // default back.
    image->SetSprite(sprite ? std::move(sprite) : defaultSprite);
    image->SetNativeSize();
    if (_animImage) {
        // The test for null has to come before the next line, which moves the sprite away.
        _animImage->GetNode()->SetActive(animated != nullptr);
        _animImage->SetSprite(std::move(animated));
    }
}

MemberTable const& VisualCustomMarker::Members()
{
    static auto const table = MemberTable::Of<VisualCustomMarker>({
        Field<&VisualCustomMarker::image>(),
        Field<&VisualCustomMarker::defaultSprite>(),
        Field<&VisualCustomMarker::_animImage>().Optional(),
    });
    return table;
}

// ---- CustomMarkerSystem

void CustomMarkerSystem::OnEnable()
{
    // Must be set before the update, which makes no visuals without it.
    _instance = Handle<CustomMarkerSystem>(this);
    UpdateMarkers();
}

void CustomMarkerSystem::OnDisable()
{
    // If another system has been enabled in the meantime, _instance is that one and stays.
    if (_instance == this)
        _instance = {};
}

CustomMarkerPtr CustomMarkerSystem::AddMarker(CustomMarkerPtr marker)
{
    _markers.push_back(marker);
    return marker;
}

void CustomMarkerSystem::RemoveMarker(CustomMarkerPtr const& marker)
{
    if (!marker)
        return;
    // The handle is emptied along with the release: callers may still hold the marker, and the
    // pool may give its visual to another.
    PoolingSystem::Release(std::exchange(marker->visualMarker, {}));
    std::erase(_markers, marker);
}

void CustomMarkerSystem::RemoveAllMarkers()
{
    for (auto const& marker : std::exchange(_markers, {}))
        PoolingSystem::Release(std::exchange(marker->visualMarker, {}));
}

CustomMarkerPtr CustomMarkerSystem::GetMarker(std::string_view markerId)
{
    // If several markers share an id, the one added first is found.
    auto const found = std::ranges::find(_markers, markerId, &CustomMarker::markerId);
    return found == _markers.end() ? nullptr : *found;
}

void CustomMarkerSystem::SetMarkerPosition(Vec2 position, std::string_view markerId)
{
    if (auto const marker = GetMarker(markerId))
        marker->MoveTo(position);
}

void CustomMarkerSystem::UpdateMarkers()
{
    // The copy keeps the loop and its markers valid even if the list changes on the way.
    for (auto const& marker : std::vector(_markers))
        UpdateMarker(*marker);
}

void CustomMarkerSystem::UpdateMarker(CustomMarker& marker)
{
    // One that has been removed gets no visual any more.
    if (!marker.visualMarker && _instance
        && std::ranges::count(_markers, &marker, [](auto const& added) { return added.get(); }) > 0) {
        auto const visual = PoolingSystem::Get<VisualCustomMarker>(
            marker.draggable ? "Components/DraggableMarker" : "Components/CustomMarker");
        // The marker's handle stays empty, so the next update tries again.
        if (!visual)
            return;
        auto const& parent = _instance->_visualMarkerParent;
        visual->GetNode()->SetParent(parent ? parent.Get() : _instance->GetNode());
        visual->SetData(marker.markerId, marker.sprite, marker.animated);
        visual->GetNode()->SetActive(true);
        marker.visualMarker = Handle<VisualCustomMarker>(visual);
    }
    // Runs for new and existing visuals alike. Without a map control the visual keeps its place
    // until a later update.
    if (auto const control = GPSTileSetControl::instance; control && marker.visualMarker) {
        marker.visualMarker->GetNode()->SetWorldPosition(control->GetScreenPosition(marker.Position));
        control->Map().RequestUpdate();
    }
}

MemberTable const& CustomMarkerSystem::Members()
{
    static auto const table = MemberTable::Of<CustomMarkerSystem>({Field<&CustomMarkerSystem::_visualMarkerParent>()});
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<VisualCustomMarker>("VisualCustomMarker"),
    ComponentType::Add<CustomMarkerSystem>("CustomMarkerSystem"),
};

}

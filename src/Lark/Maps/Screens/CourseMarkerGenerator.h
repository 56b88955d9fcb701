#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "Core/Event.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Maps/Model/ClusterMarker.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Courses {

enum class CourseTag;

}

namespace Lark::Maps {

class CustomGPSMarker;
class GPSTileSetControl;

// The courses of the catalogue as pins on the map, merged into bubbles where they would crowd. Only what is in the view
// has a visual.
class CourseMarkerGenerator final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Query {
        std::string SearchFilter;
        std::string Country;
        Courses::CourseAPI::Filter CourseFilter{};
        std::string FocusOnCountry; // The view is fitted to the courses there; empty for all.
        std::string HomeCountry; // Its courses are the middle when all are too far apart.
        std::optional<Stage::Vec2> AlternativeCenter; // Goes before that.
        bool ForceZoom = false; // Goes to the alternative centre at Zoom, and fits nothing.
        int Zoom = 0;
        bool KeepsPlace = false; // The map stays where it is.
    };
    // Shows the courses that pass, and moves the map to them.
    void TryGenerateMarkers(Query query);
    void ShowCourses(std::vector<Courses::CoursePtr> const& courses); // The map stays where it is.
    void RemoveAll(); // Also drops a generation that still waits.

    void MarkerClicked(MarkerItem const& item);

    Event<int64_t> OnCourseSelected;
    Event<std::vector<int64_t> const&> OnMultiCourseSelected; // A bubble was tapped from close up.

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Task<> GenerateMarkers();
    std::vector<Courses::CoursePtr> FindCourses() const;
    void ZoomTo(std::vector<Courses::CoursePtr> const& courses);
    void UpdateMarkers();
    CustomGPSMarker* CreateVisual(MarkerItem const& item);
    void UpdateCourseMarkerState(int64_t courseId, Courses::CourseTag tag);
    void ReleaseVisuals(bool keepsExisting);

    Handle<GPSTileSetControl> _control;
    Handle<CustomGPSMarker> _groupTemplate;
    Handle<CustomGPSMarker> _unplayedMarker;

    Query _query;
    ClusterMarker _rootCluster;
    std::unordered_map<MarkerItem const*, Handle<CustomGPSMarker>> _markerDict;
    Subscriptions _subscriptions;
    Stage::LatestLoad _load{this};
};

}

/*
 * Filters the catalogue once the user's marks are loaded, and fills a tree of clusters with a
 * marker for each course that passes. When the map updates, the tree tells which items the view
 * needs at that zoom, and _markerDict, which holds the pooled visuals by item, is matched to the
 * answer. Its keys point into the tree, so visuals must be released before the tree is emptied. A
 * tap comes back through MarkerClicked, which moves the map and may raise an event.
 */
#include "Lark/Maps/Screens/CourseMarkerGenerator.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Courses/Model/CourseExtensions.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Maps/Screens/CustomGPSMarker.h"
#include "Lark/Maps/Screens/GPSTileSetControl.h"
#include "Lark/Maps/Screens/SlippyMap.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Maps {

using namespace Courses;
using namespace Stage;
using Filter = CourseAPI::Filter;

namespace {

constexpr int WidestFit = 4;
constexpr int CourseZoom = 12;
constexpr int ClusterZoomStep = 2;
constexpr int MinZoomToSelectCluster = 13;
constexpr double VisualSize = 130; // A pin this far outside the view still reaches into it.

bool HasPlayed(int64_t courseId)
{
    return UserCoursesAPI::IsPlayed(courseId) || UserCoursesAPI::IsTaggedPlayed(courseId);
}

bool Passes(Course const& course, Filter filter)
{
    return filter == Filter::All || (filter == Filter::Played && HasPlayed(course.CourseId))
        || (filter == Filter::BucketList && UserCoursesAPI::IsTaggedWished(course.CourseId));
}

CourseTag TagOf(int64_t courseId)
{
    // Played goes before wished when a course is both.
    if (HasPlayed(courseId))
        return CourseTag::played;
    return UserCoursesAPI::IsTaggedWished(courseId) ? CourseTag::wished : CourseTag::none;
}

Color ColorFor(bool isWished) { return Shell::ColorManager::GetColor(isWished ? "BUCKET_LIST_BLUE" : "CVGREEN"); }

void ShowTag(CustomGPSMarker& pin, CourseTag tag)
{
    auto const icon = tag == CourseTag::wished ? "bookmark" : tag == CourseTag::played ? "check" : "golf_course";
    pin.ShowPin(icon, ColorFor(tag == CourseTag::wished));
}

}

void CourseMarkerGenerator::OnEnable()
{
    _subscriptions += _control->Map().OnMapUpdated.Add([this] { UpdateMarkers(); });
    _subscriptions += UserCoursesAPI::OnCourseTagged().Add([this](int64_t courseId, CourseTag tag) {
        // The new tag may be a wish for a course that has been played already; its pin keeps the
        // check then.
        UpdateCourseMarkerState(courseId, HasPlayed(courseId) ? CourseTag::played : tag);
    });
}

void CourseMarkerGenerator::OnDisable()
{
    // Both callbacks hold this, so they end with the component being enabled.
    _subscriptions.Clear();
    _load.Cancel();
}

// ---- The tree

void CourseMarkerGenerator::TryGenerateMarkers(Query query)
{
    // GenerateMarkers reads the field after its wait, so the query must be stored first, and a
    // later call in between replaces it.
    _query = std::move(query);
    TaskUtils::Forget(GenerateMarkers());
}

Task<> CourseMarkerGenerator::GenerateMarkers()
{
    // The catalogue is on the device: without a network its pins show all the same, only without their marks.
    (void)co_await _load.Only(UserCoursesAPI::FetchCurrentUserCourseInfos());
    // Must follow the fetch, since the filters for played and wished courses ask for the user's
    // marks.
    auto const courses = FindCourses();
    ShowCourses(courses);
    if (!courses.empty() && !_query.KeepsPlace)
        ZoomTo(courses);
}

std::vector<CoursePtr> CourseMarkerGenerator::FindCourses() const
{
    auto courses = CourseExtensions::FilterInvalid(Services::Need<CourseAPI>().GetCourseList());
    // A course without a valid place is dropped even if it passes the filter, as it could neither
    // get a pin nor take part in the fit.
    std::erase_if(courses,
        [this](auto const& course) { return !course->Geolocation.IsValid() || !Passes(*course, _query.CourseFilter); });
    return CourseExtensions::FilterByCountry(
        CourseExtensions::FilterByAll(std::move(courses), _query.SearchFilter), _query.Country);
}

void CourseMarkerGenerator::ShowCourses(std::vector<CoursePtr> const& courses)
{
    // Must come before the tree is emptied, as the visuals and the keys of _markerDict point at
    // its items.
    ReleaseVisuals(/*keepsExisting=*/false);
    _rootCluster.RemoveAll();
    for (auto const& course : courses)
        _rootCluster.Add(std::make_unique<CourseMarker>(course->Geolocation.AsVector2(), course->CourseId));
    // The new pins get their visuals in UpdateMarkers, when the map reports its update.
    _control->Map().RequestUpdate();
}

void CourseMarkerGenerator::RemoveAll()
{
    _load.Cancel();
    ShowCourses({});
}

void CourseMarkerGenerator::ZoomTo(std::vector<CoursePtr> const& courses)
{
    auto const& alternative = _query.AlternativeCenter;
    if (_query.ForceZoom) {
        if (alternative)
            _control->SmoothZoomOnPoint(*alternative, float(_query.Zoom));
        return;
    }
    // A search that finds only courses abroad goes there.
    auto const isInFocus = [this](CoursePtr const& course) { return course->Country == _query.FocusOnCountry; };
    // An empty focus matches no course that names its country, so it leads to a fit of all as
    // well.
    bool const fitsAll = std::ranges::none_of(courses, isInFocus);
    auto const positionsOf = [&](auto const& isWanted) {
        std::vector<Vec2> positions;
        for (auto const& course : courses) {
            if (isWanted(course))
                positions.push_back(course->Geolocation.AsVector2());
        }
        return positions;
    };
    auto const positions = positionsOf([&](auto const& course) { return fitsAll || isInFocus(course); });
    if (positions.empty())
        return;
    auto const fit = _control->Map().Viewport().Fit(positions);
    // A fit of 6 is used as it is. One of 2 is too wide, so the map goes to zoom 4 instead, where
    // it can't show all courses and needs a centre chosen below.
    if (fit.Zoom > WidestFit) {
        _control->SmoothZoomOnPoint(fit.Center, float(fit.Zoom));
        return;
    }
    // The middle of courses on two continents is the sea.
    auto const atHome = positionsOf([this](auto const& course) { return course->Country == _query.HomeCountry; });
    auto const center = atHome.empty() ? fit.Center : _control->Map().Viewport().Fit(atHome).Center;
    // The alternative centre goes first, then the middle of the courses at home, then that of the
    // fit.
    _control->SmoothZoomOnPoint(alternative.value_or(center), WidestFit);
}

// ---- The visuals

void CourseMarkerGenerator::UpdateMarkers()
{
    auto const& map = _control->Map();
    auto const& viewport = map.Viewport();
    std::vector<MarkerItem const*> items;
    // The margin is turned from units into a share of the world: at zoom 3 the world is 2048 units
    // wide, so 130 become about 0.063.
    _rootCluster.GetMarkers(map.Zoom(), viewport.Bounds().Widened(VisualSize / viewport.UnitsPerWorld()), items);

    // Visuals whose items are still wanted are flagged, the unflagged ones are released, and the
    // flags are cleared again below.
    for (auto const item : items) {
        if (auto const shown = _markerDict.find(item); shown != _markerDict.end())
            shown->second->IsExist = true;
    }
    // Done before new visuals are made, so that the released ones are back in the pool when
    // CreateVisual asks for some.
    ReleaseVisuals(/*keepsExisting=*/true);
    for (auto const item : items) {
        // For a new item this inserts an empty handle, which shows that a visual has to be made.
        auto& visual = _markerDict[item];
        if (!visual)
            visual = Handle<CustomGPSMarker>(CreateVisual(*item));
        // Left set, the flag would save the visual at the next update even if its item had gone
        // out of view.
        visual->IsExist = false;
        // Needed for old visuals too, as the map may have moved under them.
        visual->GetNode()->SetWorldPosition(map.ToScreen(item->GetMercatorPosition()));
    }
}

void CourseMarkerGenerator::ReleaseVisuals(bool keepsExisting)
{
    std::erase_if(_markerDict, [&](auto const& entry) {
        auto const& visual = entry.second;
        if (keepsExisting && visual->IsExist)
            return false;
        // CustomGPSMarker::OnClick goes by this pointer, so a visual in the pool must not keep one
        // to an item that may be gone.
        visual->Marker = nullptr;
        PoolingSystem::Release(visual);
        return true;
    });
}

CustomGPSMarker* CourseMarkerGenerator::CreateVisual(MarkerItem const& item)
{
    // What isn't a cluster is treated as a single course, and its GetCourses must hold at least
    // one id for front.
    auto const cluster = dynamic_cast<ClusterMarker const*>(&item);
    auto const visual = PoolingSystem::Get(cluster ? _groupTemplate : _unplayedMarker);
    visual->Marker = &item;
    if (cluster)
        visual->ShowCount(cluster->TotalCount(), ColorFor(_query.CourseFilter == Filter::BucketList));
    else
        ShowTag(*visual, TagOf(item.GetCourses().front()));
    // A tap finds this generator by searching the parents of the visual, so it has to hang below
    // this node.
    visual->GetNode()->SetParent(GetNode());
    visual->GetNode()->SetActive(true);
    return visual;
}

void CourseMarkerGenerator::UpdateCourseMarkerState(int64_t courseId, CourseTag tag)
{
    for (auto const& [item, visual] : _markerDict) {
        // Clusters fail the cast and keep their count. A course without a visual needs nothing
        // here, since CreateVisual asks for its tag later.
        if (auto const course = dynamic_cast<CourseMarker const*>(item); course && course->courseId == courseId)
            ShowTag(*visual, tag);
    }
}

void CourseMarkerGenerator::MarkerClicked(MarkerItem const& item)
{
    int const zoom = _control->Map().Zoom();
    if (auto const course = dynamic_cast<CourseMarker const*>(&item)) {
        // This doesn't zoom out: from 9 the map goes to 12, from 15 it stays at 15.
        _control->SmoothZoomOnPoint(item.Position(), float(std::max(zoom, CourseZoom)));
        OnCourseSelected(course->courseId);
        return;
    }
    _control->SmoothZoomOnPoint(item.Position(), float(zoom + ClusterZoomStep));
    // This is the zoom before the move. At 12 a tap only moves the map to 14; from 13 on it also
    // reports the courses.
    if (zoom >= MinZoomToSelectCluster)
        OnMultiCourseSelected(item.GetCourses());
}

MemberTable const& CourseMarkerGenerator::Members()
{
    static auto const table = MemberTable::Of<CourseMarkerGenerator>({
        Field<&CourseMarkerGenerator::_control>(),
        Field<&CourseMarkerGenerator::_groupTemplate>(),
        Field<&CourseMarkerGenerator::_unplayedMarker>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CourseMarkerGenerator>("CourseMarkerGenerator");

}

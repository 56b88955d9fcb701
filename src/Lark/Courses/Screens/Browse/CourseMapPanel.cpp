#include "Lark/Courses/Screens/Browse/CourseMapPanel.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Maps/Screens/MapManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Maps::MapManager;
using Texts::ScriptLocalization::Get;

void CourseMapPanel::DisplayMap(CourseCell::OnPicked onPicked)
{
    _onPicked = std::move(onPicked);
    _isDisplayed = true;
    GetNode()->SetActive(true);
    HideCourseSelectedPanel();
    _dimmerImage->SetState(/*isVisible=*/true);

    auto& host = MapManager::Instance();
    _tilesLoaded = host.Map().OnAllTilesLoaded.Add([this] {
        _dimmerImage->FadeOut();
        _tilesLoaded.End();
    });
    host.ShowMap(Maps::MapTypes::Terrain, {.LockPan = true, .SkipTargeting = true});
    auto& location = Services::Need<Maps::LocationService>();
    _awaitsPosition = !location.HasLocation();
    _locations.emplace([this] {
        if (!HasSelection() && std::exchange(_awaitsPosition, false))
            _courseMapView->ShowHere();
    });
    location.EnsurePermissions();
    _subscriptions.Clear();
    _subscriptions += host.MarkerGenerator().OnCourseSelected.Add(
        [this](int64_t courseId) { TaskUtils::Forget(CourseSelectedOnMap(courseId)); });
    _subscriptions += host.MarkerGenerator().OnMultiCourseSelected.Add(
        [this](auto const& courseIds) { TaskUtils::Forget(MultiCourseSelectedOnMap(courseIds)); });
    _subscriptions += host.Control().OnMapPress.Add([this] { HideCourseSelectedPanel(); });
}

void CourseMapPanel::DisableMap()
{
    if (!std::exchange(_isDisplayed, false))
        return;
    HideCourseSelectedPanel();
    _viewport = MapManager::Instance().Map().Viewport();
    GetNode()->SetActive(false);
    _locations.reset();
    _subscriptions.Clear();
    _tilesLoaded.End();
    MapManager::Instance().MarkerGenerator().RemoveAll();
    MapManager::Instance().HideMap(/*onlyCamera=*/false);
}

void CourseMapPanel::FilterCourses(std::string const& filter, std::string const& country)
{
    if (!_isDisplayed)
        return;
    HideCourseSelectedPanel();
    _courseMapView->FilterCourses(filter, country);
}

bool CourseMapPanel::ShowAgain()
{
    if (!_viewport)
        return false;
    auto& map = MapManager::Instance().Map();
    auto viewport = map.Viewport();
    viewport.Center = _viewport->Center;
    viewport.Zoom = _viewport->Zoom;
    map.SetViewport(viewport);
    _awaitsPosition = false;
    _courseMapView->ShowAgain();
    return true;
}

void CourseMapPanel::HideCourseSelectedPanel()
{
    _selection.Cancel();
    _selectedCourseId = 0;
    _mapViewBottomMenu->SetActive(false);
}

Task<> CourseMapPanel::CourseSelectedOnMap(int64_t courseId)
{
    HideCourseSelectedPanel();
    auto const course = co_await _selection.Only(Services::Need<CourseAPI>().FetchById(courseId));
    if (course.HasError())
        Shell::PopupManager::Error(course.Error());
    else
        SetSelectCourse(course.Value());
}

// Where the map can't zoom in any further, each tap on a cluster goes on to its next course.
Task<> CourseMapPanel::MultiCourseSelectedOnMap(std::vector<int64_t> courseIds)
{
    constexpr int DeepestZoom = 20;
    auto const previous = _selectedCourseId;
    HideCourseSelectedPanel();
    auto const fetched = co_await _selection.Only(Services::Need<CourseAPI>().FetchByIds(std::move(courseIds)));
    if (fetched.HasError())
        co_return Shell::PopupManager::Error(fetched.Error());
    if (fetched.Value().empty())
        co_return;
    auto const& courses = fetched.Value();
    auto const found = std::ranges::find(courses, previous, &Course::CourseId);
    bool const stepsOn = found != courses.end() && MapManager::Instance().Map().Zoom() == DeepestZoom;
    SetSelectCourse(courses[stepsOn ? size_t(found - courses.begin() + 1) % courses.size() : 0]);
}

void CourseMapPanel::SetSelectCourse(CoursePtr const& course)
{
    _selectedCourseId = course->CourseId;
    _mapViewBottomMenu->SetActive(true);
    _mapSelectedCourse->SetValues(course, _onPicked);
    UpdateTagButtonStates();
}

void CourseMapPanel::UpdateTagButtonStates()
{
    auto const marks = UserCoursesAPI::GetCurrentUserCourseInfo(_selectedCourseId);
    bool const isWished = marks.HasTag(CourseTag::wished);
    _togglePlayedTagElement->SetActive(!marks.HasPlayed);
    _togglePlayedTagText->SetText(Get(marks.HasTag(CourseTag::played) ? "CourseListView_22" : "CourseListView_21"));
    _toggleBucketListTagText->SetText(Get(isWished ? "CourseListView_26" : "CourseListView_24"));
    _bucketListIcon->SetIcon(isWished ? "bookmark" : "bookmark_border");
}

Task<> CourseMapPanel::ToggleTagForCourse(CourseTag tag)
{
    auto request = CourseScreens::ToggleTag(_selectedCourseId, tag);
    UpdateTagButtonStates();
    co_await request;
    UpdateTagButtonStates();
}

MemberTable const& CourseMapPanel::Members()
{
    static auto const table = MemberTable::Of<CourseMapPanel>({
        Field<&CourseMapPanel::_courseMapView>(),
        Field<&CourseMapPanel::_dimmerImage>(),
        Field<&CourseMapPanel::_mapViewBottomMenu>(),
        Field<&CourseMapPanel::_mapSelectedCourse>(),
        Field<&CourseMapPanel::_togglePlayedTagElement>(),
        Field<&CourseMapPanel::_togglePlayedTagText>(),
        Field<&CourseMapPanel::_toggleBucketListTagText>(),
        Field<&CourseMapPanel::_bucketListIcon>(),
        Handler<&CourseMapPanel::OnClick_TogglePlayedTag>(),
        Handler<&CourseMapPanel::OnClick_ToggleBucketListTag>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseMapPanel>("CourseMapPanel");

}

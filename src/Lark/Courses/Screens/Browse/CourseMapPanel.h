#pragma once

#include "Core/ViewInterfaces.h"
#include "Lark/Courses/Screens/CourseCell.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Maps/Model/MapViewport.h"
#include "Lark/Maps/Screens/CourseMapView.h"
#include "Lark/Maps/Services/LocationListener.h"
#include "Lark/Shell/Overlays/DimmerImage.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

// The catalogue on the map, and a panel for the course that was tapped: UI/Courses/MapPanel.
class CourseMapPanel final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // Without a callback, the panel's course opens its page.
    void DisplayMap(CourseCell::OnPicked onPicked = {});
    void DisableMap(); // Does nothing unless it is displayed.
    void FilterCourses(std::string const& filter, std::string const& country);
    // The courses and the part of the map that showed until it was disabled. False when it has never been.
    bool ShowAgain();

    bool HasSelection() const { return _selectedCourseId > 0; }
    void HideCourseSelectedPanel();

    bool AllowClose() const override { return !HasSelection(); }
    void OnBackNavigationRequested() override { HideCourseSelectedPanel(); }

private:
    Task<> CourseSelectedOnMap(int64_t courseId);
    Task<> MultiCourseSelectedOnMap(std::vector<int64_t> courseIds);
    void SetSelectCourse(CoursePtr const& course);
    void UpdateTagButtonStates();
    Task<> ToggleTagForCourse(CourseTag tag);
    Task<> OnClick_TogglePlayedTag() { return ToggleTagForCourse(CourseTag::played); }
    Task<> OnClick_ToggleBucketListTag() { return ToggleTagForCourse(CourseTag::wished); }

    Handle<Maps::CourseMapView> _courseMapView;
    Handle<Shell::DimmerImage> _dimmerImage;
    Handle<Stage::Node> _mapViewBottomMenu;
    Handle<CourseCell> _mapSelectedCourse;
    Handle<Stage::Node> _togglePlayedTagElement;
    Handle<Stage::Label> _togglePlayedTagText;
    Handle<Stage::Label> _toggleBucketListTagText;
    Handle<Stage::Label> _bucketListIcon;

    bool _isDisplayed = false;
    std::optional<Maps::LocationListener> _locations;
    bool _awaitsPosition = false; // The map opened without one.
    std::optional<Maps::MapViewport> _viewport; // When it was disabled.
    int64_t _selectedCourseId = 0;
    CourseCell::OnPicked _onPicked;
    Subscriptions _subscriptions;
    Subscription _tilesLoaded;
    Stage::LatestLoad _selection{this};
};

}

#pragma once

#include <variant>

#include "Lark/Controls/Lists/IContentFiller.h"
#include "Lark/Courses/Model/CourseOrder.h"
#include "Lark/Courses/Screens/CourseCell.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class ListScrollRect;
class PageState;

}

namespace Lark::Courses {

EnumNames const& NamesOf(CourseAPI::Filter);

// Fills a list with the whole catalogue, or with a user's played or wished courses by country: UI/Courses/Filler. Rows are
// computed on demand, since there may be tens of thousands.
class CoursesContentFiller final : public Stage::Component, public Controls::IContentFiller, public Maps::ILocation {
public:
    static MemberTable const& Members();

    // Follows the device's position until Close. Without a callback, rows open the course's page.
    void Initialize(int64_t userId, CourseCell::OnPicked onPicked = {});
    // Lists these in place of the catalogue, as long as nothing is searched for. Call it after Initialize.
    void SetCourses(std::vector<CoursePtr> courses);
    void ReInitialize(); // Sorts or fetches again, and keeps the filters.
    void FilterCourses(std::string const& filter, std::string const& country);
    void Close();
    // After Close, with the rows brought up to date. It stays scrolled unless the filters have changed.
    void Resume(std::string const& filter, std::string const& country);

    Handle<Stage::Label> TabBarTitle; // Optional. Gets the list's name, and the number of tagged courses.
    Handle<Stage::Node> SearchIcon; // Optional. Hidden while there is nothing to search in.

private:
    using Row = std::variant<CourseListHeader::Header, CoursePtr>;

    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;
    int GetItemCount() override;
    int GetItemType(int index) override;
    void OnDestroy() override { Close(); }

    bool ShowsTaggedCourses() const;
    bool ShowsGivenCourses() const { return !_givenCourses.empty() && _filter.empty(); }
    void FollowPosition();
    Task<> LoadFavorites();
    void Sort();
    Task<> FillTagged();
    void FilterTagged();
    void Rebuild();
    void UpdateTitle();
    void ShowEmpty();

    CourseAPI::Filter _courseFilterType = CourseAPI::Filter::All;
    Handle<CourseCell> _courseCell;
    Handle<CourseListHeader> _headerTemplate;
    Handle<Controls::ListScrollRect> _scrollRect;
    Handle<Controls::PageState> _state;
    Handle<Stage::Label> _emptyText;

    std::vector<CoursePtr> _givenCourses;
    CourseOrder _courses;
    std::optional<TaggedCourseSections> _sections; // None until they have come.
    std::vector<Row> _taggedCourses;
    int _playedCount = 0;
    std::string _filter;
    std::string _country;
    int64_t _userId = 0;
    CourseCell::OnPicked _onPicked;
    Subscription _locationChanged;
    Stage::LatestLoad _load{this, Stage::LatestLoad::Until::Released};
};

}

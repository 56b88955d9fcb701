#include "Lark/Analytics/Analytics.h"
#include "Lark/Courses/Screens/Browse/CourseMapPanel.h"
#include "Lark/Courses/Screens/Browse/CourseSearch.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

// The catalogue on the map.
class CourseListMapView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseListMapView, ViewBase>({
            Field<&CourseListMapView::_search>(),
            Field<&CourseListMapView::_map>(),
            Handler<&CourseListMapView::FilterContent>(),
            Handler<&CourseListMapView::OnSearchCleared>(),
            Handler<&CourseListMapView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool isPrevious) override
    {
        _search->Open(isPrevious);
        _map->DisplayMap();
        if (!isPrevious || _search->Country() != _country || !_map->ShowAgain())
            FilterContent();
    }

    void OnClose(bool) override { _map->DisableMap(); }

    void FilterContent()
    {
        _country = _search->Country();
        _map->FilterCourses(_search->Text(), _country);
    }

    void OnSearchCleared()
    {
        Analytics::Log("Search_Course", {{"event_action", "Course_List"}});
        _search->ClearCountry();
        FilterContent();
    }

    void OnClick_Back()
    {
        if (_map->HasSelection())
            _map->HideCourseSelectedPanel();
        else
            Shell::Router::PreviousOrDefault();
    }

    Handle<CourseSearch> _search;
    Handle<CourseMapPanel> _map;
    std::string _country; // Of the courses that show.
};

static auto const Registered = Stage::ComponentType::Add<CourseListMapView>("CourseListMapView");

}

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Courses/Screens/Browse/CourseListLocation.h"
#include "Lark/Courses/Screens/Browse/CourseSearch.h"
#include "Lark/Courses/Screens/CoursesContentFiller.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

// The catalogue, nearest first. With a "userid" in the route, the courses which that golfer has played.
class CourseListView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CourseListView, ViewBase>({
            Field<&CourseListView::_nearestList>(),
            Field<&CourseListView::_playedList>(),
            Field<&CourseListView::_title>(),
            Field<&CourseListView::_search>(),
            Field<&CourseListView::_location>(),
            Field<&CourseListView::_searchButton>(),
            Handler<&CourseListView::FilterContent>(),
            Handler<&CourseListView::SortContent>(),
            Handler<&CourseListView::OnSearchCleared>(),
            Handler<&CourseListView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        bool const showsPlayed = context.RouteParams.contains("userid");
        auto const routeUserId = StringExtensions::AsLong(context.GetParamOrDefault("userid"));
        auto const userId = routeUserId > 0 ? routeUserId : Shell::SignedInUserId();
        auto const list = showsPlayed ? _playedList : _nearestList;
        bool const isKept = isPrevious && list.Get() == _contentFilter.Get() && userId == _currentUserId;
        _contentFilter = list;
        _currentUserId = userId;

        _nearestList->GetNode()->SetActive(!showsPlayed);
        _playedList->GetNode()->SetActive(showsPlayed);
        _search->Open(isKept);
        list->TabBarTitle = _title;
        list->SearchIcon = _searchButton;
        if (isKept)
            list->Resume(_search->Text(), _search->Country());
        else
            list->Initialize(userId);

        if (showsPlayed)
            _location->Hide();
        else
            _location->Open(isKept);
        if (context.RouteParams.contains("search") && !isKept)
            _search->Focus();
    }

    void OnClose(bool) override
    {
        _location->Close();
        _contentFilter->Close();
    }

    void FilterContent() { _contentFilter->FilterCourses(_search->Text(), _search->Country()); }
    void SortContent() { _contentFilter->ReInitialize(); }
    void OnSearchCleared() { Analytics::Log("Search_Course", {{"event_action", "Course_List"}}); }
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<CoursesContentFiller> _nearestList;
    Handle<CoursesContentFiller> _playedList;
    Handle<Stage::Label> _title;
    Handle<CourseSearch> _search;
    Handle<CourseListLocation> _location;
    Handle<Stage::Node> _searchButton;

    Handle<CoursesContentFiller> _contentFilter; // The list that shows.
    int64_t _currentUserId = 0;
};

static auto const Registered = Stage::ComponentType::Add<CourseListView>("CourseListView");

}

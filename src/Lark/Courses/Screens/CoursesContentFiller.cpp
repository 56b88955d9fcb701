/*
 * Feeds a scrolling list from one of two sources. The catalogue, or the courses given in its
 * place, is ordered by Sort and narrowed by Rebuild. Tagged courses are fetched by FillTagged and
 * flattened by FilterTagged into headers and courses. Changes of filter, position or data all end
 * in Rebuild, which also sets the title and the page state, and the list then asks for its rows
 * through GetItemCount, GetItemType and GetListItem. Initialize comes first, and Close ends the
 * loads and the following of the position until Resume.
 */
#include "Lark/Courses/Screens/CoursesContentFiller.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Courses/Model/CourseExtensions.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

using Filter = CourseAPI::Filter;
using Maps::LocationService;

namespace {

// GetItemType hands these to the list, and they come back to GetListItem as itemType.
enum RowType { HeaderRow, CourseRow };

}

EnumNames const& NamesOf(Filter)
{
    static EnumNames const names{{"All", Filter::All}, {"Nearest", Filter::Nearest}, {"Played", Filter::Played},
        {"BucketList", Filter::BucketList}};
    return names;
}

bool CoursesContentFiller::ShowsTaggedCourses() const
{
    return _courseFilterType == Filter::Played || _courseFilterType == Filter::BucketList;
}

void CoursesContentFiller::Initialize(int64_t userId, CourseCell::OnPicked onPicked)
{
    _userId = userId;
    _onPicked = std::move(onPicked);
    _filter.clear();
    _country.clear();
    // Must be empty before ReInitialize. Otherwise Rebuild would take the former user's sections
    // for an answer and replace the loading state.
    _sections.reset();
    _givenCourses.clear();
    _state->ShowLoading();
    ReInitialize();
    _scrollRect->ResetToStart();
    FollowPosition();
    // Favourites only affect the order of the catalogue, so tagged lists don't need them.
    if (!ShowsTaggedCourses())
        TaskUtils::Forget(LoadFavorites());
}

void CoursesContentFiller::SetCourses(std::vector<CoursePtr> courses)
{
    _givenCourses = std::move(courses);
    ReInitialize();
}

void CoursesContentFiller::Resume(std::string const& filter, std::string const& country)
{
    // FilterCourses scrolls back to the start, so it is called only for a real change.
    if (filter != _filter || country != _country)
        FilterCourses(filter, country);
    ReInitialize();
    FollowPosition();
}

// The list doesn't wait for them: a golfer may have no network on the first tee.
Task<> CoursesContentFiller::LoadFavorites()
{
    auto const marks = co_await _load.Only(UserCoursesAPI::FetchCurrentUserCourseInfos());
    if (!marks.HasError())
        ReInitialize();
}

void CoursesContentFiller::FollowPosition()
{
    auto& location = Services::Need<LocationService>();
    location.Register(this);
    // Distances in the rows depend on the position too, so the list is rebuilt even where Sort
    // doesn't use it.
    _locationChanged = location.OnLocationChanged.Add([this](auto const&) {
        if (!PositionForCourseLists())
            return;
        Sort();
        Rebuild();
    });
}

void CoursesContentFiller::ReInitialize()
{
    Sort();
    Rebuild();
    if (ShowsTaggedCourses())
        TaskUtils::Forget(FillTagged());
}

void CoursesContentFiller::Close()
{
    _load.Cancel();
    _locationChanged.End();
    // Get, unlike the Need used elsewhere, is checked for null here: Close also runs from
    // OnDestroy, when the service may be gone.
    if (auto const location = Services::Get<LocationService>())
        location->Unregister(this);
}

void CoursesContentFiller::FilterCourses(std::string const& filter, std::string const& country)
{
    _filter = filter;
    // The country is part of the sort, while the search text is applied in Rebuild. Typing in the
    // search field therefore doesn't sort the catalogue again.
    if (std::exchange(_country, country) != country)
        Sort();
    Rebuild();
    _scrollRect->ResetToStart();
}

// Favourites lead. Then come the nearest, or without a position those of the user's own country.
void CoursesContentFiller::Sort()
{
    if (ShowsTaggedCourses())
        return;
    auto const here = _courseFilterType == Filter::Nearest ? PositionForCourseLists() : std::nullopt;
    auto const user = Shell::SignedInUser();
    auto const& courses = ShowsGivenCourses() ? _givenCourses : Services::Need<CourseAPI>().GetCourseList();
    // Lower keys come first. With a position the groups are 0 for favourites, 1 for other courses,
    // and 2 and 3 for the same two without valid coordinates, so a favourite that can't be located
    // comes after every course that can. Within a group the distance decides. Without a position,
    // the second value is 0 for the user's own country and 1 for the rest.
    _courses.Sort(courses, _country, [&](Course const& course) -> CourseOrder::Key {
        int const group = UserCoursesAPI::IsFavorite(course.CourseId) ? 0 : 1;
        if (here)
            return {course.Geolocation.IsValid() ? group : group + 2, course.DistanceTo(*here)};
        return {group, user && course.CountryId == user->CountryId ? 0.0f : 1.0f};
    });
}

Task<> CoursesContentFiller::FillTagged()
{
    auto const fetched = co_await _load.Only(UserCoursesAPI::FetchTaggedCourses(_userId));
    if (fetched.HasError()) {
        // After a failed refresh, sections that came earlier stay on screen. The failure is shown
        // only when there is nothing else.
        if (!_sections)
            _state->ShowFailed(fetched.Error());
        co_return;
    }
    _sections = _courseFilterType == Filter::Played ? UserCoursesAPI::GetPlayedOnly(fetched.Value())
                                                    : UserCoursesAPI::GetWishedOnly(fetched.Value());
    // Largest section first, and equal ones keep their order: sizes 3, 8, 3 become 8, 3, 3. The
    // sizes are those before filtering, so sections don't change places during a search.
    std::ranges::stable_sort(*_sections, std::greater(), [](auto const& section) { return section->Courses.size(); });
    Rebuild();
}

void CoursesContentFiller::FilterTagged()
{
    using namespace CourseExtensions;
    _taggedCourses.clear();
    _playedCount = 0;
    // Before the sections have come this loops over nothing and leaves an empty list.
    for (auto const& section : _sections.value_or(TaggedCourseSections())) {
        auto const courses = FilterByCountry(FilterByAll(FilterInvalid(section->Courses), _filter), _country);
        if (courses.empty())
            continue;
        // Each header goes directly before its courses and counts only those that pass the
        // filters. Sections with 2, 0 and 3 matches give 7 rows, two of them headers, and a
        // _playedCount of 5.
        _taggedCourses.emplace_back(
            CourseListHeader::Header{section->SectionTitle, section->CountryCode, int(courses.size())});
        _taggedCourses.insert(_taggedCourses.end(), courses.begin(), courses.end());
        _playedCount += int(courses.size());
    }
}

void CoursesContentFiller::Rebuild()
{
    if (ShowsTaggedCourses()) {
        FilterTagged();
    } else {
        auto const found = ShowsGivenCourses() ? _givenCourses : Services::Need<CourseAPI>().Search(_filter);
        // When Keep reports that it couldn't apply the result to the present order, the courses
        // are sorted afresh and it is tried once more.
        if (!_courses.Keep(found)) {
            Sort();
            _courses.Keep(found);
        }
    }
    _scrollRect->LazyRebuild();
    UpdateTitle();
    // With no rows there are two cases. A tagged list whose sections haven't come keeps its
    // loading or failed state, and any other list is shown as empty.
    if (GetItemCount() > 0)
        _state->ShowContent();
    else if (!ShowsTaggedCourses() || _sections)
        ShowEmpty();
    // Stays visible while there is search text, even without a match, so that the text can still
    // be changed.
    if (SearchIcon)
        SearchIcon->SetActive(GetItemCount() > 0 || !_filter.empty());
}

void CoursesContentFiller::ShowEmpty()
{
    auto term = "SelectCourse_NoneText";
    // The texts about having played nothing fit only an unfiltered list. With a filter set, there
    // may be played courses that just don't match.
    if (_courseFilterType == Filter::Played && _filter.empty() && _country.empty())
        term = _userId == Shell::SignedInUserId() ? "CourseList_NonePlayedOwn" : "CourseList_NonePlayedOther";
    _emptyText->SetTerm(term);
    _state->ShowEmpty();
}

void CoursesContentFiller::UpdateTitle()
{
    if (!TabBarTitle)
        return;
    auto term = "SelectCourseView_5";
    if (ShowsTaggedCourses())
        term = _courseFilterType == Filter::Played ? "PlayedTab" : "CourseView_8";
    else if (_courseFilterType == Filter::Nearest && PositionForCourseLists())
        term = "SelectCourseView_3";
    auto const title = Texts::ScriptLocalization::Get(term);
    // Only FilterTagged raises the count, so a catalogue's title has no number. For the wished
    // list it is the number of wished courses, despite the name.
    TabBarTitle->SetText(_playedCount > 0 ? title + " (" + std::to_string(_playedCount) + ")" : title);
}

int CoursesContentFiller::GetItemCount()
{
    return ShowsTaggedCourses() ? int(_taggedCourses.size()) : _courses.Count();
}

int CoursesContentFiller::GetItemType(int index)
{
    return ShowsTaggedCourses() && std::holds_alternative<CourseListHeader::Header>(_taggedCourses[size_t(index)])
        ? HeaderRow
        : CourseRow;
}

Stage::Node* CoursesContentFiller::GetListItem(int index, int itemType, Stage::Node* obj)
{
    if (itemType == HeaderRow) {
        // A node passed in is filled again, and without one a new row comes from the pool. The
        // node must be of the same row type, since its component is used unchecked.
        auto const header = obj ? obj->GetComponent<CourseListHeader>() : Stage::PoolingSystem::Get(_headerTemplate);
        header->SetData(std::get<CourseListHeader::Header>(_taggedCourses[size_t(index)]));
        return header->GetNode();
    }
    auto const cell = obj ? obj->GetComponent<CourseCell>() : Stage::PoolingSystem::Get(_courseCell);
    cell->SetValues(
        ShowsTaggedCourses() ? std::get<CoursePtr>(_taggedCourses[size_t(index)]) : _courses.At(index), _onPicked);
    return cell->GetNode();
}

MemberTable const& CoursesContentFiller::Members()
{
    static auto const table = MemberTable::Of<CoursesContentFiller>({
        Field<&CoursesContentFiller::_courseFilterType>(),
        Field<&CoursesContentFiller::_courseCell>(),
        Field<&CoursesContentFiller::_headerTemplate>(),
        Field<&CoursesContentFiller::_scrollRect>(),
        Field<&CoursesContentFiller::_state>(),
        Field<&CoursesContentFiller::_emptyText>(),
        Handler<&CoursesContentFiller::ReInitialize>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CoursesContentFiller>("CoursesContentFiller");

}

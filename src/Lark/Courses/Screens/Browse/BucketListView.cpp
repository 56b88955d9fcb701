#include <algorithm>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Courses/Screens/Browse/BucketListRows.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/LatestLoad.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

// The courses that the golfer wants to play, by country.
class BucketListView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<BucketListView, ViewBase>({
            Field<&BucketListView::_list>(),
            Field<&BucketListView::_bucketListHeader>(),
            Field<&BucketListView::_bucketListCourseElement>(),
            Field<&BucketListView::_addCoursesElement>(),
            Handler<&BucketListView::Load>(),
            Handler<&BucketListView::OnClick_AddCourses>(),
            Handler<&BucketListView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool isPrevious) override
    {
        if (!isPrevious)
            _list->ShowLoading();
        _tagged = UserCoursesAPI::OnCourseTagged().Add([this](int64_t, CourseTag) { TaskUtils::Forget(Load()); });
        TaskUtils::Forget(Load());
    }

    void OnClose(bool) override { _tagged.End(); }

    Task<> Load()
    {
        auto const sections = co_await _load.Only(UserCoursesAPI::FetchTaggedCourses(Shell::SignedInUserId()));
        if (sections.HasError()) {
            _list->ShowFailed(sections.Error());
            co_return;
        }
        std::vector<TaggedCoursePtr> courses;
        for (auto const& section : UserCoursesAPI::GetWishedOnly(sections.Value()))
            courses.insert(courses.end(), section->Courses.begin(), section->Courses.end());

        Controls::RowList rows;
        if (!courses.empty()) {
            auto const isPlayed = [](auto const& course) { return course->HasPlayed || course->TaggedPlayed; };
            rows.Add(_bucketListHeader, int(std::ranges::count_if(courses, isPlayed)), int(courses.size()));
            for (auto const& course : courses)
                rows.Add(_bucketListCourseElement, course);
            rows.Add(_addCoursesElement);
        }
        _list->Show(std::move(rows));
    }

    void OnClick_AddCourses() { Shell::Router::Next("/courselist/search"); }
    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    Handle<Controls::ItemList> _list;
    Handle<BucketListHeader> _bucketListHeader;
    Handle<BucketListCourseElement> _bucketListCourseElement;
    Handle<Stage::Node> _addCoursesElement;
    Subscription _tagged;
    Stage::LatestLoad _load{this};
};

static auto const Registered = Stage::ComponentType::Add<BucketListView>("BucketListView");

}

/*
 * Shows the courses linked to a profile as cards that open the course on a tap. ShowProfile picks
 * the linked courses from the catalogue, releases the old cards and sets up a pooled one for each
 * match. A card keeps just the course id, which its click handler needs.
 */
#include <algorithm>

#include "Lark/Controls/Layout/IProfileWidget.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Courses/Screens/CourseScreens.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

using Texts::Outside;
using Texts::ScriptLocalization::Get;

// A course of a club's profile: UI/Courses/Profile/CourseCard.
class ProfileCourseCard final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ProfileCourseCard>({
            Field<&ProfileCourseCard::_smallSize>(),
            Field<&ProfileCourseCard::_largeSize>(),
            Field<&ProfileCourseCard::_size>(),
            Field<&ProfileCourseCard::_title>(),
            Field<&ProfileCourseCard::_subTitle>(),
            Handler<&ProfileCourseCard::OnClick_OpenCourse>(),
        });
        return table;
    }

    // Cards are reused from the pool, so each call has to write both texts, the size and the id.
    void Setup(Course const& course, bool large)
    {
        _courseId = course.CourseId;
        _size->SetGiven(0, large ? _largeSize : _smallSize);
        _title->SetText(Outside(course.CourseName));
        // With 18 holes and par 72 this reads like "18 Holes   Par 72", the two words being
        // localized.
        _subTitle->SetText(Outside(course.Holes) + " " + Get("ProfileCourse_Holes") + "   " + Get("ProfileCourse_Par")
            + " " + Outside(course.Par));
    }

private:
    void OnClick_OpenCourse() { CourseScreens::OpenCourse(_courseId); }

    float _smallSize = 0;
    float _largeSize = 0;
    Handle<Stage::LayoutElement> _size;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    // 0 until Setup has run.
    int64_t _courseId = 0;
};

// The courses that are linked to a profile, in the catalogue's order: UI/Courses/Profile/Courses.
class CoursesWidget final : public Stage::Component, public Controls::IWidget, public Controls::IProfileWidget {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<CoursesWidget>({
            Field<&CoursesWidget::_container>(),
            Field<&CoursesWidget::_element>(),
        });
        return table;
    }

    void ShowProfile(Controls::ShownProfile const& profile) override
    {
        auto const& ids = profile.Extras.LinkedCourses;
        std::vector<CoursePtr> courses;
        // Without linked ids the catalogue is not asked for at all.
        if (!ids.empty()) {
            // Walks the catalogue, not the ids: with a catalogue of 7, 3, 9 and ids 9, 7 the cards
            // are 7, 9. An id listed twice still gives one card, and one the catalogue lacks gives
            // none.
            std::ranges::copy_if(Services::Need<CourseAPI>().GetCourseList(), std::back_inserter(courses),
                [&](CoursePtr const& course) { return std::ranges::count(ids, course->CourseId) > 0; });
        }
        // Releases the previous profile's cards, or the new ones would be added after them.
        Reset();
        // Goes by the matches, so the widget also hides when there are ids but none is in the
        // catalogue.
        GetNode()->SetActive(!courses.empty());
        for (auto const& course : courses) {
            // A sole course gets the large card; from two on, all are small.
            Stage::PoolingExtensions::AddChildren(_container.Get(), _element.Get())
                ->GetComponent<ProfileCourseCard>()
                ->Setup(*course, /*large=*/courses.size() == 1);
        }
    }

    void Reset() override { Stage::PoolingSystem::ReleaseChildren(_container.Get()); }

private:
    Handle<Stage::Node> _container;
    Handle<Stage::Node> _element;
};

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<ProfileCourseCard>("ProfileCourseCard"),
    Stage::ComponentType::Add<CoursesWidget>("CoursesWidget"),
};

}

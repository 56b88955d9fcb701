#pragma once

#include "Lark/Courses/Model/Course.h"
#include "Stage/Component.h"

namespace Lark::Results {

class ScorecardBuilder;

}

namespace Lark::Courses {

// Par and stroke indexes of a course's holes, nine by nine: UI/Courses/HolesTable.
class CourseHolesTable final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Course const& course); // A nine without holes is hidden.

private:
    Handle<Results::ScorecardBuilder> _front;
    Handle<Results::ScorecardBuilder> _back;
};

}

#pragma once

#include "Lark/Controls/Charts/BarChart.h"
#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

// How many of the wished courses have been played: UI/Courses/BucketHeader.
class BucketListHeader final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int played, int total);

private:
    Handle<Stage::Label> _completedAmount;
    Handle<Stage::Label> _totalAmount;
    Handle<Controls::BarImageFiller> _progressBar;
};

// A wished course: UI/Courses/BucketRow.
class BucketListCourseElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(TaggedCoursePtr const& course);

private:
    void OnClick_OpenCourse();
    void OnClick_Actions();

    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _courseName;
    Handle<Controls::CountryFlagImage> _flagIcon;
    Handle<Stage::Node> _checkmarkIcon;
    Handle<Stage::Node> _playedBorder;
    TaggedCoursePtr _course;
};

}

#pragma once

#include "Core/Task.h"
#include "Lark/Courses/Model/Course.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

class EcleticScoreCard;
class PlayedGameElement;

}

namespace Lark::Statistics {

class StatisticsWidget;

}

namespace Lark::Courses {

class CourseHolesTable;

// The lower part of a course's page: the golfer's rounds, best holes and statistics there, or else the course's own card.
class CourseRoundsSection final : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> Load(CoursePtr course); // What shows stays until the answers have come.
    void Reset();

private:
    Task<> LoadCourseStats(int64_t courseId);
    void ShowCourseScorecardHere(Course const& course, char const* titleTerm);

    Handle<Stage::Node> _skeleton;
    Handle<Stage::Node> _myRoundsObject;
    std::vector<Handle<Results::PlayedGameElement>> _recentRoundElements;
    Handle<Stage::Node> _viewPlayedRoundsButton;
    Handle<Results::EcleticScoreCard> _ecleticScorecardObject;
    Handle<Statistics::StatisticsWidget> _statsWidget;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _parAndHoles;
    Handle<CourseHolesTable> _courseScorecardObject;
    Stage::LatestLoad _load{this};
};

}

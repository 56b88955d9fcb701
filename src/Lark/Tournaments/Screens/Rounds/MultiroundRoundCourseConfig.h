#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Setup {
class CourseSetupTeeboxes;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

class MultiroundCourseConfigHoles;

// The page with a round's course, its default tees and its holes: UI/Tournaments/Rounds/CoursePage.
class MultiroundRoundCourseConfig final : public Stage::Component, public Maps::ILocation {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

private:
    void OnEnable() override;
    void OnDisable() override;
    Task<> FetchCourse(int64_t courseId);
    void ShowCatalogueCourse();
    void OnClick_SelectCourse();

    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _location;
    Handle<Stage::Label> _distance;
    Handle<Stage::Node> _distanceBackground;
    Handle<Setup::CourseSetupTeeboxes> _teeboxes;
    Handle<MultiroundCourseConfigHoles> _holes;
    int64_t _courseId = 0;
    Courses::CoursePtr _course; // Of the catalogue. Until it has come, the game's own names show.
    Subscription _locationChanged;
};

}

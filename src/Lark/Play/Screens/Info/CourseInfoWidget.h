#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Setup {
class RoundDateComponent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Play {

// The course of a round with its rating. A tap opens the course's page.
class CourseInfoWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

private:
    Task<> LoadReviews();
    void OnClick_Course();

    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _country;
    Handle<Stage::Label> _par;
    Handle<Stage::Label> _reviewRating;
    Handle<Setup::RoundDateComponent> _roundDate;
    int64_t _courseId = 0;
    Stage::LatestLoad _load{this, Stage::LatestLoad::Until::Released};
};

}

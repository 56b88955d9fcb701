#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Setup {
class RoundDateComponent;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// All that has been chosen for a new round: UI/Tournaments/Rounds/SummaryPage.
class MultiroundRoundConfigSummary final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

private:
    void ShowCourse(Courses::GameCourse const* course, Game::EventRound const& round);

    Handle<Setup::RoundDateComponent> _roundDate;
    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _teeboxMen;
    Handle<Stage::Label> _teeboxWomen;
    Handle<Stage::Label> _startHole;
    Handle<Stage::Label> _holesType;
    Handle<Stage::Label> _primaryGameFormat;
    Handle<Stage::Label> _sideGameFormat;
    Handle<Stage::Label> _contests;
};

}

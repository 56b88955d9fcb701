#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Setup {
class RoundDateComponent;
class TeeTimeIntervalComponent;
}

namespace Lark::Tournaments {

// When a round starts and how far apart its groups tee off, above a list of groups: UI/Tournaments/Rounds/TimeConfig and
// UI/RedVsBlue/Rounds/TimeConfig.
class MultiroundRoundTimeConfig final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

private:
    Handle<Setup::RoundDateComponent> _date;
    Handle<Setup::TeeTimeIntervalComponent> _interval;
};

}

#include "Lark/Tournaments/Screens/Rounds/MultiroundRoundTimeConfig.h"

#include "Lark/Setup/Screens/Round/GroupSettingsComponent.h"
#include "Lark/Setup/Screens/Round/RoundDateComponent.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

void MultiroundRoundTimeConfig::Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    _date->Init(game, round);
    _interval->Init(game, round);
}

MemberTable const& MultiroundRoundTimeConfig::Members()
{
    static auto const table = MemberTable::Of<MultiroundRoundTimeConfig>({
        Field<&MultiroundRoundTimeConfig::_date>(),
        Field<&MultiroundRoundTimeConfig::_interval>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundRoundTimeConfig>("MultiroundRoundTimeConfig");

}

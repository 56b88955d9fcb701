#include "Lark/Setup/Screens/Formats/FormatChange.h"

#include "Core/Hub.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Setup/Services/RoundChange.h"

namespace Lark::Setup {

Task<bool> ChangeFormat(bool isPrimary, Game::GameFormatConfig config)
{
    bool const isChanged = co_await ChangeRound([=](Game::GameEvent& game, Game::EventRoundPtr const& round) {
        FormatChoice::Apply(game, *round, isPrimary, config);
    });
    if (isChanged)
        Hub::Publish(GameFormatChangedMessage());
    co_return isChanged;
}

}

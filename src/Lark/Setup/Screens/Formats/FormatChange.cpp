#include "Lark/Setup/Screens/Formats/FormatChange.h"

#include <fmt/format.h>

#include "Core/Hub.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::Setup {

namespace GameFormatSettings = Game::GameFormatSettings;

static std::string KeyOf(int64_t roundId, int64_t formatId)
{
    return fmt::format("FormerFormat_{}_{}", roundId, formatId);
}

Game::GameFormatConfig GetFormerFormat(int64_t roundId, int64_t formatId)
{
    return Storage::MemoryCache::Get<Game::GameFormatConfig>(KeyOf(roundId, formatId));
}

Task<bool> ChangeFormat(bool isPrimary, Game::GameFormatConfig config)
{
    auto const round = GameSession::GameManager::CurrentRound();
    if (!round)
        co_return false;
    auto const former = isPrimary ? round->PrimaryConfig : round->SecondaryConfig;
    Storage::MemoryCache::Set(KeyOf(round->Id(), former.Id), former);
    // A side game that doesn't go with the new format comes back with the next one, unless the golfer chooses another.
    auto const sideKey = fmt::format("FormerSideGame_{}", round->Id());
    auto const side = Storage::MemoryCache::Get<Game::GameFormatConfig>(sideKey);
    if (!isPrimary || GameFormatSettings::IsSet(round->SecondaryGame()))
        Storage::MemoryCache::Set(sideKey, isPrimary ? round->SecondaryConfig : Game::GameFormatConfig());
    bool const isChanged = co_await ChangeRound([=](Game::GameEvent& game, Game::EventRoundPtr const& round) {
        FormatChoice::Apply(game, *round, isPrimary, config);
        bool const isBack =
            isPrimary && GameFormatSettings::IsSet(side.Id) && FormatChoice::AllowsSide(config.Id, side.Id);
        if (isBack && !GameFormatSettings::IsSet(round->SecondaryGame()))
            game.SetFormat(round->Id(), /*isPrimary=*/false, side, /*init=*/false);
    });
    if (isChanged)
        Hub::Publish(GameFormatChangedMessage());
    co_return isChanged;
}

}

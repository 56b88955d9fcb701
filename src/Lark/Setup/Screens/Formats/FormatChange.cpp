#include "Lark/Setup/Screens/Formats/FormatChange.h"

#include <map>
#include <utility>

#include <fmt/format.h>

#include "Core/Hub.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::Setup {

namespace {

std::pair<int64_t, int64_t> FormatsOf(Game::EventRound const& round)
{
    return {round.PrimaryGame(), round.SecondaryGame()};
}

// A new primary game may end the side game or change places with it. Whoever changes back has it again.
struct FormerSideGames {
    std::map<int64_t, Game::GameFormatConfig> Configs; // By the primary game.
    std::pair<int64_t, int64_t> Formats; // Since the last change. With others, the golfer has chosen anew.
};

}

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
    auto const sidesKey = fmt::format("FormerSideGames_{}", round->Id());
    auto sides = Storage::MemoryCache::Get<FormerSideGames>(sidesKey);
    if (!isPrimary || sides.Formats != FormatsOf(*round))
        sides = {};
    auto const side = sides.Configs[config.Id];
    if (isPrimary)
        sides.Configs[former.Id] = round->SecondaryConfig;
    bool const isChanged = co_await ChangeRound([=](Game::GameEvent& game, Game::EventRoundPtr const& round) {
        FormatChoice::Apply(game, *round, isPrimary, config);
        if (isPrimary && side.Id != Game::GameFormat::Undefined)
            game.SetFormat(round->Id(), /*isPrimary=*/false, side, /*init=*/false);
    });
    if (!isChanged)
        co_return false;
    sides.Formats = FormatsOf(*GameSession::GameManager::CurrentRound());
    Storage::MemoryCache::Set(sidesKey, sides);
    Hub::Publish(GameFormatChangedMessage());
    co_return true;
}

}

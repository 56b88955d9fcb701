#include "Lark/Setup/Screens/Formats/FormatChange.h"

#include <fmt/format.h>

#include "Core/Hub.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::Setup {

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
    bool const isChanged = co_await ChangeRound(
        [=](auto& game, auto const& round) { FormatChoice::Apply(game, *round, isPrimary, config); });
    if (isChanged)
        Hub::Publish(GameFormatChangedMessage());
    co_return isChanged;
}

}

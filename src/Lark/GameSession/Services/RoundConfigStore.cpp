/*
 * Keeps the settings of each round in a key-value store, under the round's id as a decimal string.
 * The member table lists the fields for it, so a new field needs a line there.
 */
#include "Lark/GameSession/Services/RoundConfigStore.h"

#include <string>

#include "Core/MemberTable.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::GameSession {

MemberTable const& RoundConfig::Members()
{
    static auto const table = MemberTable::Of<RoundConfig>({
        Field<&RoundConfig::HideScoreEntryResults>(),
        Field<&RoundConfig::HideRoundFromLandingPage>(),
        Field<&RoundConfig::IsSpectating>(),
        Field<&RoundConfig::NotEditablePlayers>(),
        Field<&RoundConfig::KeptGroup>(),
    });
    return table;
}

RoundConfigStore::RoundConfigStore(std::shared_ptr<Storage::KeyValueStore> store) : _store(std::move(store)) {}

RoundConfig RoundConfigStore::Get(int64_t roundId) const
{
    return _store->Get<RoundConfig>(std::to_string(roundId)).Value().Data;
}

void RoundConfigStore::Set(int64_t roundId, RoundConfig const& config)
{
    // Saves a write if nothing has changed. Defaults for a round without an entry don't create one
    // either, since Get returns the same.
    if (config != Get(roundId))
        _store->Set(std::to_string(roundId), config);
}

void RoundConfigStore::Clear()
{
    if (auto const error = _store->Clear())
        error->DebugLog("RoundConfigStore::Clear: ");
}

}

#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Core/Record.h"

namespace Lark::Storage {
class KeyValueStore;
}

namespace Lark::GameSession {

// The settings of a round that only this device knows.
struct RoundConfig {
    bool HideScoreEntryResults = false;
    bool HideRoundFromLandingPage = false;
    bool IsSpectating = true; // As last decided for this round.
    std::vector<int64_t> NotEditablePlayers; // Somebody else keeps their scores.
    int64_t KeptGroup = 0; // Whose scores the user keeps without playing in the round.

    friend bool operator==(RoundConfig const&, RoundConfig const&) = default;

    static MemberTable const& Members();
};

// Keeps them until the user signs out.
class RoundConfigStore {
public:
    explicit RoundConfigStore(std::shared_ptr<Storage::KeyValueStore> store);

    RoundConfig Get(int64_t roundId) const; // The defaults if nothing is stored.
    void Set(int64_t roundId, RoundConfig const& config);
    void Clear();

private:
    std::shared_ptr<Storage::KeyValueStore> _store;
};

}

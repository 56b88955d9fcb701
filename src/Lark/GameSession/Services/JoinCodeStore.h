#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Lark::Game {
class EventBase;
}

namespace Lark::Storage {
class KeyValueStore;
}

namespace Lark::GameSession {

// The join codes of the games and parent events that were loaded. A code lets somebody who doesn't play write.
class JoinCodeStore {
public:
    explicit JoinCodeStore(std::shared_ptr<Storage::KeyValueStore> store);

    void SaveJoinCodeToStore(Game::EventBase const& gameEvent); // For its children, too.
    std::string GetJoinCode(int64_t gameId) const; // Empty if there is none.
    std::string GetJoinCode(Game::EventBase const& gameEvent) const; // The event's own if none is stored.
    void Clear();

private:
    std::shared_ptr<Storage::KeyValueStore> _store;
};

}

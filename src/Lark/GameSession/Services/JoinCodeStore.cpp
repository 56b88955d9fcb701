/*
 * Files join codes in a key-value store under the event's id as text. An event's code is also
 * filed under each of its children, so a round finds it by its own id.
 */
#include "Lark/GameSession/Services/JoinCodeStore.h"

#include "Lark/Game/Model/EventBase.h"
#include "Lark/Storage/KeyValueStore.h"

namespace Lark::GameSession {

JoinCodeStore::JoinCodeStore(std::shared_ptr<Storage::KeyValueStore> store) : _store(std::move(store)) {}

void JoinCodeStore::SaveJoinCodeToStore(Game::EventBase const& gameEvent)
{
    // An event that comes without its code must not overwrite one that was stored earlier.
    if (gameEvent.GameCode.empty())
        return;
    std::vector<Storage::KeyValueStore::Pair> codes;
    codes.emplace_back(std::to_string(gameEvent.Id()), gameEvent.GameCode);
    for (auto const& child : gameEvent.Children)
        codes.emplace_back(std::to_string(child.Id), gameEvent.GameCode);
    _store->Set(std::move(codes));
}

std::string JoinCodeStore::GetJoinCode(int64_t gameId) const
{
    return _store->Get<std::string>(std::to_string(gameId)).Value().Data;
}

std::string JoinCodeStore::GetJoinCode(Game::EventBase const& gameEvent) const
{
    // The stored code goes first, as for a child it may be that of its parent event.
    auto const stored = GetJoinCode(gameEvent.Id());
    return stored.empty() ? gameEvent.GameCode : stored;
}

void JoinCodeStore::Clear() { _store->Clear(); }

}

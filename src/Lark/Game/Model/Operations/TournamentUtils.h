#pragma once

#include <cstdint>
#include <string_view>

#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Game {

// The kinds of tournaments, and which of them a game is.
namespace TournamentUtils {

inline constexpr std::string_view User = "user"; // Of several rounds, made by a user.
inline constexpr std::string_view RvB = "rvb"; // Red against blue.
inline constexpr std::string_view Business = "org"; // Of an organiser.

inline bool IsUserTournament(std::string_view type) { return type == User; }
inline bool IsRvBTournament(std::string_view type) { return type == RvB; }
inline bool IsBusinessTournament(std::string_view type) { return type == Business; }

// These are false without a game.
bool IsTournament(EventBase const* game);
bool IsAppTournament(EventBase const* game); // Made in the application.
bool IsBusinessTournament(EventBase const* game);
bool IsUserTournament(GameEvent const* game);
bool IsRvBTournament(GameEvent const* game);

}

enum class EventLoadType { None = 0, EventId = 1, RoundId = 2, ViewCode = 3, JoinCode = 4 };

// The kind of key by which the current game was opened.
class LoadType {
public:
    int64_t EventId() const { return _eventId; }
    EventLoadType Type() const { return _type; }
    void Set(int64_t eventId, EventLoadType type)
    {
        _eventId = eventId;
        _type = type;
    }
    void Reset() { *this = {}; }

private:
    int64_t _eventId = 0;
    EventLoadType _type = EventLoadType::None;
};

}

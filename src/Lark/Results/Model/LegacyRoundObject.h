#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Base/Gender.h"
#include "Core/Timezone.h"
#include "Lark/Handicaps/Model/WHSRoundStatus.h"

namespace Lark::Api {

struct User;
class UserObject;

}

namespace Lark::Game {

class EventRound;
class GameEvent;
class Player;

}

namespace Lark::Results {

// Somebody who played a round.
struct RoundParticipant {
    int64_t ProfileId = 0;
    std::string FirstName;
    std::string LastName;
    Lark::Gender Gender = Lark::Gender::unknown;
    bool IsTemporary = false; // Without an account.
    bool HasAvatar = false;
    std::string AvatarUrl;

    RoundParticipant() = default;
    explicit RoundParticipant(Game::Player const* player); // Nobody for none.
    explicit RoundParticipant(Api::UserObject const* user);
    explicit RoundParticipant(Api::User const* user);

    std::string FullName() const;

    static MemberTable const& Members();
};

// One round of a user's history.
struct LegacyRoundObject {
    struct ParentEvent {
        int64_t EventId = 0; // 0 for none.
        std::string TournamentType;

        static MemberTable const& Members();
    };

    int64_t EventId = 0; // Of its game.
    int64_t RoundId = 0;
    int64_t CreatorId = 0;
    std::string ClubName;
    std::string CoverImageURL;
    std::string LogoImageURL;
    std::string Name; // Of the game.
    DateTime StartTime;
    Timezone ClubTimezone;
    std::string CourseName;
    int64_t CourseId = 0;
    bool GameCompleted = false;
    int TournamentId = 0;
    bool IsMultiround = false;
    std::string TournamentType; // "org", "user", "rvb" or empty.
    ParentEvent Parent;
    bool Private = false;
    bool IsSimulator = false;
    std::string Score; // As it is shown.
    std::string ScoreBackgroundColor;
    std::string ToPar;
    int Result = 0; // The place; below 1 for none.
    std::vector<RoundParticipant> WithPlayers;
    bool IsOwnRound = false;
    Handicaps::WHSRoundStatus HcpRoundStatus = Handicaps::WHSRoundStatus::NONE; // NONE: no handicap round.
    int PlayerCount = 0;

    // Builds one from a game on this device. Null if either argument is missing.
    static std::shared_ptr<LegacyRoundObject> Create(Game::GameEvent const* game, Game::EventRound const* round);

    // Whether both would look the same in a list. To identify a round, compare ids.
    bool Equals(LegacyRoundObject const* other) const;

    static MemberTable const& Members();
};

using LegacyRoundPtr = std::shared_ptr<LegacyRoundObject>;

}

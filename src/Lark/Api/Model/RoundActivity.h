#pragma once

#include <cstdint>
#include <string>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Base/Gender.h"
#include "Lark/Game/Model/HolesType.h"

namespace Lark::Api {

struct ActivityUser {
    int64_t ProfileId = 0;
    std::string FirstName;
    std::string LastName;
    Lark::Gender Gender = Lark::Gender::unknown;
    bool HasAvatar = false;
    std::string AvatarUrl;
    bool IsFavorite = false;

    std::string FullName() const;

    static MemberTable const& Members();
};

// A round that somebody is playing or has just played.
struct RoundActivity {
    bool IsCompleted = false;
    ActivityUser User;
    int CurrentHole = 0;
    int HolesPlayedCount = 0;
    Game::HolesType HolesToPlay = Game::HolesType::Front9;
    std::string Score; // As it is shown.
    std::string ScoreBackgroundColor;
    std::string Name;
    int64_t RoundId = 0;
    std::string CourseName;
    std::string ClubName;
    DateTime UpdatedAt;
    int64_t GameId = 0;
    bool IsSimulator = false;

    // Whether a list would show both the same.
    bool Equals(RoundActivity const& other) const;

    static MemberTable const& Members();
};

}

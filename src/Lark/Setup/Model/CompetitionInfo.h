#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Courses/Model/Course.h"

namespace Lark::Setup {

namespace CompetitionType {

inline constexpr char Weekly[] = "weekly";

}

// A competition that an organiser runs on a course, as the signed-in user may play it.
struct CompetitionInfo {
    struct UserParameters {
        int64_t TeeboxId = 0; // 0: the default tee.

        static MemberTable const& Members();
    };

    int64_t Id = 0;
    std::optional<int> AttemptsRemaining; // None: unlimited.
    int PrimaryGame = 0; // Ids of formats.
    int SecondaryGame = 0;
    Courses::GenderTeebox DefaultTeeboxId;
    std::string Name;
    std::string LogoImageUrl;
    std::string CoverImageUrl;
    std::string LeaderboardUrl; // A web page; may be empty.
    DateTime EndTime;
    UserParameters UserParams;

    static MemberTable const& Members();
};

struct CompetitionRoundCreateRequest {
    int64_t competitionId = 0;
    int64_t courseId = 0;
    DateTime startTime;

    static MemberTable const& Members();
};

struct CompetitionRound {
    std::string GameId; // Of the game that the server has made.

    static MemberTable const& Members();
};

}

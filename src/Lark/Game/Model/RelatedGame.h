#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Core/Timezone.h"

// A game's summary of its parent event, and an event's summaries of its games. All of it comes from the server.
namespace Lark::Game {

struct RelatedCourse {
    int64_t Id = 0;
    std::string Name;
    std::string ClubName;
    std::string Country;
    std::string CountryCode;
    std::string City;
    int64_t CountryId = 0;
    int64_t StateId = 0;
    Timezone ClubTimezone;

    static MemberTable const& Members();
};

struct RelatedRound {
    int64_t Id = 0;
    int64_t Order = 0;
    std::string State; // RvBRoundState in a Red-vs-Blue event.
    RelatedCourse Course;
    DateTime StartTime;
    int64_t PrimaryGame = 0; // Ids of formats.
    int64_t SecondaryGame = 0;

    std::string GetRawFormatName(bool isPrimary) const; // For analytics.

    static MemberTable const& Members();
};

struct RelatedGame {
    int64_t Id = 0; // 0 for none.
    std::string Name;
    std::string TournamentType;
    int ConfigVersion = 0;
    std::vector<RelatedRound> Rounds;

    std::string ToString() const;

    static MemberTable const& Members();
};

// Pages about an event.
struct Links {
    std::string Tour;
    std::string Site;

    bool HasSite() const;
    bool HasTour() const;

    static MemberTable const& Members();
};

// A player's result of one round of a tournament, as the server has computed it.
struct PlayerRoundResult {
    int64_t PlayerId = 0;
    int64_t RoundId = 0;
    int HolesPlayed = 0;
    int Strokes = 0;
    std::string ToPar;
    std::string PrimaryResult;
    std::string PrimaryToPar;
    std::string PrimaryTotal;
    std::string SecondaryResult;
    std::string SecondaryToPar;
    std::string SecondaryTotal;

    friend bool operator==(PlayerRoundResult const&, PlayerRoundResult const&) = default;

    static MemberTable const& Members();
};

}

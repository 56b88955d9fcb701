#pragma once

#include <string>
#include <vector>

#include "Scoring/ge.h"

// The engine's answers as values. Everything is given back to the engine on the way, as the application does it.
namespace Lark::Scoring {

struct CardAnswer : ScorecardStruct {
    std::string Position;
    std::string Score;
    std::string ToPar;
    std::string TotalToPar;
    std::string Thru;
    std::vector<ScorecardHoleStruct> Holes;
};

struct MatchHoleAnswer : MatchplayHoleStruct {
    std::string Standing; // "-" where the engine gives none.
};

struct MatchAnswer : LeaderboardMatchPlayStruct {
    std::string Thru;
    std::string Score;
    std::vector<MatchHoleAnswer> Holes;
};

struct BoardAnswer {
    bool IsGiven = false;
    std::vector<CardAnswer> Cards;
    std::vector<MatchAnswer> Matches;

    CardAnswer const& GetCard(int id) const; // Throws when there is none.
};

struct PaymentAnswer {
    int Player = 0;
    std::string Position;
    float Total = 0;
};

struct StatusAnswer {
    std::string Version;
    std::string Error;
    bool IsConfigured = false;
    int EventId = 0;
};

BoardAnswer GetBoard(bool isPrimary = true);
std::vector<PaymentAnswer> GetPayments(bool isPrimary = true);
StatusAnswer GetStatus();
std::string GetResult(int id, int hole, bool isPrimary = true); // "none" when the engine gives none.

}

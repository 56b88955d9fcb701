#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

namespace Lark::Scoring {

// A round as a few lines of a test. It is played on a par 72 whose tees are rated 72.0 with slope 113, so that a
// playing handicap is the handicap itself unless a test says otherwise.
struct TestRound {
    struct Player {
        int Id = 0;
        double Handicap = 0; // With its ordinary sign.
        // Hole by hole from the first one of the round: "4", "x" for a ball picked up, "." for a hole not played, "s"
        // for one that the sides have shared, and "7e" for a hole on which a life was spent.
        std::string Scores;
        std::string Gender = "male";
        std::string Status;
        int Teebox = 1;
        int Group = 1;
    };

    struct Team {
        int Id = 0;
        std::vector<int> Players;
        std::string Scores; // Where the team plays one ball.
        std::string Status;
    };

    struct Teebox {
        int Id = 1;
        double RatingMen = 72;
        int SlopeMen = 113;
        double RatingWomen = 72;
        int SlopeWomen = 113;
    };

    struct EarlierRound {
        int Player = 0;
        int Round = 0;
        std::string ToPar;
        int Holes = 18;
    };

    int Format = 2;
    int SideFormat = 1;
    // Handicaps are on in full. These come on top, or replace it.
    std::map<std::string, std::string> Params;
    std::map<std::string, std::string> SideParams;

    std::vector<Player> Players;
    std::vector<Team> Teams;

    std::string SlopeRule = "WHS";
    std::vector<Teebox> Teeboxes{{}};
    int Holes = 2; // 1 = front nine, 2 = all, 3 = back nine.
    std::map<int, int> StartHoles; // By group; 1 where nothing is said.
    int HiddenFinalHoles = 0;
    std::set<int> ClosedGroups; // Those that have ended their round.
    int ActiveGroup = 1;
    std::map<int, int> MatchEnd; // Strokes that were entered for the end of a match, by player or team.
    std::vector<EarlierRound> EarlierRounds;
    bool HasLaterRound = false;

    std::string ToText() const;

    // Loads it into the engine, which has to accept it.
    void Load() const;
};

inline constexpr int TestRoundId = 70;

// The pars of the course, and its stroke indexes for men. For women they run the other way round.
extern int const TestPars[18];
extern int const TestStrokeIndexes[18];

}

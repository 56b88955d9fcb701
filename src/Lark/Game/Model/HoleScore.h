#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Game/Model/HitTypes.h"
#include "Scoring/MatchEnd.h"

namespace Lark::Game {

// What one player, or one team, did on one hole of one round. Scores are compared, copied, stored and sent with all that
// is listed here and in the table of members.
struct HoleFigures {
    static constexpr int MatchPlayEndHole = Scoring::MatchEndHole; // Not a hole.

    int64_t RoundId = 0;
    int HoleNumber = 0;
    int64_t UserId = 0; // The player; where a team shares its ball, the team.
    int Strokes = -1; // Not played.
    bool Rudev = false; // One of the player's lives was spent here.
    int Putts = -1; // -1 for whatever was not entered, here and below.
    int Chips = -1;
    int Sands = -1;
    int Penalties = -1;
    std::optional<bool> UpAndDown;
    std::optional<bool> BunkerSave;
    int FirstPuttLength = -1; // Its place in the list of lengths, from 1.
    GreenHitType GreenHit = GreenHitType::NotEntered;
    FairwayHitType InitialStroke = FairwayHitType::NotEntered;
    UnplayedHole Unplayed = UnplayedHole::No; // Else the server prefers any score that a golfer has entered.

    friend bool operator==(HoleFigures const&, HoleFigures const&) = default;

    static MemberTable const& Members();
};

// Games hold their scores as shared objects. A copy of one is not marked as unsent.
struct HoleScore : HoleFigures {
    bool IsDirty = false; // Changed on this device and not yet confirmed by the server. Stored, but never sent.
    int64_t Change = 0; // The server's number of this result, or of the one that was shown here before. 0 for none.

    HoleScore() = default;
    HoleScore(HoleScore const& other) : HoleFigures(other), Change(other.Change) {}
    HoleScore& operator=(HoleScore const& other);

    int64_t PlayerId() const { return UserId; }
    bool IsPlayed() const { return Strokes >= 0 && HoleNumber != MatchPlayEndHole; }

    bool HasSameValues(HoleFigures const& other) const { return *this == other; } // Ignores the two above.
    friend bool operator==(HoleScore const&, HoleScore const&) = default;

    static MemberTable const& Members();
};

using HoleScorePtr = std::shared_ptr<HoleScore>;
using HoleScores = std::vector<HoleScorePtr>;

namespace HoleScoreExtensions {

// Puts the score in place of the one with the same round, player and hole. It becomes unsent, unless it is merged from
// the server. False: the same was there, nothing has changed. Adding the stored object again always counts as a change,
// as it may have been edited in place.
bool AddOrIgnoreDuplicate(HoleScores& holeScores, HoleScorePtr holeScore, bool isMerge);

// Takes over the server's scores after `dirtyHoles` (from GetDirty) were sent. A score that has changed here since, or
// has not been sent at all, stays and remains unsent. Returns whether any values changed.
bool Merge(HoleScores& holeScores, HoleScores const& newHolesScores, HoleScores const& dirtyHoles);

// After sending. Scores that have changed since remain unsent.
void ResetDirtyFlagForHoles(HoleScores const& holeScores, HoleScores const& dirtyHoles);

// Copies of the unsent ones, which later edits don't reach.
HoleScores GetDirty(HoleScores const& holeScores, std::optional<int64_t> roundId = {});

void Replace(HoleScores& holeScores, HoleScores const& newHolesScores);

HoleScores IsPlayed(HoleScores const& holes);
HoleScores Out(HoleScores const& holes); // Played on holes 1 to 9.
HoleScores In(HoleScores const& holes); // From 10 on.

// Sums of what was entered, whether the hole was played or not.
int Putts(HoleScores const& holes);
int Chips(HoleScores const& holes);
int Sands(HoleScores const& holes);
int Penalties(HoleScores const& holes);
inline int PuttsIn(HoleScores const& holes) { return Putts(In(holes)); }
inline int ChipsIn(HoleScores const& holes) { return Chips(In(holes)); }
inline int SandsIn(HoleScores const& holes) { return Sands(In(holes)); }
inline int PenaltiesIn(HoleScores const& holes) { return Penalties(In(holes)); }
inline int PuttsOut(HoleScores const& holes) { return Putts(Out(holes)); }
inline int ChipsOut(HoleScores const& holes) { return Chips(Out(holes)); }
inline int SandsOut(HoleScores const& holes) { return Sands(Out(holes)); }
inline int PenaltiesOut(HoleScores const& holes) { return Penalties(Out(holes)); }

// Greens hit in regulation, tee shots of one kind, and all tee shots that were entered.
int Girs(HoleScores const& holes);
int FairwayStats(HoleScores const& holes, FairwayHitType fwType);
int FairwayHitsTotal(HoleScores const& holes);
inline int GirsIn(HoleScores const& holes) { return Girs(In(holes)); }
inline int GirsOut(HoleScores const& holes) { return Girs(Out(holes)); }
inline int FairwayHitsIn(HoleScores const& holes) { return FairwayStats(In(holes), FairwayHitType::Fairway); }
inline int FairwayHitsOut(HoleScores const& holes) { return FairwayStats(Out(holes), FairwayHitType::Fairway); }
inline int FairwayHitsTotalIn(HoleScores const& holes) { return FairwayHitsTotal(In(holes)); }
inline int FairwayHitsTotalOut(HoleScores const& holes) { return FairwayHitsTotal(Out(holes)); }
int RudevsUsed(HoleScores const& holes); // Lives spent.

bool HasStats(HoleScores const& holes, int64_t userId); // Of anybody when the id is 0.
bool HasNegativeUserIds(HoleScores const& holes);

// Clears the statistics of a hole, keeps its strokes and marks it unsent.
void ResetStats(HoleScore& holeScore);

}

// A player's best score on a hole over many rounds, ready for display.
struct EclecticHole {
    int HoleNumber = 0;
    std::string Strokes; // " " or "-" for none.
    std::string Score;
    std::string ToPar;
    std::string ToParCumulative;
    int Par = 0;
    std::string Handicap; // Stroke index.
    int RoundDelta = 0; // Below 0: better than before.

    static MemberTable const& Members();
};

struct EclecticScorecard {
    std::vector<EclecticHole> Holes;

    static MemberTable const& Members();
};

}

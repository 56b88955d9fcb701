/*
 * Keeps a list of scores in which round, player and hole together identify an entry, and
 * reconciles local edits with the server's results. Both local entry and merging end in PutAt,
 * which decides whether to store a score and whether it counts as unsent. A sync takes copies with
 * GetDirty, sends them, then passes the same copies to Merge, which compares values to tell
 * confirmed scores from those edited meanwhile. The remaining functions filter and count scores
 * without changing them, apart from ResetStats, and the member tables describe the fields.
 */
#include "Lark/Game/Model/HoleScore.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>

#include "Core/MemberTable.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"

namespace Lark::Game {

// Clears the flag even when the target was unsent. PutAt relies on this to confirm a stored score,
// while ResetStats has to set the flag again afterwards.
HoleScore& HoleScore::operator=(HoleScore const& other)
{
    HoleFigures::operator=(other);
    IsDirty = false;
    Change = other.Change;
    return *this;
}

MemberTable const& HoleFigures::Members()
{
    static auto const table = MemberTable::Of<HoleFigures>({
        Property<&HoleFigures::RoundId>(),
        Property<&HoleFigures::HoleNumber>(),
        Property<&HoleFigures::UserId>(),
        Field<&HoleFigures::Strokes>(),
        Field<&HoleFigures::Rudev>(),
        Field<&HoleFigures::Putts>(),
        Field<&HoleFigures::Chips>(),
        Field<&HoleFigures::Sands>(),
        Field<&HoleFigures::Penalties>(),
        Field<&HoleFigures::UpAndDown>(),
        Field<&HoleFigures::BunkerSave>(),
        Field<&HoleFigures::FirstPuttLength>(),
        Field<&HoleFigures::GreenHit>().AsText(),
        Field<&HoleFigures::InitialStroke>().AsText(),
        Field<&HoleFigures::Unplayed>().AsText(),
    });
    return table;
}

MemberTable const& HoleScore::Members()
{
    static auto const table = MemberTable::Of<HoleScore, HoleFigures>({
        Field<&HoleScore::IsDirty>().LocalOnly(),
        Field<&HoleScore::Change>(),
    });
    return table;
}

namespace HoleScoreExtensions {

namespace {

// Keeps the order and copies only the pointers, so an edit made through the result reaches the
// original scores.
template<typename Predicate>
HoleScores Where(HoleScores const& holes, Predicate predicate)
{
    HoleScores chosen;
    std::ranges::copy_if(holes, std::back_inserter(chosen), predicate);
    return chosen;
}

// The -1 of a missing entry counts as 0: putts of 2, -1 and 1 give 3.
int SumEntered(HoleScores const& holes, int HoleScore::* counter)
{
    int sum = 0;
    for (auto const& hole : holes)
        sum += std::max((*hole).*counter, 0);
    return sum;
}

// Whether the server has been told what the score says now.
bool IsSent(HoleScorePtr const& holeScore, HoleScores const& sent)
{
    auto const same = HoleResultExtensions::FindResult(sent, *holeScore);
    // Finding the key isn't enough: if 4 strokes were sent and the score now says 5, it is still
    // unsent.
    return same && same->HasSameValues(*holeScore);
}

// Compares with a fresh score for the same key, so a single entered figure, even just the putts,
// makes it count as not cleared. The match end entry never counts as cleared, since it isn't a
// hole and must be stored even with default figures.
bool IsCleared(HoleScore const& score)
{
    HoleScore cleared;
    cleared.RoundId = score.RoundId;
    cleared.HoleNumber = score.HoleNumber;
    cleared.UserId = score.UserId;
    return score.HoleNumber != HoleFigures::MatchPlayEndHole && score.HasSameValues(cleared);
}

// The index is the place of the score with the same key, or -1. Returns whether the values there have changed.
bool PutAt(HoleScores& holeScores, int index, HoleScorePtr holeScore, bool isMerge)
{
    if (index < 0 && !isMerge && IsCleared(*holeScore))
        return false; // It would remove what others have entered there, unknown to this device.
    auto const stored = index < 0 ? nullptr : holeScores[size_t(index)];
    // A local edit keeps the number of the result it replaces; a merged score brings its own.
    if (!isMerge)
        holeScore->Change = stored ? stored->Change : 0;
    // The pointer comparison comes first because an object edited in place always equals itself,
    // and its edit would go unnoticed.
    if (stored && stored != holeScore && stored->HasSameValues(*holeScore)) {
        if (isMerge)
            *stored = *holeScore; // No longer unsent.
        return false;
    }
    // Sets the flag on the caller's object, which itself becomes the stored one.
    holeScore->IsDirty = !isMerge;
    if (stored)
        holeScores[size_t(index)] = std::move(holeScore);
    else
        holeScores.push_back(std::move(holeScore));
    return true;
}

using ScoreKey = std::tuple<int64_t, int64_t, int>;

// Works in unsigned arithmetic, where overflow wraps, so negative ids are fine too. The names must
// follow the order used in KeyOf.
struct ScoreKeyHash {
    size_t operator()(ScoreKey const& key) const
    {
        auto const [roundId, userId, hole] = key;
        return size_t(
            (uint64_t(roundId) * 0x9E3779B97F4A7C15u + uint64_t(userId)) * 0x9E3779B97F4A7C15u + uint64_t(hole));
    }
};

ScoreKey KeyOf(HoleScore const& score) { return {score.RoundId, score.UserId, score.HoleNumber}; }

}

bool AddOrIgnoreDuplicate(HoleScores& holeScores, HoleScorePtr holeScore, bool isMerge)
{
    if (!holeScore)
        return false;
    // Looked up in a statement of its own, because the next line moves the pointer away.
    int const index = HoleResultExtensions::FindIndexForResult(holeScores, *holeScore);
    return PutAt(holeScores, index, std::move(holeScore), isMerge);
}

bool Merge(HoleScores& holeScores, HoleScores const& newHolesScores, HoleScores const& dirtyHoles)
{
    // A large field has thousands of scores.
    std::unordered_map<ScoreKey, int, ScoreKeyHash> places;
    for (size_t i = 0; i < holeScores.size(); ++i)
        places.emplace(KeyOf(*holeScores[i]), int(i));

    bool hasChanged = false;
    for (auto const& newScore : newHolesScores) {
        if (!newScore)
            continue;
        // A new key gets the index that push_back is about to fill: with 20 scores stored, that is
        // 20. A merge never refuses a new key, so the indexes stay right, and a repeated key in
        // the server's list finds the earlier one.
        auto const [place, isNew] = places.emplace(KeyOf(*newScore), int(holeScores.size()));
        auto const local = isNew ? nullptr : holeScores[size_t(place->second)];
        // Suppose 4 was sent. If the player has since changed it to 5, the 5 stays when the server
        // returns 4. If it still says 4 and the server returns 6, the 6 replaces it.
        if (local && local->IsDirty && !local->HasSameValues(*newScore) && !IsSent(local, dirtyHoles))
            continue;
        hasChanged |= PutAt(holeScores, isNew ? -1 : place->second, newScore, /*isMerge=*/true);
    }
    // Also confirms sent scores that the server's list didn't contain.
    ResetDirtyFlagForHoles(holeScores, dirtyHoles);
    return hasChanged;
}

void ResetDirtyFlagForHoles(HoleScores const& holeScores, HoleScores const& dirtyHoles)
{
    for (auto const& sent : dirtyHoles) {
        auto const local = sent ? HoleResultExtensions::FindResult(holeScores, *sent) : nullptr;
        // Compares with this one copy only.
        if (local && IsSent(local, {sent}))
            local->IsDirty = false;
    }
}

HoleScores GetDirty(HoleScores const& holeScores, std::optional<int64_t> roundId)
{
    HoleScores copies;
    for (auto const& score : holeScores) {
        // A round id of 0 is a filter like any other here; only an absent one selects all rounds.
        if (score->IsDirty && (!roundId || score->RoundId == *roundId))
            copies.push_back(std::make_shared<HoleScore>(*score));
    }
    return copies;
}

// Drops unsent scores as well, and shares the objects with the other list.
void Replace(HoleScores& holeScores, HoleScores const& newHolesScores) { holeScores = newHolesScores; }

HoleScores IsPlayed(HoleScores const& holes)
{
    return Where(holes, [](auto const& hole) { return hole->IsPlayed(); });
}

HoleScores Out(HoleScores const& holes)
{
    return Where(holes, [](auto const& hole) { return hole->IsPlayed() && hole->HoleNumber <= 9; });
}

HoleScores In(HoleScores const& holes)
{
    return Where(holes, [](auto const& hole) { return hole->IsPlayed() && hole->HoleNumber >= 10; });
}

int Putts(HoleScores const& holes) { return SumEntered(holes, &HoleScore::Putts); }
int Chips(HoleScores const& holes) { return SumEntered(holes, &HoleScore::Chips); }
int Sands(HoleScores const& holes) { return SumEntered(holes, &HoleScore::Sands); }
int Penalties(HoleScores const& holes) { return SumEntered(holes, &HoleScore::Penalties); }

int Girs(HoleScores const& holes)
{
    return int(std::ranges::count_if(holes, [](auto const& hole) { return hole->GreenHit == GreenHitType::Hit; }));
}

int FairwayStats(HoleScores const& holes, FairwayHitType fwType)
{
    return int(std::ranges::count_if(holes, [fwType](auto const& hole) { return hole->InitialStroke == fwType; }));
}

// With 18 scores, 4 of them lacking a tee shot, this gives 14.
int FairwayHitsTotal(HoleScores const& holes)
{
    return int(holes.size()) - FairwayStats(holes, FairwayHitType::NotEntered);
}

int RudevsUsed(HoleScores const& holes)
{
    return int(std::ranges::count_if(holes, [](auto const& hole) { return hole->Rudev; }));
}

// Looks at putts and tee shots only, so a hole with nothing but chips or penalties doesn't count.
// 0 putts do.
bool HasStats(HoleScores const& holes, int64_t userId)
{
    return std::ranges::any_of(holes, [userId](auto const& hole) {
        return (userId == 0 || hole->UserId == userId)
            && (hole->Putts != -1 || hole->InitialStroke != FairwayHitType::NotEntered);
    });
}

bool HasNegativeUserIds(HoleScores const& holes) { return UIdExtensions::HasNegativeIds(holes); }

// Starts from a fresh score, so any figure not copied here falls back to its default.
void ResetStats(HoleScore& holeScore)
{
    HoleScore kept;
    kept.RoundId = holeScore.RoundId;
    kept.HoleNumber = holeScore.HoleNumber;
    kept.UserId = holeScore.UserId;
    kept.Strokes = holeScore.Strokes;
    kept.Rudev = holeScore.Rudev;
    holeScore = kept;
    // Must follow the assignment, which clears the flag.
    holeScore.IsDirty = true;
}

}

MemberTable const& EclecticHole::Members()
{
    static auto const table = MemberTable::Of<EclecticHole>({
        Property<&EclecticHole::HoleNumber>().Json("Hole"),
        Field<&EclecticHole::Strokes>(),
        Field<&EclecticHole::Score>(),
        Field<&EclecticHole::ToPar>(),
        Field<&EclecticHole::ToParCumulative>(),
        Field<&EclecticHole::Par>(),
        Field<&EclecticHole::Handicap>(),
        Field<&EclecticHole::RoundDelta>(),
    });
    return table;
}

MemberTable const& EclecticScorecard::Members()
{
    static auto const table = MemberTable::Of<EclecticScorecard>({Field<&EclecticScorecard::Holes>()});
    return table;
}

}

/*
 * Adds up played holes and rounds and turns the sums into one flat record of named figures.
 * AddHole first makes the entries of a hole agree with each other, then passes it, with the answer
 * whether the green was reached in regulation, to the helpers for result, putts, approach and
 * short game. Missing entries are left out of the averages, so each average has its own number of
 * holes to divide by. AddScore takes the totals of a round separately. Show only reads, and omits
 * rates and averages that have nothing to divide by.
 */
#include "Figures/HoleTally.h"

#include <algorithm>
#include <span>
#include <string>

namespace Lark::Figures {

namespace {

// Maps par 3, 4 and 5 to 0, 1 and 2. Anything beyond goes to the nearest: par 6 is counted with
// par 5.
size_t ParIndex(PlayedHole const& hole) { return size_t(std::clamp(hole.Par, 3, 5) - 3); }

}

// Strokes and putts outrank the entered green shot. On a par 4, 4 strokes with 2 putts put the
// ball on the green in 2, which is within 4 - 2; 5 strokes with 2 putts needed 3, which isn't.
// Empty if neither source tells.
std::optional<bool> PlayedHole::IsGreenInRegulation() const
{
    if (Par >= 3 && HasResult() && Putts != NotEntered)
        return Strokes - Putts <= Par - 2;
    if (Green != GreenShot::NotEntered)
        return Green == GreenShot::Hit;
    return std::nullopt;
}

PlayedHole PlayedHole::WithShotsByPar() const
{
    auto hole = *this;
    if (Par < 3)
        return hole; // Not known.
    // A par 3 is played at the green, so its tee shot must not count among the fairways.
    if (Par == 3)
        hole.Tee = TeeShot::NotEntered;
    // If the numbers say that the green was reached, Hit replaces even an entered miss. If they
    // deny it, an entered Hit is dropped, but the direction of a miss is kept.
    if (IsGreenInRegulation() == true)
        hole.Green = GreenShot::Hit;
    else if (Green == GreenShot::Hit)
        hole.Green = GreenShot::NotEntered;
    return hole;
}

void HoleTally::Spread::Add(int value)
{
    // The last slot collects everything larger. With five slots, 6 putts are counted in the slot
    // for over 3, while All still adds 6.
    ++Counts[std::min(size_t(value), Counts.size() - 1)];
    All.Add(value);
}

// Rounds come newest first, and a record belongs to the one that set it, not to one that equalled it.
void HoleTally::AddScore(int64_t roundId, int strokes, int toPar)
{
    // Tested before _roundStrokes grows, so that the first round sets _lowest whatever it held.
    // With 75, 72, 72, newest first, the last one's id remains.
    if (_roundStrokes.Count == 0 || strokes <= _lowest) {
        _lowest = strokes;
        _lowestRoundId = roundId;
    }
    _highest = std::max(_highest, strokes);
    _roundStrokes.Add(strokes);
    _roundToPar.Add(toPar);
}

void HoleTally::AddHole(PlayedHole const& entered)
{
    // Such a hole isn't counted at all. One that has strokes entered but no result does count in
    // _holes, and Show derives NoResults from the difference.
    if (entered.Strokes == NotEntered)
        return;
    auto const hole = entered.WithShotsByPar();
    ++_holes;
    auto const isGir = hole.IsGreenInRegulation();
    if (hole.HasResult())
        AddResult(hole, isGir);
    if (hole.Putts != NotEntered)
        AddPutts(hole, isGir);
    AddApproach(hole, isGir);
    AddShortGame(hole);
}

void HoleTally::AddResult(PlayedHole const& hole, std::optional<bool> isGir)
{
    int const toPar = hole.ToPar();
    _strokes.Add(hole.Strokes);
    _toPar.Add(toPar);
    _toParByPar[ParIndex(hole)].Add(toPar);
    // From -3 to 3, moved to slots 0 to 6: an eagle, -2, goes to slot 1, and 5 over par to slot 6.
    // A hole in one is counted only as such, not as an eagle too.
    ++(hole.Strokes == 1 ? _holeInOnes : _results[size_t(std::clamp(toPar, -3, 3) + 3)]);
    // The comparison serves as the index: 0 for a miss, 1 for a hit. The names in Show follow the
    // same order.
    if (hole.Tee != TeeShot::NotEntered)
        _toParByFairway[hole.Tee == TeeShot::Fairway].Add(toPar);
    if (isGir)
        _toParByGir[*isGir].Add(toPar);
    // Only for a green known to be missed; an unknown one is not false. A par 4 in 4 strokes with
    // 1 putt took 3 to the green, and still counts as a success.
    if (isGir == false)
        _scrambles.Add(toPar <= 0);
    if (hole.Sands != NotEntered)
        _toParBySand[hole.Sands > 0].Add(toPar);
}

void HoleTally::AddPutts(PlayedHole const& hole, std::optional<bool> isGir)
{
    _putts.Add(hole.Putts);
    _puttsByPar[ParIndex(hole)].Add(hole.Putts);
    if (isGir)
        _puttsByGir[*isGir].Add(hole.Putts);
    // Without a putt there is no first one. The length is the number of a range, counted from 1,
    // and must be checked before it becomes an index.
    if (hole.Putts == 0 || hole.FirstPuttLength < 1 || hole.FirstPuttLength > int(_puttsByLength.size()))
        return;
    _puttsByLength[size_t(hole.FirstPuttLength - 1)].Add(hole.Putts);
    if (isGir)
        _lengthsByGir[*isGir].Add(hole.FirstPuttLength - 1);
}

void HoleTally::AddApproach(PlayedHole const& hole, std::optional<bool> isGir)
{
    // Shots that weren't entered are counted too, in a slot of their own, which Show subtracts
    // from _holes to get the number of entries.
    ++_teeShots[size_t(hole.Tee)];
    ++_greenShots[size_t(hole.Green)];
    if (!isGir)
        return;
    // Adds 0 or 1, which makes the mean a rate.
    _gir.Add(*isGir);
    _girByPar[ParIndex(hole)].Add(*isGir);
    if (hole.Tee != TeeShot::NotEntered)
        _girByFairway[hole.Tee == TeeShot::Fairway].Add(*isGir);
}

void HoleTally::AddShortGame(PlayedHole const& hole)
{
    if (hole.Chips != NotEntered)
        _chips.Add(hole.Chips);
    if (hole.UpAndDown)
        _upAndDowns.Add(*hole.UpAndDown);
    if (hole.Sands != NotEntered)
        _sands.Add(hole.Sands);
    if (hole.BunkerSave)
        _bunkerSaves.Add(*hole.BunkerSave);
    if (hole.Penalties != NotEntered) {
        _penalties.Add(hole.Penalties);
        _holesWithPenalty.Add(hole.Penalties > 0);
    }
}

boost::json::object HoleTally::Show() const
{
    boost::json::object record;
    record.reserve(110);
    // With nothing to divide by, the name is missing from the record, which is not the same as a
    // rate of 0.
    auto const share = [&](std::string_view name, int64_t part, int whole) {
        if (whole > 0)
            record[name] = double(part) / whole;
    };
    auto const mean = [&](std::string_view name, Mean const& value) { share(name, value.Sum, value.Count); };
    // Holes without an entry count like the others.
    auto const perRound = [&](std::string_view name, Mean const& value) {
        // Scales the average hole to a round, once entries exist for at least half of one. With 18
        // holes per round, 16 putts on 9 holes give 16 * 18 / 9 = 32; with 8 holes entered the
        // figure is omitted. If _holesPerRound is 0, the count cancels out and the plain sum
        // remains.
        if (value.Count * 2 >= _holesPerRound)
            share(name, value.Sum * (_holesPerRound ? _holesPerRound : value.Count), value.Count);
    };
    // Names and values are matched by position alone, so their order must agree and there must be
    // no fewer values than names.
    auto const counts = [&](std::initializer_list<std::string_view> names, auto const& values) {
        for (auto value = values.begin(); std::string_view const name : names)
            record[name] = *value++;
    };
    auto const means = [&](std::initializer_list<std::string_view> names, auto const& values) {
        for (auto value = values.begin(); std::string_view const name : names)
            mean(name, *value++);
    };

    counts({"RoundsPlayed", "ValidRoundsPlayed", "HolesPlayed", "HoleInOnes", "NoResults"},
        std::array{_rounds, _roundStrokes.Count, _holes, _holeInOnes, _holes - _strokes.Count});
    counts(
        {"BetterThanEagles", "Eagles", "Birdies", "Pars", "Bogeys", "DoubleBogeys", "TripleBogeysOrWorse"}, _results);
    record["Strokes"] = _strokes.Sum;
    means({"StrokesPerRound", "ToParPerRound", "StrokesPerHole", "ToParPerHole"},
        std::array{_roundStrokes, _roundToPar, _strokes, _toPar});
    means({"Par3ToPar", "Par4ToPar", "Par5ToPar"}, _toParByPar);
    if (_roundStrokes.Count > 0)
        counts({"StrokesHigh", "StrokesLow", "StrokesLow_RoundId"},
            std::array<int64_t, 3>{_highest, _lowest, _lowestRoundId});

    // Par 3 holes had their tee shot removed and drop out here: 18 holes with four of them leave
    // 14 entries, and 7 hits give 0.5.
    if (int const entries = _holes - _teeShots[size_t(TeeShot::NotEntered)]; entries > 0) {
        record["FairwayEntries"] = entries;
        // Leaves out the first slot; the names must follow the order of the TeeShot values after
        // it.
        counts({"FairwayMissLefts", "FairwayHits", "FairwayMissRights"}, std::span(_teeShots).subspan(1));
        share("FairwayHitRate", _teeShots[size_t(TeeShot::Fairway)], entries);
        means({"FairwayMissToPar", "FairwayHitToPar"}, _toParByFairway);
    }

    if (_putts.All.Count > 0) {
        perRound("PuttsPerRound", _putts.All);
        mean("PuttsPerHole", _putts.All);
        counts({"HolesWithNoPutts", "HolesWith1Putt", "HolesWith2Putts", "HolesWith3Putts", "HolesWithOver3Putts"},
            _putts.Counts);
        means({"Par3PuttsPerHole", "Par4PuttsPerHole", "Par5PuttsPerHole"}, _puttsByPar);
        means({"PuttsPerHoleWithoutGIR", "PuttsPerHoleWithGIR"}, _puttsByGir);
    }
    for (size_t range = 0; range < _puttsByLength.size(); ++range) {
        std::string const prefix = "Range" + std::to_string(range + 1);
        Spread const& putts = _puttsByLength[range];
        // Starts at slot 1, because AddPutts doesn't let holes without a putt in here.
        for (size_t count = 1; char const* name : {"OnePuttRate", "TwoPuttRate", "ThreePuttRate", "OverThreePuttRate"})
            share(prefix + name, putts.Counts[count++], putts.All.Count);
        // The share of the greens that were hit, or missed, on which the first putt had this length.
        share(prefix + "GreenMissRate", _lengthsByGir[0].Counts[range], _lengthsByGir[0].All.Count);
        share(prefix + "GreenHitRate", _lengthsByGir[1].Counts[range], _lengthsByGir[1].All.Count);
    }

    if (_gir.Count > 0) {
        counts({"GIRs", "NoGIRs"}, std::array{_gir.Sum, _gir.Count - _gir.Sum});
        mean("GIRRate", _gir);
        perRound("GIRsPerRound", _gir);
        means({"Par3GIRRate", "Par4GIRRate", "Par5GIRRate"}, _girByPar);
        means({"GIRWithFairwayMissRate", "GIRWithFairwayHitRate"}, _girByFairway);
        means({"NoGIRToPar", "GIRToPar"}, _toParByGir);
    }
    // Only misses with a known direction: of 18 holes, 3 without an entry and 9 hits leave 6, so 2
    // to the left give a third.
    int const misses = _holes - _greenShots[size_t(GreenShot::NotEntered)] - _greenShots[size_t(GreenShot::Hit)];
    share("GreenMissLeftRate", _greenShots[size_t(GreenShot::Left)], misses);
    share("GreenMissRightRate", _greenShots[size_t(GreenShot::Right)], misses);
    share("GreenMissShortRate", _greenShots[size_t(GreenShot::Short)], misses);
    share("GreenMissLongRate", _greenShots[size_t(GreenShot::Long)], misses);

    if (_chips.All.Count > 0)
        counts({"HolesWithNoChips", "HolesWith1Chip", "HolesWith2Chips", "HolesWith3Chips", "HolesWithOver3Chips"},
            _chips.Counts);
    perRound("ChipsPerRound", _chips.All);
    perRound("SandsPerRound", _sands);
    perRound("PenaltiesPerRound", _penalties);
    means({"HolesWithoutSandsToPar", "HolesWithSandsToPar"}, _toParBySand);
    // These four were filled with 0 or 1 for each hole, so their means are shares.
    means({"UpAndDownRate", "ScrambleRate", "BunkerSaveRate", "HolePenaltyRate"},
        std::array{_upAndDowns, _scrambles, _bunkerSaves, _holesWithPenalty});
    return record;
}

}

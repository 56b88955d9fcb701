#pragma once

#include <array>
#include <optional>
#include <span>

#include "Backend/Games/PlayedRounds.h"
#include "Backend/Json.h"

namespace Lark::Backend {

// Whether the green was hit in regulation: as the golfer says, or else as follows from the putts.
std::optional<bool> IsGreenInRegulation(PlayedHole const& hole);

// Adds up rounds, or one hole of them, to a record of statistics. A figure for which nothing was entered is left out.
class Tally {
public:
    using Rounds = std::span<PlayedRound const>;

    // Scores of whole rounds count when every hole has a result. Nine holes count only where no round has eighteen.
    static JsonObject OfRounds(Rounds rounds);
    // Each time that the hole was played counts as a round.
    static JsonObject OfHole(Rounds rounds, int holeNumber);

private:
    // An average; of yes and no, a rate.
    struct Mean {
        int64_t Sum = 0;
        int Count = 0;

        void Add(int64_t value)
        {
            Sum += value;
            ++Count;
        }
    };
    // How often each of a few values came. The last place takes all larger ones.
    struct Spread {
        std::array<int, 5> Counts{};
        Mean All;

        void Add(int value);
    };
    using ByPar = std::array<Mean, 3>; // Par 3, 4 and 5.
    using NoAndYes = std::array<Mean, 2>;

    void AddScore(int64_t roundId, int strokes, int toPar);
    void AddHole(PlayedHole const& hole);
    void AddResult(PlayedHole const& hole, std::optional<bool> isGir);
    void AddPutts(PlayedHole const& hole, std::optional<bool> isGir);
    void AddApproach(PlayedHole const& hole, std::optional<bool> isGir);
    void AddShortGame(PlayedHole const& hole);
    JsonObject Show() const;

    int _rounds = 0;
    int _holesPerRound = 1;
    Mean _roundStrokes, _roundToPar;
    int _highest = 0, _lowest = 0;
    int64_t _lowestRoundId = 0;

    int _holes = 0;
    Mean _strokes, _toPar;
    ByPar _toParByPar;
    int _holeInOnes = 0;
    std::array<int, 7> _results{}; // From better than eagle to triple bogey or worse.

    std::array<int, 4> _teeShots{}; // By TeeShot.
    std::array<int, 6> _greenShots{}; // By GreenShot.
    NoAndYes _toParByFairway, _girByFairway, _toParByGir, _puttsByGir, _toParBySand;
    Mean _gir;
    ByPar _girByPar, _puttsByPar;

    Spread _putts, _chips;
    std::array<Spread, 5> _puttsByLength;
    std::array<Spread, 2> _lengthsByGir;
    Mean _upAndDowns, _scrambles, _sands, _bunkerSaves, _penalties, _holesWithPenalty;
};

}

#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>

#include <boost/json.hpp>

#include "Figures/PlayedHole.h"

namespace Lark::Figures {

// Adds up holes to a record of statistics. A figure for which nothing was entered is left out.
class HoleTally {
public:
    HoleTally() = default; // Of one round alone: its figures per round are what was entered.
    // Reckons the figures up to rounds of this length, once there is half of one.
    explicit HoleTally(int holesPerRound) : _holesPerRound(holesPerRound) {}

    void AddRound() { ++_rounds; } // Its holes are added one by one, in the order of their numbers.
    void AddHole(PlayedHole const& entered);
    void AddScore(int64_t roundId, int strokes, int toPar); // Of a whole round.
    boost::json::object Show() const;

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

    void AddResult(PlayedHole const& hole, std::optional<bool> isGir);
    void AddPutts(PlayedHole const& hole, std::optional<bool> isGir);
    void AddApproach(PlayedHole const& hole, std::optional<bool> isGir);
    void AddShortGame(PlayedHole const& hole);

    int _holesPerRound = 0;
    int _rounds = 0;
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

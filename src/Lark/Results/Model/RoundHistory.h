#pragma once

#include "Lark/Results/Model/LegacyRoundObject.h"

#include <vector>

// How a golfer's rounds are arranged in the history.
namespace Lark::Results::RoundHistory {

using Rounds = std::vector<LegacyRoundPtr>;

struct Month {
    DateTime FirstDay;
    RoundHistory::Rounds Rounds; // In the order of the list.
};

struct Sections {
    Rounds Upcoming; // The soonest first.
    std::vector<Month> Months; // The newest first.
};

// By the calendars of the clubs: a round that isn't completed is upcoming when its day comes after today. Leaves out
// rounds without a name or a real date.
Sections Split(Rounds const& rounds, DateTime now);

// The tournament or the Red-vs-Blue event that it belongs to, or 0.
int64_t GetEventId(LegacyRoundObject const& round);

// What a golfer who deletes a round from the history may do with it.
enum class Deletion {
    Refused, // Only the organiser deletes it.
    FromHistory, // Out of their own: it has been played, and isn't theirs. An event's rounds are deleted on its pages.
    OfOwnEvent, // All of it, or only this round.
    LeavesEvent, // With all its coming rounds. The played ones still count.
    OfRound, // Nobody else would keep it, or it is somebody else's, whom they leave it to.
    ForAllOrHandedOn, // Their own, in which others play.
};
Deletion GetDeletion(LegacyRoundObject const& round, int64_t userId);

// Whether a round goes with the one that the golfer has deleted, as the others of its event may.
bool IsDeletedWith(LegacyRoundObject const& round, LegacyRoundObject const& deleted, int64_t userId);

}

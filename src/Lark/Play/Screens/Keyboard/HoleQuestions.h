#pragma once

#include "Core/Task.h"
#include "Lark/Play/Services/HoleEntry.h"

// What the user is asked once everybody has a score on a hole.
namespace Lark::Play::HoleQuestions {

bool HasContest(HoleEntry const& entry);
// Offers to enter the group's results unless it has one, and ends when that is over.
Task<> AskForContestResults(HoleEntry entry);

bool HasStartedElsewhere(HoleEntry const& entry); // It is the group's first score, but not its start hole.
Task<bool> AskToChangeStartHole();

}

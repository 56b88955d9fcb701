#pragma once

#include <cstdint>

#include "Lark/Game/Model/GameEvent.h"

// Remembers that a round has ended, until the home page shows what follows (Screens/PostRoundNotifications.h).
namespace Lark::GameSession::PostRoundUtils {

// MemoryCache keys of the ended game (GameEventPtr) and the user's group in it (RoundGroupPtr).
inline constexpr char PostRoundGameKey[] = "PostRoundGame";
inline constexpr char PostRoundGroupKey[] = "PostRoundGroup";

// The home page then asks about the people of the group, and about the course.
void SuggestAfter(Game::GameEventPtr const& game, Game::RoundGroupPtr const& group);
// `competitionId` is 0 unless the user played the round in a competition.
void SetEndRoundConditions(bool is18Holes, int64_t competitionId);

int64_t CompetitionId();
// Each answers once for an ended round; after that 0 and false.
int64_t TakeCompetitionId();
bool TakePostRoundAdCondition();

}

#pragma once

#include "Core/Task.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"

namespace Lark::Achievements {

// Joins with one request, after the golfer has accepted the challenge's terms if it has any. Calls back on success.
Task<> JoinChallenge(ChallengePtr challenge, ChallengeCallback onJoined);

// Only the request. It counts the golfer among the participants, or shows the error and returns false.
Task<bool> SendJoin(ChallengePtr challenge);

}

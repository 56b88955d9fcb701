/*
 * Joins a challenge directly, or by way of its terms if it has any. With terms, JoinChallenge just
 * opens them, and the join button there calls SendJoin; without terms it calls SendJoin itself.
 * Both ways thus share the error messages and the participant count.
 */
#include "Lark/Achievements/Screens/Challenges/Joining/JoinChallenge.h"

#include "Lark/Achievements/Screens/AchievementScreens.h"
#include "Lark/Achievements/Screens/Challenges/Joining/ChallengeOptIn.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Achievements {

Task<> JoinChallenge(ChallengePtr challenge, ChallengeCallback onJoined)
{
    if (challenge->OptIn) {
        // Binding the challenge turns onJoined into the callback without arguments that Open
        // expects. The task ends here, before the user has decided, so its completion does not
        // mean that the user has joined.
        ChallengeOptIn::Open(challenge, std::bind_front(onJoined, challenge));
        co_return;
    }
    bool const hasJoined = co_await SendJoin(challenge);
    if (hasJoined)
        onJoined(challenge);
}

Task<bool> SendJoin(ChallengePtr challenge)
{
    auto const error = co_await Services::Need<ChallengesAPI>().Join(challenge);
    // The end is checked only after a failure, and gets a plain message instead of the general
    // error report.
    if (error && challenge->HasEnded()) { // While the golfer was looking at it.
        Shell::PopupManager::Error(Texts::ScriptLocalization::Get("Challenges_HasEnded"));
        co_return false;
    }
    if (error) {
        ShowAndReport(error, "Joining a challenge: ");
        co_return false;
    }
    // Raised once for each successful request, so 12 participants become 13 without a new fetch.
    ++challenge->ParticipantCount;
    co_return challenge->HasJoined;
}

}

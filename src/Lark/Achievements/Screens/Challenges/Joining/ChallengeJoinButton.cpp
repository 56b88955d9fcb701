/*
 * Sends a join request for the challenge given to Init when the button is clicked, and runs the
 * callback if the user has joined.
 */
#include "Lark/Achievements/Screens/Challenges/Joining/ChallengeJoinButton.h"

#include "Lark/Achievements/Screens/Challenges/Joining/JoinChallenge.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Achievements {

using namespace Stage;

void ChallengeJoinButton::Init(ChallengePtr challenge, std::function<void()> joinCallback)
{
    _challenge = std::move(challenge);
    _joinCallback = std::move(joinCallback);
}

Task<> ChallengeJoinButton::OnClick_JoinChallenge()
{
    // A click before Init, or on a challenge that is already joined, sends no request.
    if (!_challenge || _challenge->HasJoined)
        co_return;
    auto const callback = _joinCallback; // The button may be given another challenge meanwhile.
    // SendJoin shows its errors itself, so a failure needs nothing more here than leaving out the
    // callback.
    bool const hasJoined = co_await SendJoin(_challenge);
    if (hasJoined && callback)
        callback();
}

MemberTable const& ChallengeJoinButton::Members()
{
    static auto const table = MemberTable::Of<ChallengeJoinButton>({
        Handler<&ChallengeJoinButton::OnClick_JoinChallenge>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ChallengeJoinButton>("ChallengeJoinButton");

}

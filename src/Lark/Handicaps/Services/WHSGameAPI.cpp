/*
 * Builds the requests that check, switch and submit a handicap round, and passes them all through
 * Send. Send refuses them without a valid session or round id, and otherwise gives them the longer
 * timeout. The caller learns the outcome from the error alone, which is null on success.
 */
#include "Lark/Handicaps/Services/WHSGameAPI.h"

#include "Core/Format.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"

namespace Lark::Handicaps {

using Api::APIRequest;
using WHSProviderExtensions::ToServerString;

namespace {

constexpr int TimeoutInSeconds = 45; // The server waits for the federation.

// For user 7, round 12 and "status" this gives "user/7/round/12/hcp/status".
std::string Path(int64_t userId, int64_t roundId, std::string const& action)
{
    return Format::Text("user/{0}/round/{1}/hcp/{2}", userId, roundId, action);
}

}

Task<ErrorPtr> WHSGameAPI::IsRoundHCPValid(int64_t roundId, WHSProvider type)
{
    return Send(roundId, APIRequest::Get(Path(_session.Data().UserId, roundId, "valid/" + ToServerString(type)), 2));
}

Task<ErrorPtr> WHSGameAPI::ToggleHCPRoundOn(int64_t roundId, WHSProvider type)
{
    return Send(roundId, APIRequest::Put(Path(_session.Data().UserId, roundId, "status/" + ToServerString(type)), 2));
}

Task<ErrorPtr> WHSGameAPI::ToggleHCPRoundOff(int64_t roundId)
{
    return Send(roundId, APIRequest::Delete(Path(_session.Data().UserId, roundId, "status"), 2));
}

// The user id comes from the caller, not from the session as in the other requests, so it can be
// another player's.
Task<ErrorPtr> WHSGameAPI::SubmitHCPRound(
    int64_t roundId, int64_t userId, std::string const& marker, bool force, WHSProvider type)
{
    auto request = APIRequest::Post(Path(userId, roundId, "submit/" + ToServerString(type)), 2);
    return Send(roundId, request.SetField("marker", marker).SetQuery("force", force));
}

Task<ErrorPtr> WHSGameAPI::Send(int64_t roundId, Api::RequestWrapper request)
{
    // The session is checked first: without one, even round 0 gives InvalidSession. Nothing has
    // been sent by then.
    if (!_session.Data().IsValid())
        return Task<ErrorPtr>::FromValue(Error::InvalidSession());
    if (roundId < 1)
        return Task<ErrorPtr>::FromValue(Error::InvalidParameters());
    return request.SetTimeout(TimeSpan::FromSeconds(TimeoutInSeconds)).DoError();
}

}

/*
 * Fetches a user's round counts with one GET request, and turns down a missing session or a bad id
 * before anything is sent.
 */
#include "Lark/Results/Services/UserGameStatsAPI.h"

#include "Core/Format.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"

namespace Lark::Results {

Task<Result<GameStats>> UserGameStatsAPI::UserGameStats(int64_t userId) const
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    // Here 0 doesn't stand for the signed-in user, as it does in the round lists.
    if (userId < 1)
        co_return Error::InvalidParameters();
    co_return co_await Api::APIRequest::Get(Format::Text("user/{0}/gamestats", userId), 2).Do<GameStats>();
}

}

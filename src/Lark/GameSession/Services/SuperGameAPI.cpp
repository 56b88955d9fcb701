/*
 * Turns each operation on a super game event into one request to the server and hands back the
 * answer. All but the results call first run CheckRequest and return its error before anything is
 * sent. The methods share the session and the join code store: LoadById writes a join code to the
 * store, and the other calls that need a code look it up there.
 */
#include "Lark/GameSession/Services/SuperGameAPI.h"

#include "Core/Json.h"
#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/GameSession/Services/GameAPI.h"
#include "Lark/GameSession/Services/JoinCodeStore.h"

namespace Lark::GameSession {

using Api::APIRequest;
using Game::SuperGameEventPtr;

namespace {

std::string PathOf(int64_t eventId) { return "game/" + std::to_string(eventId); }

}

Task<Result<SuperGameEventPtr>> SuperGameAPI::LoadById(std::string id)
{
    if (auto const error = CheckRequest(_session, !Text::IsBlank(id)))
        co_return error;
    // The user is noted before the wait, because another may have signed in by the time the answer
    // arrives. The join code is then not saved, but the event is still returned.
    auto const userId = _session.Data().UserId;
    auto const event = co_await APIRequest::Get("game/" + QueryUtils::UrlEncode(id), 3)
                           .SetQuery("conversation", true)
                           .Do<SuperGameEventPtr>();
    if (event.Value() && _session.Data().UserId == userId)
        _joinCodes.SaveJoinCodeToStore(*event.Value());
    co_return event;
}

Task<Result<SuperGameEventPtr>> SuperGameAPI::Sync(SuperGameEventPtr event)
{
    // A negative id passes, unlike in the refresh calls below: -5 is sent to game/-5, and
    // createIfNotExists asks the server to create the event. The null test comes first so that
    // Id() isn't called on a null event.
    if (auto const error = CheckRequest(_session, event && event->Id() != 0))
        co_return error;
    co_return co_await APIRequest::Patch(PathOf(event->Id()), 3)
        .SetQuery("conversation", true)
        .SetQuery("createIfNotExists", true)
        .SetQuery("entries", ToQuery(event->Entries))
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*event))
        .SetBodyJSON(event)
        .Do<SuperGameEventPtr>();
}

Task<Result<Game::GameEventPtr>> SuperGameAPI::AddChild(int64_t parentId, Game::GameEventPtr game)
{
    if (auto const error = CheckRequest(_session, game != nullptr))
        co_return error;
    // The game is written and parsed again so that the flag can be set on a copy, which leaves the
    // caller's game unchanged.
    auto body = Json::Read<JsonValue>(Json::Write(game, {.ForRequest = true})).Value();
    body.Set("IsConfigured", true); // It may be a draft on this device, which doesn't go to the server by itself.
    co_return co_await APIRequest::Post(PathOf(parentId) + "/children", 3)
        .SetQuery("conversation", true)
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*game))
        .SetBodyJSON(body)
        .Do<Game::GameEventPtr>();
}

Task<Result<RvBSuperEventResults>> SuperGameAPI::GetSuperEventResults(int64_t id)
{
    // Ids below 1, such as the negative ones that Sync accepts, end here without a request.
    if (id < 1)
        co_return Error::InvalidGame();
    co_return co_await APIRequest::Get(PathOf(id) + "/rvb/result", 3).Do<RvBSuperEventResults>();
}

Task<Result<SuperGameEventPtr>> SuperGameAPI::RefreshPlayerHandicap(
    SuperGameEventPtr event, int64_t userId, std::string handicap)
{
    if (auto const error = CheckRequest(_session, event && event->Id() > 0 && userId > 0))
        co_return error;
    co_return co_await APIRequest::Post(PathOf(event->Id()) + "/user/" + std::to_string(userId) + "/refreshhcps", 2)
        .SetQuery("hcp", handicap)
        .SetQuery("configVersion", event->ConfigVersion)
        .SetQuery("conversation", true)
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*event))
        .Do<SuperGameEventPtr>();
}

Task<Result<SuperGameEventPtr>> SuperGameAPI::RefreshHandicaps(SuperGameEventPtr event)
{
    if (auto const error = CheckRequest(_session, event && event->Id() > 0))
        co_return error;
    co_return co_await APIRequest::Post(PathOf(event->Id()) + "/refreshhcps", 2)
        .SetQuery("configVersion", event->ConfigVersion)
        .SetQuery("conversation", true)
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*event))
        .Do<SuperGameEventPtr>();
}

}

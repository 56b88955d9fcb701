/*
 * Turns operations on games into HTTP requests and hands back the server's answer or an error.
 * Each call first runs CheckRequest, then builds its path from an id, adds query parameters and
 * perhaps a JSON body, and awaits the answer. The session and the join code store are shared by
 * the calls: LoadById fills the store, and the later calls that take a game send the code found
 * there.
 */
#include "Lark/GameSession/Services/GameAPI.h"

#include "Core/Format.h"
#include "Core/MemberTable.h"
#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/GameSession/Services/JoinCodeStore.h"

namespace Lark::GameSession {

using Api::APIRequest;
using Game::GameEventPtr;

namespace {

// Body of VerifyScores. It gives the ids a named member, described by the table below.
struct ScoreVerification {
    std::vector<int64_t> PlayerIds;

    static MemberTable const& Members()
    {
        // Built on the first call and shared afterwards; the language makes this initialisation
        // thread-safe.
        static auto const table = MemberTable::Of<ScoreVerification>({Field<&ScoreVerification::PlayerIds>()});
        return table;
    }
};

// Dereferences the game, so call it only after CheckRequest has ruled out null. A game with id -5
// gives "game/-5".
std::string PathOf(GameEventPtr const& game) { return "game/" + std::to_string(game->Id()); }

}

// The session is looked at first, so a caller without a valid one gets InvalidSession even if its
// arguments are wrong too. The arguments are evaluated before the call, which is why conditions
// must test the pointer ahead of the id.
ErrorPtr CheckRequest(Api::ISession& session, bool areArgumentsValid)
{
    if (!session.Data().IsValid())
        return Error::InvalidSession();
    return areArgumentsValid ? ErrorPtr() : Error::InvalidParameters();
}

Task<Result<GameEventPtr>> GameAPI::LoadById(std::string id, GameIdType type)
{
    if (auto const error = CheckRequest(_session, !Text::IsBlank(id)))
        co_return error;
    // Kept for comparison, because another user may be logged in by the time the answer arrives.
    auto const userId = _session.Data().UserId;
    std::string const path = type == GameIdType::Code ? "game/code:"
        : type == GameIdType::Round                   ? "game/round:"
                                                      : "game/";
    auto request = APIRequest::Get(path + QueryUtils::UrlEncode(id), 3);
    // The path keeps the code as typed, while the query has it in capitals: "ab12" gives
    // "game/code:ab12" and joinCode "AB12".
    request.SetQuery("playedHoles", true)
        .SetQuery("roundResults", true)
        .SetQuery("conversation", true)
        .SetQuery("contestResults", true)
        .SetQuery("joinCode", type == GameIdType::Code ? Text::ToUpper(id) : "");
    auto const game = co_await request.Do<GameEventPtr>();
    // After a change of user the game is still returned, but its code isn't stored under the new
    // session.
    if (game.Value() && _session.Data().UserId == userId)
        _joinCodes.SaveJoinCodeToStore(*game.Value());
    co_return game;
}

Task<Result<GameEventPtr>> GameAPI::Sync(GameEventPtr game)
{
    // Only null is refused. Negative ids must pass, as this is the call that creates such games.
    if (auto const error = CheckRequest(_session, game != nullptr))
        co_return error;
    co_return co_await APIRequest::Patch(PathOf(game), 3)
        .SetQuery("playedHoles", true)
        .SetQuery("roundResults", game->IsMultiround)
        .SetQuery("contestResults", true)
        .SetQuery("conversation", true)
        .SetQuery("createIfNotExists", true)
        .SetQuery("legacyGameReset", true)
        .SetQuery("entries", ToQuery(game->Entries))
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*game))
        .SetBodyJSON(game)
        .Do<GameEventPtr>();
}

Task<Result<GameEventPtr>> GameAPI::SyncHoles(GameEventPtr game, Game::HoleScores dirtyHoles, int64_t knownChange)
{
    // A game with a negative id has to go through Sync first. An empty list is an error here, not
    // a request without effect.
    if (auto const error = CheckRequest(_session, game && game->Id() >= 0 && !dirtyHoles.empty()))
        co_return error;
    // Only the changed holes are the body; the game supplies just the path and the query.
    co_return co_await APIRequest::Patch(PathOf(game) + "/playedholes", 3)
        .SetQuery("since", knownChange)
        .SetQuery("entries", ToQuery(game->Entries))
        .SetQuery("configVersion", game->ConfigVersion)
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*game))
        .SetBodyJSON(dirtyHoles)
        .Do<GameEventPtr>();
}

Task<Result<Setup::ContestResults>> GameAPI::SyncContestResults(GameEventPtr game, Setup::ContestResults dirtyContests)
{
    // Same conditions as in SyncHoles, but the answer holds contest results instead of a game.
    if (auto const error = CheckRequest(_session, game && game->Id() >= 0 && !dirtyContests.empty()))
        co_return error;
    co_return co_await APIRequest::Patch(PathOf(game) + "/contestresults", 2)
        .SetQuery("entries", ToQuery(game->Entries))
        .SetQuery("configVersion", game->ConfigVersion)
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*game))
        .SetBodyJSON(dirtyContests)
        .Do<Setup::ContestResults>();
}

Task<Result<GameEventPtr>> GameAPI::RefreshHandicaps(GameEventPtr game)
{
    // Stricter than the two calls above: id 0 is refused as well.
    if (auto const error = CheckRequest(_session, game && game->Id() > 0))
        co_return error;
    co_return co_await APIRequest::Post(PathOf(game) + "/refreshhcps", 2)
        .SetQuery("configVersion", game->ConfigVersion)
        .SetQuery("roundResults", game->IsMultiround)
        .SetQuery("conversation", true)
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*game))
        .Do<GameEventPtr>();
}

Task<Result<GameEventPtr>> GameAPI::RefreshPlayerHandicap(GameEventPtr game, int64_t userId, std::string handicap)
{
    // The handicap text isn't checked and goes out as given, even when empty.
    if (auto const error = CheckRequest(_session, game && game->Id() > 0 && userId > 0))
        co_return error;
    co_return co_await APIRequest::Post(PathOf(game) + "/user/" + std::to_string(userId) + "/refreshhcps", 2)
        .SetQuery("hcp", handicap)
        .SetQuery("configVersion", game->ConfigVersion)
        .SetQuery("roundResults", game->IsMultiround)
        .SetQuery("conversation", true)
        .SetQuery("joinCode", _joinCodes.GetJoinCode(*game))
        .Do<GameEventPtr>();
}

Task<ErrorPtr> GameAPI::VerifyScores(int64_t roundId, std::vector<int64_t> playerIds)
{
    // Takes no game, so no join code is sent with it.
    if (auto const error = CheckRequest(_session, roundId != 0 && !playerIds.empty()))
        co_return error;
    ScoreVerification const verification{std::move(playerIds)};
    co_return co_await APIRequest::Post("round/" + std::to_string(roundId) + "/verify-scores", 3)
        .SetBodyJSON(verification)
        .DoError();
}

Task<ErrorPtr> GameAPI::CloseGroupInRound(GameEventPtr game, int64_t roundId, int64_t groupId)
{
    if (auto const error = CheckRequest(_session, game && roundId > 0 && groupId > 0))
        co_return error;
    // Game 12, round 34 and group 5 give "game/12/round/34/group/5/close".
    auto const path = PathOf(game) + Format::Text("/round/{0}/group/{1}/close", roundId, groupId);
    co_return co_await APIRequest::Post(path, 3).SetQuery("joinCode", _joinCodes.GetJoinCode(*game)).DoError();
}

}

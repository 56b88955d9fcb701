#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "Core/Handle.h"
#include "Lark/Api/Pager.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Social/Model/Reactions.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Social {

using ReactorPagerPtr = std::shared_ptr<Api::Pager<Reactor>>;

// Reactions to a player, team or group in a round, which a key names. Keeps the latest totals of each, so that a
// scorecard can show them at once. Likes of posts are in SocialAPI.
//
//     co_await reactions.PutReactionForKey(ReactionService::CreateRoundUserKey(roundId, userId), ReactionTypes::Clap);
class ReactionService final : public IAppService, public Trackable {
public:
    explicit ReactionService(Api::ISession& session) : _session(session) {}

    static std::string CreateRoundUserKey(int64_t roundId, int64_t userId);
    static std::string CreateRoundTeamKey(int64_t roundId, int64_t teamId);
    static std::string CreateRoundGroupKey(int64_t roundId, int64_t groupId);

    // All three return the new totals. Overriding replaces the user's earlier reactions.
    Task<Result<Aggregate>> PutReactionForKey(
        std::string const& key, std::string const& type, bool overrideCurrent = true);
    Task<Result<Aggregate>> DeleteReactionForKey(std::string const& key, std::string const& type);
    Task<Result<Aggregate>> GetReactionsForKey(std::string key);
    std::optional<Aggregate> GetCached(std::string const& key) const; // Never fetches.

    // Who has reacted, with this type or any. Nothing is fetched yet. Null for an id below 1.
    static ReactorPagerPtr GetReactorPagerForRoundUser(int64_t roundId, int64_t userId, std::string const& type = {});
    static ReactorPagerPtr GetReactorPagerForRoundTeam(int64_t roundId, int64_t teamId, std::string const& type = {});
    static ReactorPagerPtr GetReactorPagerForRoundGroup(int64_t roundId, int64_t groupId, std::string const& type = {});
    static ReactorPagerPtr GetReactorPagerForKey(std::string const& key, std::string const& type = {});

private:
    struct State {
        std::map<std::string, Aggregate> Totals;
        AnswerGuard Guard;
    };

    Task<Result<Aggregate>> SendChange(std::string key, Api::RequestWrapper request);

    Api::ISession& _session;
    PerUser<State> _state;
};

}

#pragma once

#include <string>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Model/WHSRecords.h"

namespace Lark::Api {
class ISession;
}

namespace Lark::Handicaps {

// What a federation knows, relayed by Lark's server. Answers are cached for two minutes, and until the sign-out at most.
// A `userId` is the user's id at the federation.
class WHSProviderAPI {
public:
    explicit WHSProviderAPI(Api::ISession& session) : _session(session) {}

    Task<Result<std::optional<WHSMembershipData>>> Membership(std::string const& userId, WHSProvider type);
    Task<Result<WHSHandicapData>> HandicapHistory(std::string const& userId, WHSProvider type);
    // Newest first. Empty for the federations that don't tell.
    Task<Result<std::vector<WHSRound>>> RoundHistory(std::string const& userId, WHSProvider type);
    Task<Result<WHSRound>> Round(std::string const& scoreId, WHSProvider type);
    Task<Result<std::vector<WHSClub>>> GetClubs(WHSProvider type);

    void Clear() { _caches.Reset(); }

private:
    struct Caches;

    template<typename T>
    Task<Result<T>> Get(WHSProvider type, std::string const& resource, int apiVersion = 2);

    Api::ISession& _session;
    PerUser<Caches> _caches;
};

}

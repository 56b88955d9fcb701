#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Handicaps/Model/LinkedAccount.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Model/WHSRecords.h"

namespace Lark::Handicaps {

class IProviderAuthToken;
class WHSProviderAPI;

// The user's session with one federation. It is logged in while it has a linked account. When it is replaced, its running
// operations are cancelled.
class WHSSession : public Trackable {
public:
    struct Callbacks {
        std::function<void()> OnLoggedIn; // May come several times for one login.
        std::function<void()> OnDataChanged;
        std::function<void()> OnAllDataLoaded;
    };

    WHSSession(WHSProviderAPI& api, WHSProvider type, std::optional<LinkedAccount> account, Callbacks callbacks);

    WHSProvider const Type;
    // None until loaded. They stay when the account is unlinked.
    std::optional<WHSMembershipData> Membership;
    std::optional<std::vector<WHSRound>> History;
    std::optional<WHSHandicapData> Handicap;

    std::optional<LinkedAccount> const& Account() const { return _account; }
    void SetAccount(std::optional<LinkedAccount> account);
    bool IsLoggedIn() const { return _account.has_value(); }
    bool HasData() const { return Membership && History && Handicap; }
    bool HasHandicapValue() const { return Handicap && Handicap->Hcp; }

    // Reads the token before it first waits.
    Task<ErrorPtr> Login(IProviderAuthToken const& token, bool forceOverride);
    Task<ErrorPtr> CheckIfUserAvailable(std::string const& userID);

    Task<ErrorPtr> UpdateAllData(); // The three below, up to the first error.
    Task<ErrorPtr> UpdateMembership(); // An error leaves the former record.
    // An error leaves an empty record. That the federation has none is no error.
    Task<ErrorPtr> UpdateHandicap();
    Task<ErrorPtr> UpdateHistory();

private:
    template<typename T>
    Task<ErrorPtr> Update(std::optional<T> WHSSession::* record, Task<Result<T>> request);

    WHSProviderAPI& _api;
    std::optional<LinkedAccount> _account;
    Callbacks _callbacks;
};

}

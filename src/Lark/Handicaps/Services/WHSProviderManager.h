#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Handicaps/Services/WHSProviderAPI.h"
#include "Lark/Handicaps/Services/WHSSession.h"

namespace Lark::Api {
class UserObject;
}

namespace Lark::Shell {
class CurrentUser;
}

namespace Lark::Handicaps {

class WHSService;

// Chooses the federation by the user's country, holds the session with it, and copies its handicap into the user's
// profile. Operations that are running when the provider changes, at sign-out too, are cancelled.
class WHSProviderManager : public Trackable {
public:
    WHSProviderManager(WHSService& service, Api::ISession& session, Shell::CurrentUser& currentUser);

    Event<> OnLoggedIn; // May come several times for one login.
    Event<> OnLoggedOut;
    Event<> OnTokenExpiredLogout; // The federation wants a new login. OnLoggedOut follows.
    Event<> OnProviderChange;
    Event<> OnProviderDataChanged;
    Event<> OnProviderAllDataLoaded;
    std::function<void(float oldHcp, float newHcp)> OnHcpSyncCompleted; // The profile has been saved with the new one.

    WHSSession* Current() const { return _current.get(); } // Null without a federation. Don't keep it.
    WHSProvider ProviderType() const { return _current ? _current->Type : WHSProvider::Lark; }
    ErrorPtr const& LastError() const { return _lastError; } // Of the latest login, logout, check or sync.
    bool IsLoggedIn() const { return _current && _current->IsLoggedIn(); }
    bool HasData() const { return _current && _current->HasData(); }
    bool HasMembership() const { return _current && _current->Membership; }
    bool IsReady() const { return IsLoggedIn() && HasData(); }
    std::vector<WHSRound> const& RoundHistory() const;
    std::optional<WHSHandicapData> HandicapData() const { return _current ? _current->Handicap : std::nullopt; }
    // The federation keeps the golfer's handicap. A new member's stays the own one until there is an index.
    bool IsHcpOfficial() const { return IsLoggedIn() && (_lastError || !HasData() || HcpFloat()); }
    std::string Hcp() const; // "-" without a value.
    std::optional<float> HcpFloat() const;
    std::optional<float> SeasonLowest() const; // None until there are 20 rounds.

    void ChangeProvider(WHSProvider provider);
    // Links the account and loads its data. Reads the token before it first waits.
    Task<ErrorPtr> Login(IProviderAuthToken const& token, bool forceOverride);
    Task<ErrorPtr> Logout(); // Unlinks the account. After an error it is still linked.
    Task<ErrorPtr> CheckIfUserAvailable(std::string userID); // For RFEG only.
    // Does nothing while another sync runs. After an error the profile has its former handicap.
    Task<ErrorPtr> TrySyncHcpWithProvider();

    Task<ErrorPtr> UpdateAllData() { return WithSession(&WHSSession::UpdateAllData); }
    Task<ErrorPtr> UpdateMembership() { return WithSession(&WHSSession::UpdateMembership); }
    Task<ErrorPtr> UpdateHistory() { return WithSession(&WHSSession::UpdateHistory); }
    Task<ErrorPtr> UpdateHandicap() { return WithSession(&WHSSession::UpdateHandicap); }
    Task<Result<WHSRound>> GetRound(std::string const& scoreId) { return _api.Round(scoreId, ProviderType()); }
    Task<Result<std::vector<WHSClub>>> GetClubs() { return _api.GetClubs(ProviderType()); }

private:
    struct State {
        bool IsSyncingHcp = false;
    };

    Task<ErrorPtr> WithSession(Task<ErrorPtr> (WHSSession::*operation)());
    Task<> InitProviderByUserCountry(std::shared_ptr<Api::UserObject> user);
    Task<> OnProviderSync();
    Task<ErrorPtr> SaveHcp(float newHcp);
    void OnUserGone();

    WHSService& _service;
    Shell::CurrentUser& _currentUser;
    WHSProviderAPI _api;
    std::unique_ptr<WHSSession> _current;
    ErrorPtr _lastError;
    PerUser<State> _state{[this] { OnUserGone(); }};
    Subscriptions _subscriptions;
};

}

#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Handle.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {
class ISession;
class UserAPI;
}

namespace Lark::Settings {
class RemoteConfigManager;
}

namespace Lark::Storage {
class AppData;
}

namespace Lark::Social {

// Which suggestions a screen shows.
enum class SuggestionType { None = 0, HomeClub = 1, Users = 2, Stars = 4, HomeClubAndUsersAndStars = 7 };

// People whom the signed-in user may want to know: those the server finds, members of the home club, and stars, the
// featured players of the remote configuration.
class SuggestionAPI final : public IAppService, public Trackable {
public:
    using Users = std::vector<Api::User>;

    enum class StarUserSuggestionType {
        None = 0,
        ViewAll = 1, // Every featured player.
        UserSuggestions = 2, // Those who are neither followed nor hidden.
    };

    static constexpr char StarUserSuggestionsEnabledKey[] = "star_user_suggestions_enabled_13.0";
    static constexpr char StarUserSuggestionsKey[] = "star_suggestion_userIDs";
    static constexpr char StarUserSuggestionsBlockListKey[] = "star_suggestion_userIDs_blocklist";

    SuggestionAPI(Api::ISession& session, Settings::RemoteConfigManager& remoteConfigManager, Api::UserAPI& userAPI,
        Storage::AppData& appData);

    // Both are kept until the user goes.
    Task<Result<Users>> GetUserSuggestions(int64_t userId);
    Task<Result<Users>> GetClubSuggestions(int64_t userId);

    Task<Result<Users>> GetStarSuggestions(StarUserSuggestionType starUserSuggestionType, bool forceRefresh = false);
    Task<Result<Users>> GetStarsForViewAll(bool forceRefresh = false);
    Task<Result<Users>> GetStarUserSuggestions(bool forceRefresh = false);

    // Stars that this device doesn't suggest again.
    void AddHideStarSuggestionID(int64_t id);
    std::vector<int64_t> HiddenStarSuggestionIDs() const;
    void ClearHiddenStarSuggestionIDs();

    bool IsAllSuggestionFollowed() const;
    bool StarsUpdated() const { return _state->StarsUpdated; } // They were read anew.
    bool ShowStarsSuggestion() const { return _state->ShowStarsSuggestion; } // There are some.
    void HideStarsSuggestion() { _state->ShowStarsSuggestion = false; } // Until they are read anew.

    void Clear() { _state.Reset(); }

private:
    struct State {
        Users UserSuggestions;
        Users ClubSuggestions;
        Users StarsForViewAll;
        Users StarUserSuggestions;
        bool StarsUpdated = false;
        bool ShowStarsSuggestion = false;
    };

    Task<Result<Users>> Fetch(int64_t userId, std::string path, Users State::* list);
    Task<Result<Users>> FetchStars(bool forceRefresh);
    Users StillOpen(Users const& users) const; // Without those who are blocked or friends by now.
    bool IsBlocked(Api::User const& user) const;

    Api::ISession& _session;
    Settings::RemoteConfigManager& _remoteConfig;
    Api::UserAPI& _userAPI;
    Storage::AppData& _appData;
    PerUser<State> _state;
};

}

#pragma once

#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/JsonValue.h"
#include "Core/Reflection.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/AssetAPI.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Media/Model/MediaFile.h"
#include "Lark/Shell/UserUnits.h"

namespace Lark::Api {

class ISession;
class UserAPI;

}

namespace Lark::Storage {
class AppData;
}

namespace Lark::Shell {

// The signed-in user. Screens change the record itself, or single settings by their path, and save it here:
//
//     user->SetSetting("NotificationSettings.Birdie", true, true);      // Sends it at once.
//     user->User()->Subtitle = text;                                    // Or several changes,
//     user->MarkAsDirty();
//     co_await user->TryPatch();                                        // sent together.
//
// Only the changed members are sent, of the record and of the objects in it, so that nothing is undone that another
// phone has saved. Changes that couldn't be sent are kept, also across a restart and a sign-out, and sent once the
// network is back. Changes that the server rejects are undone. In both cases TryPatch tells the user.
class CurrentUser final : public IAppService, public IRefresh, public Trackable {
public:
    CurrentUser(Api::ISession& session, Api::UserAPI& userAPI, Storage::AppData& appData);

    UserUnits const Units{*this};

    // The record is known or has changed.
    Event<Api::UserObjectPtr const&> OnRefresh;
    Event<ErrorPtr const&> OnSaveFailed; // For analytics.
    // For the loading indicator: the owner, whether it is loading, whether to show it immediately, and whether to block
    // input.
    std::function<void(Trackable const* owner, bool isLoading, bool forceShow, bool preventInput)> OnLoadStateChanged;

    Api::UserObjectPtr User() const; // Null before the first refresh, and when nobody is signed in.

    Task<Result<Api::UserObjectPtr>> Refresh();
    void Refresh(bool forceRefresh) override;
    Task<Result<Api::UserObjectPtr>> TryPatch(); // Sends nothing when nothing has changed.
    Task<Result<Api::UserObjectPtr>> TryPatchQuietly(); // For switches: tells only of what the server rejects.
    bool AreChangesDelayed() const; // All were sent in vain, and wait for the network.
    void MarkAsDirty(); // Keeps the changes for the next TryPatch or refresh.
    // Takes back a change that couldn't be sent. The member gets its former value.
    void Withdraw(std::string const& key, Variant formerValue);

    // An uploaded picture, or new rights, before the server tells of them.
    bool TryInjectAsset(Api::AssetType type, Media::MediaFile const& asset);
    bool TryInjectPrivileges(std::vector<std::string> const& names);

    // The default when there is no such setting.
    template<typename T>
    T GetSetting(std::string_view key) const
    {
        auto const user = User();
        return user ? ObjectExtensions::GetMemberValue<T>(*user, key) : T();
    }
    bool IsSettingEnabled(std::initializer_list<std::string_view> keys) const; // Any of them.
    Task<Result<Api::UserObjectPtr>> SetSetting(std::string key, Variant newValue, bool patchUser);

private:
    struct Changes {
        std::string StorageKey; // Empty until the unsent changes are read.
        JsonValue Unsent; // Members of the record that the server doesn't have yet.
        bool AreDelayed = false;
        std::optional<Api::UserObject> Known; // The record with all of them. What differs has been changed since.
        std::optional<Task<Result<Api::UserObjectPtr>>> Saving;
    };

    PerUser<Changes>::Held GetChanges() const;
    void AddUnsent(Api::UserObject& fetched);
    void Store(Changes const& changes);
    Task<Result<Api::UserObjectPtr>> Save(bool isInBackground);
    Task<Result<Api::UserObjectPtr>> Send(bool isInBackground);
    void SetLoading(bool isLoading);

    Api::ISession& _session;
    Api::UserAPI& _userAPI;
    Storage::AppData& _appData;
    PerUser<Changes> _changes{[this] { SetLoading(false); }};
    bool _isLoading = false;
    Subscriptions _subscriptions;
};

}

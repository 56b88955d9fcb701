#include "Lark/Shell/CurrentUser.h"

#include <algorithm>

#include "Core/Json.h"
#include "Core/JsonValue.h"
#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Device/Preferences.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Shell {

using Api::UserObjectPtr;

namespace {

constexpr char UnsentKey[] = "user-changes-unsent"; // The id of the user.

// The server doesn't want the change, rather than that it couldn't take it now.
bool IsRefused(Error const& error)
{
    auto const status = error.GetRootError().StatusCode;
    return status >= 400 && status < 500 && status != 401 && status != 408 && status != 429;
}

}

CurrentUser::CurrentUser(Api::ISession& session, Api::UserAPI& userAPI) : _session(session), _userAPI(userAPI)
{
    _subscriptions += Api::UserAPI::OnUserRefresh().Add([this](UserObjectPtr const& user) {
        if (user && _session.Data().IsValid() && user->UserId == _session.Data().UserId)
            OnRefresh(user);
    });
    _userAPI.HasUnsentChanges = [user = Handle<CurrentUser>(this)](int64_t userId) {
        return user && userId == user->_session.Data().UserId && (user->_changes->IsDirty || user->_changes->IsSending);
    };
    auto const unsentUserId = StringExtensions::AsLong(Device::Preferences::Get().GetString(UnsentKey));
    _changes->IsDirty = unsentUserId != 0 && unsentUserId == _session.Data().UserId;
}

void CurrentUser::OnUserGone()
{
    RememberUnsent(0);
    SetLoading(false);
}

// For the next start. 0 when there is nothing left to send.
void CurrentUser::RememberUnsent(int64_t userId)
{
    auto& preferences = Device::Preferences::Get();
    if (userId == 0 && !preferences.HasKey(UnsentKey))
        return;
    if (userId == 0)
        preferences.DeleteKey(UnsentKey);
    else
        preferences.SetString(UnsentKey, std::to_string(userId));
    preferences.Save();
}

UserObjectPtr CurrentUser::User() const { return _userAPI.GetByIDNoFetch(_session.Data().UserId); }

Task<Result<UserObjectPtr>> CurrentUser::Refresh()
{
    return User() && _changes->IsDirty ? Save(/*force=*/false, /*isInBackground=*/true)
                                       : _userAPI.GetByID(_session.Data().UserId, /*forceRefresh=*/true);
}

void CurrentUser::Refresh(bool /*forceRefresh*/) { TaskUtils::Forget(Refresh()); }

Task<Result<UserObjectPtr>> CurrentUser::TryPatch(bool force) { return Save(force, /*isInBackground=*/false); }

void CurrentUser::MarkAsDirty()
{
    _changes->IsDirty = _session.Data().IsValid();
    if (!_changes->IsDirty)
        return;
    _userAPI.UpdateLocalData(_session.Data().UserId); // The application may end before the change is sent.
    RememberUnsent(_session.Data().UserId);
}

Task<Result<UserObjectPtr>> CurrentUser::Save(bool force, bool isInBackground)
{
    auto const changes = _changes.Hold();
    while (changes->Saving && !changes->Saving->IsCompleted()) {
        auto const running = *changes->Saving;
        (void)co_await running;
    }
    if (!changes.IsCurrent())
        co_return Error::InvalidSession();
    if (!User() || (!changes->IsDirty && !force))
        co_return User();
    changes->Saving = Send(isInBackground);
    auto const saving = *changes->Saving;
    co_return co_await saving;
}

Task<Result<UserObjectPtr>> CurrentUser::Send(bool isInBackground)
{
    auto const user = User();
    _userAPI.UpdateLocalData(user->UserId);
    auto const sent = Json::Write(*user);
    auto const changes = _changes.Hold();
    changes->IsDirty = false;
    SetLoading(!isInBackground);
    changes->IsSending = true;
    auto const patched = co_await _userAPI.Patch(user);
    if (!changes.IsCurrent())
        co_return patched;
    changes->IsSending = false;
    SetLoading(false);

    if (auto const error = patched.Error()) {
        OnSaveFailed(error);
        if (!isInBackground)
            PopupManager::Error(error);
        if (!IsRefused(*error)) {
            MarkAsDirty();
            co_return patched;
        }
        auto const laterChange = std::exchange(changes->IsDirty, false); // So that the refused one goes.
        auto const former = co_await _userAPI.GetByID(user->UserId, /*forceRefresh=*/true);
        changes->IsDirty |= laterChange;
        if (former.HasError() || !changes.IsCurrent())
            co_return patched;
    }
    if (!changes->IsDirty)
        RememberUnsent(0);
    KeepLaterChanges(sent, *user);
    co_return patched;
}

void CurrentUser::SetLoading(bool isLoading)
{
    if (std::exchange(_isLoading, isLoading) != isLoading && OnLoadStateChanged)
        OnLoadStateChanged(this, isLoading, isLoading, isLoading);
}

// What was changed while the record was on its way isn't in the server's answer, which has replaced it.
void CurrentUser::KeepLaterChanges(std::string const& sent, Api::UserObject const& changed)
{
    auto const current = User();
    if (!_changes->IsDirty || !current || current.get() == &changed)
        return;
    auto const before = Json::Read<JsonValue>(sent).Value();
    auto const after = Json::Read<JsonValue>(Json::Write(changed)).Value();
    auto changes = JsonValue::Object();
    for (auto const& member : after.Members()) {
        if (!(before[member.Key] == member.Value))
            changes.Set(member.Key, member.Value);
    }
    Json::ReadInto(*current, Json::Write(changes));
    _userAPI.UpdateLocalData(current->UserId);
    OnRefresh(current);
}

bool CurrentUser::TryInjectAsset(AssetType type, Media::MediaFile const& asset)
{
    auto const user = User();
    if (!user || !Api::UserObjectExtensions::TryInjectAsset(*user, type, asset))
        return false;
    OnRefresh(user);
    return true;
}

bool CurrentUser::TryInjectPrivileges(std::vector<std::string> const& names)
{
    auto const user = User();
    if (!user || !Api::UserObjectExtensions::TryInjectPrivileges(*user, names))
        return false;
    OnRefresh(user);
    TaskUtils::Forget(Refresh());
    return true;
}

bool CurrentUser::IsSettingEnabled(std::initializer_list<std::string_view> keys) const
{
    return std::ranges::any_of(keys, [this](std::string_view key) { return GetSetting<bool>(key); });
}

Task<Result<UserObjectPtr>> CurrentUser::SetSetting(std::string key, Variant newValue, bool patchUser)
{
    auto const user = User();
    if (!user)
        co_return Error::InvalidSession();
    if (auto const error = ReflectionUtils::SetMemberValue(*user, key, newValue))
        co_return error;
    MarkAsDirty();
    if (!patchUser)
        co_return user;
    auto const saving = TryPatch();
    co_return co_await saving;
}

}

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
    _subscriptions += _session.OnAuthenticated.Add([this](Api::SessionData const& session) {
        if (session.IsValid())
            return;
        _dirtyUserId = 0;
        RememberUnsent(0);
    });
    _userAPI.HasUnsentChanges = [user = Handle<CurrentUser>(this)](int64_t userId) {
        return user && userId == user->_session.Data().UserId && (user->IsDirty() || user->_isSending);
    };
    _dirtyUserId = StringExtensions::AsLong(Device::Preferences::Get().GetString(UnsentKey));
}

bool CurrentUser::IsDirty() const { return _dirtyUserId != 0 && _dirtyUserId == _session.Data().UserId; }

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
    return User() && IsDirty() ? Save(false, true) : _userAPI.GetByID(_session.Data().UserId, true);
}

void CurrentUser::Refresh(bool /*forceRefresh*/) { TaskUtils::Forget(Refresh()); }

Task<Result<UserObjectPtr>> CurrentUser::TryPatch(bool force) { return Save(force, false); }

void CurrentUser::MarkAsDirty() { _dirtyUserId = _session.Data().UserId; }

Task<Result<UserObjectPtr>> CurrentUser::Save(bool force, bool isInBackground)
{
    while (_saving && !_saving->IsCompleted()) {
        auto const running = *_saving;
        (void)co_await running;
    }
    if (!User() || (!IsDirty() && !force))
        co_return User();
    _saving = Send(isInBackground);
    auto const saving = *_saving;
    co_return co_await saving;
}

Task<Result<UserObjectPtr>> CurrentUser::Send(bool isInBackground)
{
    auto const user = User();
    _userAPI.UpdateLocalData(user->UserId);
    auto const sent = Json::Write(*user);
    _dirtyUserId = 0;
    SetLoading(!isInBackground);
    _isSending = true;
    auto const patched = co_await _userAPI.Patch(user);
    _isSending = false;
    SetLoading(false);
    if (_session.Data().UserId != user->UserId)
        co_return patched;

    if (auto const error = patched.Error()) {
        OnSaveFailed(error);
        if (!isInBackground)
            PopupManager::Error(error);
        if (!IsRefused(*error)) {
            MarkAsDirty();
            RememberUnsent(user->UserId);
            co_return patched;
        }
        auto const laterChange = std::exchange(_dirtyUserId, 0); // So that the refused one goes.
        auto const former = co_await _userAPI.GetByID(user->UserId, true);
        _dirtyUserId = std::max(_dirtyUserId, laterChange);
        if (former.HasError())
            co_return patched;
    }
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
    if (!IsDirty() || !current || current.get() == &changed)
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

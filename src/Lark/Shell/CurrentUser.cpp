/*
 * Keeps the signed-in user's record in step with the server, with edits that outlast a lost
 * connection. The record is edited in place; MarkAsDirty then compares it with Known, the state
 * already accounted for, and collects the differences in Unsent, which is also stored on the
 * device. Save sends Unsent, one request at a time, and Send drops what was accepted or refused
 * and keeps the rest. AddUnsent lays waiting edits over a fetched record, so that fetching doesn't
 * undo them.
 */
#include "Lark/Shell/CurrentUser.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/Json.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Shell {

using Api::UserObjectPtr;

namespace {

JsonValue ToJson(Api::UserObject const& user) { return Json::Read<JsonValue>(Json::Write(user)).Value(); }

// The members of the record that aren't the same in the other one. Of an object in both, such as the notifications, only
// its own members that differ: another phone may have changed the rest.
JsonValue GetDifference(JsonValue const& record, JsonValue const& other, bool looksInside = true)
{
    // {a: 1, n: {x: 1, y: 2}} against {a: 1, n: {x: 1, y: 3}} gives {n: {y: 2}}. Objects one level
    // deeper go in whole, and members that only the other one has are left out.
    auto difference = JsonValue::Object();
    for (auto const& [key, value] : record.Members()) {
        bool const isInBoth = value.IsObject() && other[key].IsObject();
        if (value != other[key])
            difference.Set(
                key, looksInside && isInBoth ? GetDifference(value, other[key], /*looksInside=*/false) : value);
    }
    return difference;
}

void AddChanges(JsonValue& unsent, JsonValue const& changes)
{
    for (auto const& [key, value] : changes.Members()) {
        // An object that already waits is extended: {n: {x: 1}} and {n: {y: 2}} give {n: {x: 1, y:
        // 2}}. Otherwise the later value replaces the former.
        auto merged = unsent[key].IsObject() && value.IsObject() ? unsent[key] : value;
        for (auto const& [innerKey, innerValue] : value.Members())
            merged.Set(innerKey, innerValue);
        unsent.Set(key, std::move(merged));
    }
}

Task<> UntilEnded(Task<Result<UserObjectPtr>> saving) { (void)co_await saving; }

}

CurrentUser::CurrentUser(Api::ISession& session, Api::UserAPI& userAPI, Storage::AppData& appData)
    : _session(session), _userAPI(userAPI), _appData(appData)
{
    // The callback is held by the API, so it checks by the handle whether this object still
    // exists. Records of other users pass unchanged.
    _userAPI.OnFetched = [user = Handle<CurrentUser>(this)](Api::UserObject& fetched) {
        if (user && fetched.UserId == user->_session.Data().UserId)
            user->AddUnsent(fetched);
    };
    _subscriptions += Api::UserAPI::OnUserRefresh().Add([this](UserObjectPtr const& user) {
        if (user && _session.Data().IsValid() && user->UserId == _session.Data().UserId)
            OnRefresh(user);
    });
    _subscriptions += _session.AddLogOutRequested([this] { return UntilEnded(Save(/*isInBackground=*/true)); });
    _subscriptions += Api::Connection::OnBack().Add([this] {
        if (_session.Data().IsValid() && (!User() || !GetChanges()->Unsent.Members().empty()))
            TaskUtils::Forget(Refresh());
    });
    GetChanges(); // Before anybody changes the stored record.
}

UserObjectPtr CurrentUser::User() const { return _userAPI.GetByIDNoFetch(_session.Data().UserId); }

Task<Result<UserObjectPtr>> CurrentUser::Refresh()
{
    // Waiting edits are sent instead of just fetching, as the answer to a patch brings the record
    // too.
    auto const isUnsent = !GetChanges()->Unsent.Members().empty();
    return isUnsent ? Save(/*isInBackground=*/true) : _userAPI.GetByID(_session.Data().UserId, /*forceRefresh=*/true);
}

void CurrentUser::Refresh(bool /*forceRefresh*/) { TaskUtils::Forget(Refresh()); }

Task<Result<UserObjectPtr>> CurrentUser::TryPatch()
{
    auto const changes = GetChanges();
    auto const saved = co_await TryPatchQuietly();
    // Send has already shown a refusal, so only an error that leaves the edits waiting is shown
    // here.
    if (saved.HasError() && !Api::Connection::IsRefused(*saved.Error()) && changes.IsCurrent())
        PopupManager::Error(saved.Error());
    co_return saved;
}

Task<Result<UserObjectPtr>> CurrentUser::TryPatchQuietly() { return Save(/*isInBackground=*/false); }

bool CurrentUser::AreChangesDelayed() const { return GetChanges()->AreDelayed; }

// ---- Unsent changes

PerUser<CurrentUser::Changes>::Held CurrentUser::GetChanges() const
{
    auto const changes = _changes.Hold();
    if (!_session.Data().IsValid())
        return changes;
    // An empty key means that the stored edits haven't been read for this user yet. The key
    // contains the server too, so edits meant for one aren't read for another.
    if (changes->StorageKey.empty()) {
        changes->StorageKey = Storage::AppData::OwnedKey(
            _session.Data().UserId, EnumText(Api::APIRequest::GetServer()) + "/ProfileChanges");
        changes->Unsent = Json::Read<JsonValue>(_appData.Get<std::string>(changes->StorageKey)).Value();
    }
    // Copied as soon as there is a record. A copy taken after an edit would hide that edit from
    // MarkAsDirty.
    if (auto const user = changes->Known ? nullptr : User())
        changes->Known = *user;
    return changes;
}

void CurrentUser::Store(Changes const& changes)
{
    if (changes.Unsent.Members().empty())
        _appData.Remove({changes.StorageKey});
    else
        _appData.Set(changes.StorageKey, Json::Write(changes.Unsent));
}

void CurrentUser::AddUnsent(Api::UserObject& fetched)
{
    auto const changes = GetChanges();
    if (!changes->Unsent.Members().empty())
        Json::ReadInto(fetched, Json::Write(changes->Unsent));
    // Known includes the waiting edits, so MarkAsDirty doesn't take them for new ones.
    changes->Known = fetched;
}

void CurrentUser::MarkAsDirty()
{
    auto const changes = GetChanges();
    auto const user = User();
    if (!user || !changes->Known)
        return;
    auto const edits = GetDifference(ToJson(*user), ToJson(*changes->Known));
    if (edits.Members().empty())
        return;
    AddChanges(changes->Unsent, edits);
    changes->AreDelayed = false;
    changes->Known = *user;
    Store(*changes); // The application may end before they are sent.
    _userAPI.UpdateLocalData(user->UserId);
}

void CurrentUser::Withdraw(std::string const& key, Variant formerValue)
{
    auto const changes = GetChanges();
    auto const user = User();
    if (!user)
        return;
    (void)ReflectionUtils::SetMemberValue(*user, key, formerValue);
    // Moves Known to the former value before the key is removed. Without that, the next
    // MarkAsDirty would find the former value as an edit and add the key again.
    MarkAsDirty();
    changes->Unsent.Remove(key);
    Store(*changes);
}

Task<Result<UserObjectPtr>> CurrentUser::Save(bool isInBackground)
{
    auto const changes = GetChanges();
    MarkAsDirty();
    // A loop, since several callers can wait for the same request: the first to go on may start
    // another, and the next then has to wait for that one as well.
    while (changes->Saving && !changes->Saving->IsCompleted()) {
        auto const running = *changes->Saving;
        (void)co_await running;
    }
    if (!changes.IsCurrent())
        co_return SessionErrors::Ended();
    if (changes->Unsent.Members().empty())
        co_return User();
    changes->Saving = Send(isInBackground);
    auto const saving = *changes->Saving;
    co_return co_await saving;
}

Task<Result<UserObjectPtr>> CurrentUser::Send(bool isInBackground)
{
    auto const changes = GetChanges();
    auto const userId = _session.Data().UserId;
    // A copy, because edits made while the request runs go into Unsent.
    auto const sent = changes->Unsent;
    SetLoading(!isInBackground);
    auto const patched = co_await _userAPI.Patch(userId, sent);
    if (!changes.IsCurrent())
        co_return patched;
    SetLoading(false);

    auto const error = patched.Error();
    bool const isDelayed = error && !Api::Connection::IsRefused(*error);
    // Edits added since the request began haven't been tried yet, so they don't count as delayed.
    changes->AreDelayed = isDelayed && changes->Unsent == sent;
    if (error)
        OnSaveFailed(error);
    if (isDelayed)
        co_return patched;
    if (error && !isInBackground)
        PopupManager::Error(error);
    MarkAsDirty(); // What was changed meanwhile isn't in the server's answer.
    // If {a: 1} was sent and Unsent is {a: 1, b: 2} by now, {b: 2} remains. Had a become 3
    // meanwhile, it would remain with 3. A refused edit is dropped as well, and the fetch below
    // replaces it with the server's value.
    changes->Unsent = GetDifference(changes->Unsent, sent);
    Store(*changes);
    if (error)
        (void)co_await _userAPI.GetByID(userId, /*forceRefresh=*/true);
    else
        _userAPI.Take(patched.Value());
    co_return patched;
}

void CurrentUser::SetLoading(bool isLoading)
{
    // Raised only on a change, so a background save, which passes false before and after, reports
    // nothing if nothing was loading.
    if (std::exchange(_isLoading, isLoading) != isLoading && OnLoadStateChanged)
        OnLoadStateChanged(this, isLoading, isLoading, isLoading);
}

bool CurrentUser::TryInjectAsset(Api::AssetType type, Media::MediaFile const& asset)
{
    auto const user = User();
    if (!user || !Api::UserObjectExtensions::TryInjectAsset(*user, type, asset))
        return false;
    if (auto& known = GetChanges()->Known) // The server has it already.
        Api::UserObjectExtensions::TryInjectAsset(*known, type, asset);
    _userAPI.UpdateLocalData(user->UserId);
    OnRefresh(user);
    return true;
}

bool CurrentUser::TryInjectPrivileges(std::vector<std::string> const& names)
{
    auto const user = User();
    if (!user || !Api::UserObjectExtensions::TryInjectPrivileges(*user, names))
        return false;
    // Known gets the privileges too, or MarkAsDirty would send them as edits of the user.
    if (auto& known = GetChanges()->Known)
        Api::UserObjectExtensions::TryInjectPrivileges(*known, names);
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
    // From here on the edit is stored. Without patchUser it waits for the next save.
    MarkAsDirty();
    if (!patchUser)
        co_return user;
    auto const saving = TryPatchQuietly();
    co_return co_await saving;
}

}

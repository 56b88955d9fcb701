/*
 * Talks to the server about the user's notifications and push tokens, and keeps the list and the
 * unread count. Each method that changes these holds the state across its request and writes only
 * if that state is still current, so an answer that comes after Clear can't fill the next state.
 * Events go out after the state has been updated.
 */
#include "Lark/Notifications/Services/MessagingAPI.h"

#include <algorithm>

#include "Core/QueryUtils.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Notifications/Services/PushService.h"
#include "Lark/Texts/Languages.h"

namespace Lark::Notifications {

using Api::APIRequest;

MessagingAPI::MessagingAPI(Api::ISession& session) : _session(session) {}

Task<Result<MessagingAPI::List>> MessagingAPI::RefreshNotifications(bool forceRefresh)
{
    if (!_session.Data().IsValid())
        return Task<Result<List>>::FromValue(Error::InvalidSession());
    // Fetch runs only when the cache asks for it; an answer from the cache raises no event.
    return _state->Cache.Get("notifications", [this] { return Fetch(); }, forceRefresh);
}

Task<Result<MessagingAPI::List>> MessagingAPI::Fetch()
{
    auto const state = _state.Hold();
    auto fetched = co_await state->Guard.Fetch([] {
        return APIRequest::Get("user/me/notifications", 2).SetQuery("language", Texts::Languages::Current()).Do<List>();
    });
    // Null entries go before the list is stored, since MarkAllAsSeen and others dereference each
    // one unchecked.
    std::erase(fetched.Value(), nullptr);
    // A failure keeps the previous list. The caller gets the result either way, even if the state
    // was reset meanwhile.
    if (!fetched.HasError() && state.IsCurrent()) {
        state->Notifications = fetched.Value();
        OnInAppNotificationReceived(state->Notifications);
    }
    co_return fetched;
}

Task<Result<InAppNotificationCounts>> MessagingAPI::RefreshNotificationCounts()
{
    auto const state = _state.Hold();
    auto const counts = co_await state->Guard.Fetch(
        [] { return APIRequest::Get("user/me/notifications/counts", 2).Do<InAppNotificationCounts>(); });
    if (!counts.HasError() && state.IsCurrent()) {
        state->NewNotificationsCount = counts.Value().Unread;
        OnInAppNotificationCountsChanged(counts.Value());
    }
    co_return counts;
}

Task<ErrorPtr> MessagingAPI::MarkAllAsSeen()
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    auto const state = _state.Hold();
    // The count and the list are fetched separately and may disagree, so the request is skipped
    // only when neither has anything new.
    bool const hasNew = std::ranges::any_of(state->Notifications,
        [](auto const& notification) { return notification->IsNew && notification->HasContent(); });
    if (state->NewNotificationsCount == 0 && !hasNew)
        co_return nullptr;
    auto const error = co_await APIRequest::Put("user/me/notifications/seen", 2).DoError();
    // On failure the local flags and the count stay, so a later call tries again.
    if (error || !state.IsCurrent())
        co_return error;
    state->Guard.OnChanged();
    for (auto const& notification : state->Notifications)
        notification->IsNew = false;
    state->NewNotificationsCount = 0;
    OnInAppNotificationReceived(state->Notifications);
    OnInAppNotificationCountsChanged({});
    co_return nullptr;
}

// The id is taken by value because the coroutine uses it again after the request, when a caller's
// string might be gone.
Task<ErrorPtr> MessagingAPI::MarkNotificationAsSeen(std::string notificationId)
{
    auto const path = "user/me/notifications/seen/" + QueryUtils::UrlEncode(notificationId);
    auto const state = _state.Hold();
    if (auto const error = co_await APIRequest::Put(path, 2).DoError(); error || !state.IsCurrent())
        co_return error;
    state->Guard.OnChanged();
    auto const found = std::ranges::find(state->Notifications, notificationId, &InAppNotification::InAppNotificationId);
    // An id that isn't in the list is no error: the server has been told, and there is just no
    // flag to clear.
    if (found != state->Notifications.end())
        (*found)->IsNew = false;
    // The count is fetched rather than lowered by one, so marking the same notification twice
    // can't make it drift.
    auto const counts = co_await RefreshNotificationCounts();
    co_return counts.Error();
}

Task<ErrorPtr> MessagingAPI::PostPushToken(PushDeviceToken token)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (!token.IsValid())
        co_return Error::InvalidParameters();
    co_return co_await APIRequest::Put("user/me/devices", 2).SetBodyJSON(token).DoError();
}

// Needs a valid session, so on signing out it has to run before the session ends.
Task<ErrorPtr> MessagingAPI::DeletePushToken(PushDeviceToken token)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (!token.IsValid())
        co_return Error::InvalidParameters();
    co_return co_await APIRequest::Delete("user/me/devices", 2).SetBodyJSON(token).DoError();
}

}

/*
 * Links the user's account with one federation and loads the membership, the handicap and the
 * round history for it. The requests need the user id of the linked account, so the updates fail
 * until the constructor, Login or SetAccount has provided one. Logging in loads no records by
 * itself. The owner learns of changes through the callbacks, which are called after the fields are
 * set.
 */
#include "Lark/Handicaps/Services/WHSSession.h"

#include "Lark/Api/Connection.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSProviderAPI.h"

namespace Lark::Handicaps {

using WHSProviderExtensions::ToServerString;

namespace {

// Needs an error that is not null. What matches neither case is passed on unchanged.
ErrorPtr ToLoginError(ErrorPtr const& error, std::string const& provider)
{
    if ((error->StatusCode == 400 || error->StatusCode == 500) && error->Code == 1 && error->SubCode == 1)
        return Error::WHSInvalidCredentials()->SetActor(provider);
    if (error->StatusCode == 403 && error->Code == int(ErrorCode::WHSProviders) && error->SubCode == 6)
        return Error::ProviderAlreadyLinked()->SetActor(provider);
    return error;
}

}

WHSSession::WHSSession(WHSProviderAPI& api, WHSProvider type, std::optional<LinkedAccount> account, Callbacks callbacks)
    : Type(type), _api(api), _account(std::move(account)), _callbacks(std::move(callbacks))
{
}

void WHSSession::SetAccount(std::optional<LinkedAccount> account)
{
    _account = std::move(account);
    // Each account that is set is announced, also when it replaces another one. Unlinking is
    // silent, and so is an account given to the constructor.
    if (_account)
        _callbacks.OnLoggedIn();
}

Task<ErrorPtr> WHSSession::Login(IProviderAuthToken const& token, bool forceOverride)
{
    if (IsLoggedIn())
        co_return Error::DuplicateAction();
    if (!token.IsValid())
        co_return Error::InvalidParameters();
    auto const provider = ToServerString(Type);
    auto const linked = co_await ProviderAPI::Link(provider, token, forceOverride);
    if (linked.HasError())
        co_return ToLoginError(linked.Error(), provider);
    // Link reports only success or failure here, so the account is read back from ProviderAPI. If
    // there is none for this provider, the login fails although the request succeeded.
    SetAccount(ProviderAPI::GetLinkedProvider(Type));
    co_return IsLoggedIn() ? nullptr : Error::WHSInvalidCredentials();
}

Task<ErrorPtr> WHSSession::CheckIfUserAvailable(std::string const& userID)
{
    return ProviderAPI::IsUserAvailable(ToServerString(Type), userID);
}

Task<ErrorPtr> WHSSession::UpdateAllData()
{
    for (auto const update : {&WHSSession::UpdateMembership, &WHSSession::UpdateHandicap, &WHSSession::UpdateHistory}) {
        // The order matters after a failure: if the handicap fails, the membership is already new,
        // the history is still the former one, and OnAllDataLoaded is not called.
        auto const error = co_await (this->*update)();
        if (error)
            co_return error;
    }
    _callbacks.OnAllDataLoaded();
    co_return nullptr;
}

Task<ErrorPtr> WHSSession::UpdateMembership()
{
    if (!IsLoggedIn())
        co_return Error::WHSInvalidSession();
    auto const membership = co_await _api.Membership(_account->ProviderUserId, Type);
    if (membership.Value()) {
        Membership = membership.Value();
        _callbacks.OnDataChanged();
    }
    co_return membership.Error();
}

template<typename T>
Task<ErrorPtr> WHSSession::Update(std::optional<T> WHSSession::* record, Task<Result<T>> request)
{
    auto const result = co_await request;
    // Assigned even after an error, which empties the record and makes HasData false. If the
    // federation has no such record, the result is null all the same, so success does not imply
    // data.
    this->*record = result.Value();
    _callbacks.OnDataChanged();
    co_return result.HasError() && !Api::Connection::IsMissing(*result.Error()) ? result.Error() : nullptr;
}

Task<ErrorPtr> WHSSession::UpdateHandicap()
{
    // This is no coroutine, so the error has to be wrapped in a finished task.
    if (!IsLoggedIn())
        return Task<ErrorPtr>::FromValue(Error::WHSInvalidSession());
    return Update(&WHSSession::Handicap, _api.HandicapHistory(_account->ProviderUserId, Type));
}

Task<ErrorPtr> WHSSession::UpdateHistory()
{
    if (!IsLoggedIn())
        return Task<ErrorPtr>::FromValue(Error::WHSInvalidSession());
    return Update(&WHSSession::History, _api.RoundHistory(_account->ProviderUserId, Type));
}

}

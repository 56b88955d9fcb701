/*
 * Keeps the signed-in user's linked accounts in memory and on the disk, and changes them by
 * requests to the server. Reads go through Links, which falls back on the stored list. A whole
 * list from the server passes through SetAccounts, which stores it before raising
 * OnProvidersChanged, while Unlink edits the list at hand. Requests that fetch or change the list
 * hold the user's state while they wait, and the answer is applied only if that state is still
 * current.
 */
#include "Lark/Handicaps/Services/ProviderAPI.h"

#include <algorithm>

#include "Core/JsonValue.h"
#include "Core/QueryUtils.h"
#include "Core/Text.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/AnswerGuard.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Handicaps::ProviderAPI {

using Api::APIRequest;
using QueryUtils::UrlEncode;
using WHSProviderExtensions::FromServerString;

namespace {

struct State {
    std::optional<Accounts> Links;
    // Set by SetAccounts alone, so a list that was read from the disk or edited by Unlink doesn't
    // count as synced.
    bool IsSynced = false;
    AnswerGuard Guard;
};

PerUser<State> s_state{[] { OnProvidersChanged()(); }};

Api::SessionData const& Session() { return Services::Need<Api::ISession>().Data(); }

std::string StorageKey() { return "LinkedAccounts/" + std::to_string(Session().UserId); }

// Those of the last run until the server answers: on the course Lark often starts without a network.
std::optional<Accounts> const& Links()
{
    // An empty list is a value too and ends the reading from the disk. Only a missing one is
    // looked up again.
    auto& links = s_state->Links;
    if (!links && Session().IsValid())
        links = Services::Need<Storage::AppData>().Get<std::optional<Accounts>>(StorageKey());
    return links;
}

void SetLinks(Accounts accounts)
{
    // Memory gets its copy first, with the tokens. The loop then strips the other copy, so after a
    // restart the accounts have no Data until the server sends them.
    s_state->Links = accounts;
    for (auto& account : accounts)
        account.Data = {}; // No token is written to the disk.
    Services::Need<Storage::AppData>().Set(StorageKey(), std::optional(std::move(accounts)));
}

std::string LinkPath(std::string const& provider) { return "user/me/linkedaccount/" + UrlEncode(provider); }

Api::RequestWrapper LinkRequest(std::string const& provider, RequestFields const& fields, int apiVersion)
{
    auto request = APIRequest::Put(LinkPath(provider), apiVersion).SetActor(provider);
    for (auto const& [name, value] : fields)
        request.SetField(name, value);
    return request;
}

Task<Result<Accounts>> SendLink(Api::RequestWrapper request)
{
    // The answer is returned in any case, but it replaces the list only if the state held here is
    // still current. Otherwise one user's accounts could end up with the next.
    auto const state = s_state.Hold();
    auto const accounts = co_await request.Do<Accounts>();
    if (!accounts.HasError() && state.IsCurrent()) {
        state->Guard.OnChanged();
        SetAccounts(accounts.Value());
    }
    co_return accounts;
}

// Gives a copy of the first match, which stays valid when the list is replaced. An unknown list
// and a missing account both give nullopt; IsReady tells them apart.
template<typename Predicate>
std::optional<LinkedAccount> Find(Predicate isWanted)
{
    auto const& links = Links();
    if (!links)
        return std::nullopt;
    auto const found = std::ranges::find_if(*links, isWanted, &LinkedAccount::Provider);
    return found == links->end() ? std::nullopt : std::optional(*found);
}

bool IsSameName(std::string_view left, std::string_view right) { return Text::ToLower(left) == Text::ToLower(right); }

bool IsSameProvider(std::string_view left, std::string_view right)
{
    // Names without a federation read as Lark, so they are compared by name. Otherwise Apple and
    // Google would count as the same, and unlinking one would remove both.
    auto const federation = FromServerString(left);
    return federation == WHSProvider::Lark ? IsSameName(left, right) : federation == FromServerString(right);
}

}

Event<>& OnProvidersChanged()
{
    static Event<> event;
    return event;
}

bool IsReady() { return Links().has_value(); }
bool IsSynced() { return s_state->IsSynced; }

std::optional<LinkedAccount> GetLinkedProvider(std::string_view provider)
{
    return Find([&](std::string const& name) { return IsSameName(name, provider); });
}

std::optional<LinkedAccount> GetLinkedProvider(WHSProvider provider)
{
    // Apple and Google would read as Lark.
    if (provider == WHSProvider::Lark)
        return std::nullopt;
    return Find([&](std::string const& name) { return FromServerString(name) == provider; });
}

Task<Result<Accounts>> SyncLinkedAccounts()
{
    auto const state = s_state.Hold();
    auto const fetching =
        state->Guard.Fetch([] { return APIRequest::Get("user/me/linkedaccounts", 2).Do<Accounts>(); });
    auto const accounts = co_await fetching;
    if (!accounts.HasError() && state.IsCurrent())
        SetAccounts(accounts.Value());
    co_return accounts;
}

Task<Result<Accounts>> Link(std::string const& provider, IProviderAuthToken const& authToken, bool forceOverride)
{
    auto request = LinkRequest(provider, authToken.GetRequestFields(), 3);
    // The field is sent only when it is true; without it the request is the same as a plain link.
    if (forceOverride)
        request.SetField("allow_override", true);
    return SendLink(request);
}

Task<Result<Accounts>> Link(std::string const& provider, std::string const& providerAccessToken)
{
    return Link(provider, RequestFields{{"token", providerAccessToken}});
}

Task<Result<Accounts>> Link(std::string const& provider, RequestFields const& providerParams)
{
    return SendLink(LinkRequest(provider, providerParams, 2));
}

Task<ErrorPtr> Unlink(std::string provider)
{
    // The provider is taken by value because it is needed again after the wait, when a caller's
    // string could be gone.
    auto const state = s_state.Hold();
    auto const error = co_await APIRequest::Delete(LinkPath(provider), 2).SetActor(provider).DoError();
    if (error || !state.IsCurrent())
        co_return error;
    state->Guard.OnChanged();
    // This is a copy of the list. The change takes effect, in memory and on the disk, through
    // SetLinks.
    if (auto links = Links()) {
        std::erase_if(*links, [&](LinkedAccount const& link) { return IsSameProvider(link.Provider, provider); });
        SetLinks(std::move(*links));
    }
    OnProvidersChanged()();
    co_return nullptr;
}

Task<ErrorPtr> IsUserAvailable(std::string provider, std::string userId)
{
    if (!Session().IsValid())
        co_return Error::InvalidSession();
    if (Text::IsBlank(provider) || Text::IsBlank(userId))
        co_return Error::InvalidParameters();
    auto const path = "provider/" + UrlEncode(provider) + "/user/" + UrlEncode(userId) + "/mapping";
    auto const mapping = co_await APIRequest::Get(path, 2).SetActor(provider).Do<JsonValue>();
    // No error means that the account is free. A missing mapping gives that, as does any success
    // other than 200, while 200 means that someone has linked it. Other errors are passed on.
    if (mapping.HasError())
        co_return Api::Connection::IsMissing(*mapping.Error()) ? nullptr : mapping.Error();
    co_return mapping.StatusCode() == 200 ? Error::ProviderAlreadyLinked() : nullptr;
}

void SetAccounts(Accounts accounts)
{
    SetLinks(std::move(accounts));
    // Set before the event, so that listeners who ask IsSynced already get true.
    s_state->IsSynced = true;
    OnProvidersChanged()();
}

void Clear()
{
    // The key contains the session's user id, so the session must still be that of the user whose
    // list goes. If the stored list stayed, Links would load it again for the listeners.
    Services::Need<Storage::AppData>().Remove({StorageKey()});
    s_state.Reset();
    OnProvidersChanged()();
}

}

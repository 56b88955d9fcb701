#include "Lark/Api/Session.h"

#include <vector>

#include "Core/Log.h"
#include "Core/WaitAtMost.h"
#include "Core/UnhandledExceptions.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Api {

namespace {

constexpr char const* StoreKey = "LoginResponse";
constexpr char const* ForgettingKey = "owner/IsForgetting"; // Outlives the data that are cleared.
constexpr int LogOutPatience = 3000; // Milliseconds, for each of its two steps.

bool IsSessionRefused(Error const& error) { return Connection::IsUnauthorized(error) || Connection::IsRefused(error); }

Task<> WaitForAll(std::vector<Task<>> tasks)
{
    for (auto const& task : tasks) {
        try {
            co_await task;
        } catch (std::exception const&) {
            LogException("Session::LogOut"); // One that fails keeps nobody signed in.
        }
    }
}

}

// Unlike those of an event, these listeners answer with a task.
class Session::LogOutListeners final : public ListenerList {
public:
    uint64_t Add(LogOutRequested listener)
    {
        _listeners.emplace_back(++_lastId, std::move(listener));
        return _lastId;
    }
    void Remove(uint64_t id) override
    {
        std::erase_if(_listeners, [id](auto const& listener) { return listener.first == id; });
    }
    std::vector<Task<>> Call() const
    {
        std::vector<Task<>> tasks;
        for (auto const& [id, listener] : std::vector(_listeners))
            tasks.push_back(listener());
        return tasks;
    }

private:
    std::vector<std::pair<uint64_t, LogOutRequested>> _listeners;
    uint64_t _lastId = 0;
};

Session::Session(Storage::AppData& appData)
    : _appData(appData),
      _api(std::make_unique<AccountAPI>(*this)),
      _current(appData.Get<SessionData>(StoreKey)),
      _logOutRequested(std::make_shared<LogOutListeners>())
{
    _serverChanged = APIRequest::OnServerChanged().Add([this](ServerType) {
        if (_current.IsValid())
            Clear(); // A token is for the server that gave it.
        else
            PerUserBase::ReplaceAll(); // So is what was fetched without one.
    });
}

Session::~Session() = default;

SessionData const& Session::Data()
{
    if (_current.IsValid())
        return _current;
    _current = _appData.Get<SessionData>(StoreKey);
    if (_current.IsValid())
        OnAuthenticated(_current);
    return _current;
}

void Session::SetData(SessionData data)
{
    bool const isSameSession = _current.IsValid() == data.IsValid() && _current.UserId == data.UserId;
    if (!isSameSession && _current.IsValid()) {
        // Nobody is signed in while the former user is forgotten, which empties the application's data too.
        _current = {};
        _appData.Set({{StoreKey, _current}, {ForgettingKey, true}});
        PerUserBase::ReplaceAll();
        _appData.Remove({ForgettingKey});
    }
    _current = std::move(data);
    _appData.Set(StoreKey, _current);
    if (!isSameSession)
        OnAuthenticated(SessionData(_current)); // A listener may change it.
}

void Session::FinishForgetting()
{
    if (!_appData.Get<bool>(ForgettingKey))
        return;
    PerUserBase::ReplaceAll();
    _appData.Remove({ForgettingKey});
}

bool Session::IsCurrent(ServerType server) const { return APIRequest::GetServer() == server; }

Subscription Session::AddLogOutRequested(LogOutRequested listener)
{
    auto const id = _logOutRequested->Add(std::move(listener));
    return Subscription(_logOutRequested, id);
}

Task<Result<SessionData>> Session::Login(std::string account, std::string password)
{
    return FinishLogin(_api->Login(std::move(account), std::move(password)));
}
Task<Result<SessionData>> Session::Login(SessionProvider provider)
{
    return FinishLogin(_api->Login(std::move(provider)));
}

Task<Result<SessionData>> Session::FinishLogin(Task<Result<SessionData>> login)
{
    auto const server = APIRequest::GetServer();
    auto const result = co_await _signIn.Only(login);
    if (!IsCurrent(server))
        co_return Error::InvalidSession();
    SetData(result.HasError() ? SessionData() : result.Value());
    co_return result;
}

Task<ErrorPtr> Session::Register(
    std::string password, std::string firstName, std::string lastName, std::string email, RegistrationData data)
{
    return FinishRegistration(_api->Register(
        std::move(password), std::move(firstName), std::move(lastName), std::move(email), std::move(data)));
}
Task<ErrorPtr> Session::Register(SessionProvider provider, RegistrationData data)
{
    return FinishRegistration(_api->Register(std::move(provider), std::move(data)));
}

Task<ErrorPtr> Session::FinishRegistration(Task<Result<SessionData>> registration)
{
    auto const server = APIRequest::GetServer();
    auto const result = co_await registration;
    if (!IsCurrent(server))
        co_return Error::InvalidSession();
    if (!result.HasError())
        SetData(result.Value());
    co_return result.Error();
}

Task<ErrorPtr> Session::LogOut()
{
    int const number = SessionErrors::CurrentNumber();
    co_await WaitAtMost(LogOutPatience, WaitForAll(_logOutRequested->Call()));
    if (SessionErrors::CurrentNumber() != number)
        co_return nullptr; // It has ended meanwhile, and somebody else may have signed in.
    auto const loggingOut = _api->LogOut();
    co_await WaitAtMost(LogOutPatience, loggingOut);
    auto const error = loggingOut.IsCompleted() ? loggingOut.Value() : Error::RequestTimedOut();
    if (error)
        error->DebugLog("Session::LogOut: ");
    if (SessionErrors::CurrentNumber() == number)
        SetData({});
    co_return error;
}

void Session::Clear()
{
    _signIn.Cancel();
    SetData({});
}

Task<bool> Session::ValidateSession(bool isEndExpected)
{
    auto const token = _current.AccessToken;
    auto const result = co_await _api->ValidateSession();
    if (_current.AccessToken != token)
        co_return Data().IsValid(); // Somebody has signed in or out meanwhile.
    if (result.HasError() && IsSessionRefused(*result.Error())) {
        SetData({});
        if (!isEndExpected)
            OnRefused();
    } else if (!result.HasError() && result.Value().IsValid()) // A captive portal may answer anything with a 200.
        SetData(result.Value());
    co_return Data().IsValid();
}

Task<ErrorPtr> Session::TryAutoLogin()
{
    if (!Data().IsValid())
        co_return Error::InvalidSession();
    bool const isValid = co_await ValidateSession();
    if (!isValid) {
        auto const error = co_await LogOut();
        if (error)
            error->DebugLog("Session::TryAutoLogin: ");
        co_return Error::InvalidSession();
    }
    OnAuthenticated(SessionData(_current));
    co_return ErrorPtr();
}

Task<ErrorPtr> Session::ResetPassword(std::string email) { return _api->ResetPassword(std::move(email)); }
Task<ErrorPtr> Session::ChangePassword(std::string oldPassword, std::string newPassword)
{
    return _api->ChangePassword(std::move(oldPassword), std::move(newPassword));
}

}

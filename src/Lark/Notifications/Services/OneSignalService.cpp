#include "Lark/Notifications/Services/OneSignalService.h"

#include "Core/EnumNames.h"
#include "Core/Text.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Analytics/DeveloperLog.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/CurrentUser.h"

namespace Lark::Notifications {

namespace {

void Tell(std::string_view text) { Analytics::DeveloperLog::Write("OneSignal", text); }

// Environments share the service, but not their users.
std::string ExternalId(int64_t userId)
{
    auto const server = Api::APIRequest::GetServer();
    auto const id = std::to_string(userId);
    return server == ServerType::Production ? id : id + "_" + EnumText(server);
}

}

void OneSignalClient::Initialize(OneSignalSettings const& settings) { Tell("start " + settings.ApplicationId); }
void OneSignalClient::Login(std::string const& externalId) { Tell("login " + externalId); }
void OneSignalClient::Logout() { Tell("logout"); }
void OneSignalClient::AddEmail(std::string const&) { Tell("e-mail added"); }
void OneSignalClient::RemoveEmail(std::string const&) { Tell("e-mail removed"); }

OneSignalService::OneSignalService(Api::ISession& session, Shell::CurrentUser& currentUser,
    Analytics::CrashReport& crashReport, OneSignalSettings settings, std::unique_ptr<OneSignalClient> client)
    : _session(session),
      _currentUser(currentUser),
      _crashReport(crashReport),
      _settings(std::move(settings)),
      _client(std::move(client))
{
    OnAuthenticated(session.Data());
    _subscriptions += session.OnAuthenticated.Add([this](Api::SessionData const& data) { OnAuthenticated(data); });
    _subscriptions += currentUser.OnRefresh.Add([this](Api::UserObjectPtr const& user) { OnUserRefreshed(user); });
}

bool OneSignalService::Try(std::function<void()> const& call) const
{
    try {
        call();
        return true;
    } catch (...) {
        _crashReport.LogException(std::current_exception());
        return false;
    }
}

bool OneSignalService::TryInitialize()
{
    if (!_isInitialized)
        _isInitialized = Try([this] { _client->Initialize(_settings); });
    return _isInitialized;
}

void OneSignalService::OnAuthenticated(Api::SessionData const& data)
{
    if (TryInitialize() && data.IsValid())
        OnUserRefreshed(_currentUser.User());
}

void OneSignalService::LogOut()
{
    if (!_lastUserId.empty())
        Try([this] { _client->Logout(); });
    _lastUserId.clear();
    _lastEmail.clear();
}

void OneSignalService::OnUserRefreshed(Api::UserObjectPtr const& user)
{
    auto const& session = _session.Data();
    if (!TryInitialize() || !session.IsValid() || !user || user->UserId != session.UserId)
        return;
    if (TryToLogin(ExternalId(user->UserId)))
        TrySetEmail(user->Email);
}

// True when the user is logged in there now.
bool OneSignalService::TryToLogin(std::string const& userId)
{
    if (_lastUserId == userId)
        return true;
    _lastEmail.clear(); // That of the former one.
    bool const hasLoggedIn = Try([&] {
        if (!_lastUserId.empty())
            _client->Logout();
        _client->Login(userId);
    });
    _lastUserId = hasLoggedIn ? userId : std::string();
    return hasLoggedIn;
}

void OneSignalService::TrySetEmail(std::string const& email)
{
    if (Text::IsBlank(email) || _lastEmail == email)
        return;
    bool const isSet = Try([&] {
        if (!_lastEmail.empty())
            _client->RemoveEmail(_lastEmail);
        _client->AddEmail(email);
    });
    _lastEmail = isSet ? email : std::string();
}

void OneSignalService::RemoveEmail(std::string const& email)
{
    if (!_lastUserId.empty())
        Try([&] { _client->RemoveEmail(email); });
    _lastEmail.clear(); // An account that stays gets it again.
}

}

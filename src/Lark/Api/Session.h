#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Core/Latest.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/AccountAPI.h"
#include "Lark/Api/Model/SessionData.h"
#include "Lark/Base/ServerType.h"
#include "Lark/Base/Services.h"

namespace Lark::Storage {
class AppData;
}

namespace Lark::Api {

// The signed-in state of the application.
class ISession : public IAppService {
public:
    using LogOutRequested = std::function<Task<>()>;

    // Loads the stored record if there is none in memory, and raises OnAuthenticated for it.
    virtual SessionData const& Data() = 0;

    // Raised on sign-in, on a change of user, and on sign-out with an empty record. Every PerUser has forgotten the
    // former user by then.
    Event<SessionData const&> OnAuthenticated;
    // Called before the session ends, while its token is still good. The sign-out waits for all of them.
    virtual Subscription AddLogOutRequested(LogOutRequested listener) = 0;

    // After a failed sign-in nobody is signed in.
    virtual Task<Result<SessionData>> Login(std::string account, std::string password) = 0;
    // Status 404 means that the identity has no account yet.
    virtual Task<Result<SessionData>> Login(SessionProvider provider) = 0;
    // After a failed registration the session is as it was.
    virtual Task<ErrorPtr> Register(std::string password, std::string firstName, std::string lastName,
        std::string email, RegistrationData data) = 0;
    virtual Task<ErrorPtr> Register(SessionProvider provider, RegistrationData data) = 0;
    // Ends the local session regardless of the server's response.
    virtual Task<ErrorPtr> LogOut() = 0;
    virtual void Clear() = 0; // Without telling the server. Ends a sign-in that is under way, too.
};

// Stores the session in the application's data, so that it survives a restart.
class Session final : public ISession, public Trackable {
public:
    explicit Session(Storage::AppData& appData);
    ~Session() override;

    SessionData const& Data() override;
    Subscription AddLogOutRequested(LogOutRequested listener) override;

    Task<Result<SessionData>> Login(std::string account, std::string password) override;
    Task<Result<SessionData>> Login(SessionProvider provider) override;
    Task<ErrorPtr> Register(std::string password, std::string firstName, std::string lastName, std::string email,
        RegistrationData data) override;
    Task<ErrorPtr> Register(SessionProvider provider, RegistrationData data) override;
    Task<ErrorPtr> LogOut() override;
    void Clear() override;

    // Forgets the former user if Lark ended while it did. Call once all services have started.
    void FinishForgetting();

    // Asks the server whether the stored session is still valid. Keeps it if the server can't be reached.
    Task<ErrorPtr> TryAutoLogin();
    Task<bool> ValidateSession(bool isEndExpected = false);
    // The server has ended the session, and the golfer doesn't know why: the password was changed on another phone, say.
    Event<> OnRefused;
    Task<ErrorPtr> ResetPassword(std::string email);
    Task<ErrorPtr> ChangePassword(std::string oldPassword, std::string newPassword);

private:
    class LogOutListeners;

    void SetData(SessionData data);
    // True while that environment is still the one in use.
    bool IsCurrent(ServerType server) const;
    Task<Result<SessionData>> FinishLogin(Task<Result<SessionData>> login);
    Task<ErrorPtr> FinishRegistration(Task<Result<SessionData>> registration);

    Storage::AppData& _appData;
    std::unique_ptr<IAccountAPI> _api;
    SessionData _current;
    std::shared_ptr<LogOutListeners> _logOutRequested;
    Subscription _serverChanged;
    Latest _signIn; // The golfer may go back and sign in as somebody else before an answer comes.
};

}

/*
 * Declares the account calls behind an interface, so that their user doesn't depend on how they
 * are sent, and the implementation that sends them through APIRequest. Calls that open or check a
 * session yield its data; the others yield an error that is null on success.
 */
#pragma once

#include <cstdint>
#include <string>

#include "Core/DateTime.h"
#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Api/Model/SessionData.h"
#include "Lark/Base/Gender.h"

namespace Lark::Api {

// A declaration is enough, as only a reference is kept here.
class ISession;

// The registration data common to all ways of signing in.
struct RegistrationData {
    std::string Hcp; // As the server reads it: "-18.5" is a handicap of 18.5. Empty when unknown.
    int64_t CountryId = 0;
    int64_t StateId = 0;
    // The type is qualified because the member of the same name hides it inside the struct.
    Lark::Gender Gender = Lark::Gender::unknown;
    // Only the date is sent, without the time.
    DateTime Birthday;
    std::string ClubId; // Empty for no club.
};

// The account calls of the core API. Only the session makes them.
class IAccountAPI {
public:
    virtual ~IAccountAPI() = default;

    virtual Task<Result<SessionData>> Login(std::string account, std::string password) = 0;
    virtual Task<Result<SessionData>> Login(SessionProvider provider) = 0;
    // Succeeds without a request when the session isn't valid.
    virtual Task<ErrorPtr> LogOut() = 0;
    virtual Task<Result<SessionData>> Register(std::string password, std::string firstName, std::string lastName,
        std::string email, RegistrationData data) = 0;
    // An invalid provider gives InvalidParameters without a request.
    virtual Task<Result<SessionData>> Register(SessionProvider provider, RegistrationData data) = 0;
    virtual Task<Result<SessionData>> ValidateSession() = 0;
    virtual Task<ErrorPtr> ResetPassword(std::string email) = 0;
    virtual Task<ErrorPtr> ChangePassword(std::string oldPassword, std::string newPassword) = 0;
};

class AccountAPI final : public IAccountAPI {
public:
    explicit AccountAPI(ISession& session) : _session(session) {}

    Task<Result<SessionData>> Login(std::string account, std::string password) override;
    Task<Result<SessionData>> Login(SessionProvider provider) override;
    Task<ErrorPtr> LogOut() override;
    Task<Result<SessionData>> Register(std::string password, std::string firstName, std::string lastName,
        std::string email, RegistrationData data) override;
    Task<Result<SessionData>> Register(SessionProvider provider, RegistrationData data) override;
    Task<Result<SessionData>> ValidateSession() override;
    Task<ErrorPtr> ResetPassword(std::string email) override;
    Task<ErrorPtr> ChangePassword(std::string oldPassword, std::string newPassword) override;

private:
    // Not owned, so the session has to outlive this object. LogOut reads it to see whether there
    // is anything to end.
    ISession& _session;
};

}

#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Core/Error.h"
#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Base/Services.h"

namespace Lark::Api {

struct Identity;

struct GoogleSignInInfo {
    std::string UserId;
    std::string IdToken; // A secret: passed on, never logged.
    std::string Email;
    std::string GivenName;
    std::string FamilyName;
    std::string Platform;

    bool IsValid() const { return !IdToken.empty(); }
};

// Signs in with Google. Lark's own server isn't involved.
class IGoogleService : public IAppService {
public:
    using SuccessHandler = std::function<void(GoogleSignInInfo const&)>;
    using ErrorHandler = std::function<void(ErrorPtr)>;

    virtual void Init(std::string const& webClientId) = 0;
    virtual bool IsSignInSupported() const = 0;
    virtual GoogleSignInInfo const& SignInInfo() const = 0; // Of the last sign-in.

    // Calls one of the two callbacks later. If the user cancels, the error is Error::GoogleSignInCanceled().
    virtual void SignIn(SuccessHandler onSuccess, ErrorHandler onError) = 0;
    virtual void SignOut() = 0;
    virtual void DisconnectSignIn() = 0; // Also revokes the application's access.
};

namespace GoogleServiceFactory {

std::shared_ptr<IGoogleService> Create();

}

}

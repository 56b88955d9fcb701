/*
 * Offers Google sign-in by way of the local identity provider. SignIn starts a coroutine that
 * fetches an identity, keeps it as the latest sign-in and reports through one of the two
 * callbacks. Errors are first translated into those that callers of the Google interface expect.
 */
#include "Lark/Api/GoogleService.h"

#include "Lark/Api/LocalIdentityProvider.h"

namespace Lark::Api {

namespace {

// For machines without Google's own kit: the local server plays Google.
class LocalGoogleService final : public IGoogleService, public Trackable {
public:
    void Init(std::string const&) override {}
    bool IsSignInSupported() const override { return LocalIdentityProvider::IsSupported(); }
    GoogleSignInInfo const& SignInInfo() const override { return _info; }

    void SignIn(SuccessHandler onSuccess, ErrorHandler onError) override
    {
        if (IsSignInSupported())
            Run(std::move(onSuccess), std::move(onError));
        else if (onError)
            onError(Error::ServiceNotSupportedOnThisPlatform());
    }
    // Signing out and disconnecting come to the same here: the kept account is dropped, and
    // SignInInfo becomes invalid because its token is empty.
    void SignOut() override { _info = {}; }
    void DisconnectSignIn() override { _info = {}; }

private:
    static ErrorPtr ToSignInError(ErrorPtr const& original)
    {
        auto const& error = *original;
        if (error.IsNetworkError())
            return original; // Without a connection, nothing is wrong with the account.
        // The provider's status for a cancelled sign-in becomes the error that the interface
        // promises, so callers can tell it from a real failure.
        if (error.Code == LocalIdentityProvider::Cancelled)
            return Error::GoogleSignInCanceled()->SetMessage(error.Message);
        // The provider's code survives only in the source text: code 7 gives
        // "NativeGoogleSignIn::Code:7".
        return Error::GoogleSignInUnknownError()
            ->SetMessage(error.Message)
            ->SetSource("NativeGoogleSignIn::Code:" + std::to_string(error.Code));
    }

    Task<> Run(SuccessHandler onSuccess, ErrorHandler onError)
    {
        auto const identity = co_await LocalIdentityProvider::SignIn("google");
        if (identity.HasError()) {
            if (onError)
                onError(ToSignInError(identity.Error()));
            co_return;
        }
        auto const& user = identity.Value();
        // Stored before the callback runs, so SignInInfo already shows the new account there. The
        // callback gets a copy, which stays intact even if it signs out at once.
        _info = {user.User, user.Token, user.Email, user.FirstName, user.LastName, "android"};
        if (onSuccess)
            onSuccess(GoogleSignInInfo(_info));
    }

    GoogleSignInInfo _info;
};

}

std::shared_ptr<IGoogleService> GoogleServiceFactory::Create() { return std::make_shared<LocalGoogleService>(); }

}

/*
 * Turns the collected answers and the form's login data into one registration call, through the
 * external provider or by email, and reports the outcome as an error pointer that is null on
 * success. A conflict is tried again as a login with the same credentials. The picture goes up
 * only once that has succeeded.
 */
#include "Lark/Account/Screens/Registration/RegistrationProgress.h"

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Registration/RegisterView.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Media/Screens/UserPhotoSelector.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"

namespace Lark::Account {

Task<ErrorPtr> RegistrationProgress::Register(std::string handicap, RegisterView const& registerView)
{
    // A copy, because this coroutine waits several times and the view's data may change in
    // between.
    auto const account = registerView.RegistrationData;
    // Unanswered questions go out as 0, an empty club id or a default date. The handicap is the
    // parameter, not the Handicap member.
    Api::RegistrationData const data{
        .Hcp = Handicaps::Handicap::UserToServerString(handicap),
        .CountryId = SelectedCountry ? SelectedCountry->CountryId : 0,
        .StateId = SelectedState ? SelectedState->StateId : 0,
        .Gender = Gender,
        .Birthday = BirthDate.value_or(DateTime()),
        .ClubId = SelectedClub ? SelectedClub->ClubId : "",
    };
    auto& session = Services::Need<Api::ISession>();
    Shell::LoadingIndicator::Scope const loading({.PreventInput = true});
    Log::Info("OnClick_Register::OnClick_Register: via "
        + (account.SessionProvider.IsValid() ? "provider: " + account.SessionProvider.Name : "Lark "));
    bool const hasProvider = account.SessionProvider.IsValid();
    auto error = hasProvider
        ? co_await session.Register(account.SessionProvider, data)
        : co_await session.Register(account.Password, account.FirstName, account.LastName, account.Email, data);
    constexpr int Conflict = 409;
    // Suppose the first try made the account but its answer was lost: the second gets 409, the
    // login succeeds and the error is dropped. If the login fails too, the caller gets the
    // conflict, not the login's error.
    if (error
        && Api::Connection::StatusOf(*error)
            == Conflict) { // Perhaps with what an earlier try has made, whose answer got lost.
        auto const login = co_await (
            hasProvider ? session.Login(account.SessionProvider) : session.Login(account.Email, account.Password));
        if (!login.HasError())
            error = nullptr;
    }
    // Not awaited, so a failed upload leaves the registration a success.
    if (!error && Picture)
        TaskUtils::Forget(Media::UserPhotoSelector::UploadAsset(Api::AssetType::Avatar, Picture));
    co_return error;
}

void RegistrationProgress::Clear()
{
    SelectedCountry.reset();
    SelectedState.reset();
    SelectedClub.reset();
    Handicap.clear();
    BirthDate.reset();
    Picture.reset();
}

}

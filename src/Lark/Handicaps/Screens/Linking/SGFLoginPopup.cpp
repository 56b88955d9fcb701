/*
 * Collects a golf id in two parts and a password, checks them on the device and passes them as one
 * token to the shared login. Setup, the error text and the way to the confirmation come from the
 * base sheet.
 */
#include "Lark/Handicaps/Screens/Linking/SGFLoginPopup.h"

#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Handicaps/Model/AuthTokens.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Linking/SGFLoginPartValidator.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void SGFLoginPopup::Open(std::string const& fromView)
{
    OpenOverlay<SGFLoginPopup>("UI/Overlays/SGFLoginPopup")->Setup(fromView);
}

void SGFLoginPopup::Reset()
{
    // The base empties the password and hides the error; the two parts are known only here.
    LoginSheet::Reset();
    _userNamePrefix->Reset();
    _userNameSuffix->Reset();
}

Task<> SGFLoginPopup::OnClick_Login()
{
    // Setup made this check too, but the session may have changed while the sheet was open.
    if (!Whs().Manager.Current())
        co_return ShowFailure(Error::WHSServiceError());
    if (!_userNamePrefix->IsValid() || !_userNameSuffix->IsValid() || _password->Text().empty())
        co_return ShowFailure(Error::WHSInvalidCredentials()->SetActor("sgf"));
    // "123456" and "789" give "123456-789". The token lives in this coroutine until Login has
    // finished, so the reference passed on stays valid.
    SGFAuthToken const token(_userNamePrefix->Value() + '-' + _userNameSuffix->Value(), _password->Text());
    co_await Login(token, "/whs/confirmaccount", "SGFLoginPopup");
}

MemberTable const& SGFLoginPopup::Members()
{
    static auto const table = MemberTable::Of<SGFLoginPopup, LoginSheet>({
        Field<&SGFLoginPopup::_userNamePrefix>(),
        Field<&SGFLoginPopup::_userNameSuffix>(),
        Handler<&SGFLoginPopup::OnClick_Login>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<SGFLoginPopup>("SGFLoginPopup");

}

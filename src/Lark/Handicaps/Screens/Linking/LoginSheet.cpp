/*
 * Runs the part of a login that the federations' sheets share: it prepares the sheet, links the
 * account with a given token, and then moves on or shows the error. A derived sheet calls Setup
 * after opening and Login with its own token. The origin kept by Setup is added to the
 * confirmation route.
 */
#include "Lark/Handicaps/Screens/Linking/LoginSheet.h"

#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Stage/Text/Label.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void LoginSheet::Setup(std::string const& fromView)
{
    // Without a current provider session the sheet is released before it is shown.
    if (!Whs().Manager.Current())
        return PoolingSystem::Release(this);
    // This is a virtual call, so a derived sheet empties its own fields too.
    Reset();
    _from = fromView;
    SlideIn();
}

void LoginSheet::Reset()
{
    _password->Clear();
    _errorText->GetNode()->SetActive(false);
}

Task<> LoginSheet::Login(IProviderAuthToken const& token, std::string confirmRoute, std::string source)
{
    Shell::LoadingIndicator::Scope const loading(BlockingWait);
    _errorText->GetNode()->SetActive(false);
    auto const error = co_await _login.Only(LinkAccount(token, /*forceOverride=*/true));
    if (error) {
        ReportError(error, source);
        ShowFailure(error);
        co_return;
    }
    Shell::Router::Next(WithOrigin(confirmRoute, _from));
    OnClick_Close();
}

void LoginSheet::ShowFailure(ErrorPtr const& error)
{
    // For invalid parameters the text is set but stays hidden.
    _errorText->GetNode()->SetActive(!error->CompareTo(Error::InvalidParameters()));
    _errorText->SetText(Texts::ScriptLocalization::FormatMessage(error, /*includeExtraInfo=*/false));
}

MemberTable const& LoginSheet::Members()
{
    static auto const table = MemberTable::Of<LoginSheet, HandicapSheet>({
        Field<&LoginSheet::_password>(),
        Field<&LoginSheet::_errorText>(),
    });
    return table;
}

}

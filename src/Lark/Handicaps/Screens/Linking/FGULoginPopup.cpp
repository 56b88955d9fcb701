#include "Lark/Handicaps/Screens/Linking/FGULoginPopup.h"

#include "Core/Text.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Input/InputFieldWrapper.h"
#include "Lark/Handicaps/Model/AuthTokens.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void FGULoginPopup::Open(std::string const& fromView)
{
    OpenOverlay<FGULoginPopup>("UI/Overlays/FGULoginPopup")->Setup(fromView);
}

void FGULoginPopup::Reset()
{
    LoginSheet::Reset();
    _userName->Clear();
}

Task<> FGULoginPopup::OnClick_GolfIDLogin()
{
    if (Text::IsBlank(_userName->Text()) || Text::IsBlank(_password->Text()) || !Shell::SignedInUser()
        || Whs().Manager.ProviderType() != WHSProvider::UHS) {
        auto const error = Error::WHSInvalidCredentials()->SetActor("uhs");
        ReportError(error, "FGULoginPopup");
        ShowFailure(error);
        co_return;
    }
    FGUAuthToken const token(_userName->Text(), _password->Text());
    auto const route = std::string("/whs/confirmaccount/login/") + WHSService::FGUGolferID;
    co_await Login(token, route, "FGULoginPopup");
}

MemberTable const& FGULoginPopup::Members()
{
    static auto const table = MemberTable::Of<FGULoginPopup, LoginSheet>({
        Field<&FGULoginPopup::_userName>(),
        Handler<&FGULoginPopup::OnClick_GolfIDLogin>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FGULoginPopup>("FGULoginPopup");

}

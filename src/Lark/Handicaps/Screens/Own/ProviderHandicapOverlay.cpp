#include "Lark/Handicaps/Screens/Own/ProviderHandicapOverlay.h"

#include <string>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Links.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Services.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Own/HandicapInput.h"
#include "Lark/Handicaps/Screens/Rounds/WHSRoundInfo.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Results/Services/UserGameStatsAPI.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

namespace {

// Empty for federations whose rounds Lark explains itself.
std::string InfoUrl()
{
    auto const& settings = Services::Need<Settings::AppSettingsService>();
    switch (Whs().Manager.ProviderType()) {
    case WHSProvider::RFEG:
        return settings.GetString("RFEG_WHSInfoUrl", "https://www.rfeg.example/handicap");
    case WHSProvider::GSI:
        return settings.GetString("GSI_WHSInfoUrl", "https://www.gsi.example");
    case WHSProvider::DGU:
        return settings.GetString("DGU_WHSInfoUrl", "https://www.dgu.example");
    default:
        return {};
    }
}

}

void ProviderHandicapOverlay::Open()
{
    auto const overlay = OpenOverlay<ProviderHandicapOverlay>("UI/Overlays/ProviderHandicapOverlay");
    overlay->_opensProvider = false;
    overlay->_federation->SetText(FederationName());
    overlay->ShowState();
    TaskUtils::Forget(overlay->SetupHandicapRoundsButton());
    overlay->SlideIn();
}

void ProviderHandicapOverlay::OnClosed()
{
    _hcpInput->KeepTyped();
    if (_opensProvider)
        Whs().OpenProvider();
}

void ProviderHandicapOverlay::ShowState()
{
    bool const isLinked = Whs().Manager.IsLoggedIn();
    _hcpInput->Setup([this] { ShowKeypad(false); });
    _editButton->SetInteractable(!isLinked);
    for (auto const& element : _unlinkedElements)
        element->SetActive(!isLinked);
    for (auto const& element : _syncElements)
        element->SetActive(isLinked);
    ShowKeypad(false);
}

void ProviderHandicapOverlay::ShowKeypad(bool isShown)
{
    _keyboardContent->SetActive(isShown);
    _actions->SetActive(!isShown);
}

Task<> ProviderHandicapOverlay::SetupHandicapRoundsButton()
{
    auto const enable = [this](bool isEnabled) {
        _viewHcpRoundsButton->SetInteractable(isEnabled);
        _viewHcpRoundsButton->GetComponent<CanvasGroup>()->SetAlpha(isEnabled ? 1 : 0.5f);
    };
    enable(false);
    Results::UserGameStatsAPI const api(Services::Need<Api::ISession>());
    auto const stats = co_await _load.Only(api.UserGameStats(Shell::SignedInUserId()));
    enable(!stats.HasError() && stats.Value().HCPRoundsPlayed != 0);
}

void ProviderHandicapOverlay::OnClick_EditHcp()
{
    _hcpInput->Select();
    ShowKeypad(true);
}

void ProviderHandicapOverlay::OnClick_Info() { ShowInfo("WHSInfoTile", "WHSInfoContent"); }

void ProviderHandicapOverlay::OnClick_HandicapRoundInfo()
{
    if (auto const url = InfoUrl(); !url.empty())
        Device::Links::Get().Open(url);
    else
        WHSRoundInfo::Open();
}

void ProviderHandicapOverlay::OnClick_LinkProvider()
{
    _opensProvider = true;
    OnClick_Close();
}

Task<> ProviderHandicapOverlay::OnClick_Logout()
{
    auto const error = co_await Whs().Manager.Logout();
    ShowError(error, "ProviderHandicapOverlay::OnClick_Logout");
    ShowState();
}

void ProviderHandicapOverlay::OnClick_ViewHCPRounds()
{
    Shell::Router::Next(Format::Text("/profile/{0}/playedrounds/Hcp", Shell::SignedInUserId()));
    InstantClose();
}

MemberTable const& ProviderHandicapOverlay::Members()
{
    static auto const table = MemberTable::Of<ProviderHandicapOverlay, HandicapSheet>({
        Field<&ProviderHandicapOverlay::_federation>(),
        Field<&ProviderHandicapOverlay::_hcpInput>(),
        Field<&ProviderHandicapOverlay::_editButton>(),
        Field<&ProviderHandicapOverlay::_keyboardContent>(),
        Field<&ProviderHandicapOverlay::_actions>(),
        Field<&ProviderHandicapOverlay::_unlinkedElements>(),
        Field<&ProviderHandicapOverlay::_syncElements>(),
        Field<&ProviderHandicapOverlay::_viewHcpRoundsButton>(),
        Handler<&ProviderHandicapOverlay::ShowState>(),
        Handler<&ProviderHandicapOverlay::OnClick_EditHcp>(),
        Handler<&ProviderHandicapOverlay::OnClick_Info>(),
        Handler<&ProviderHandicapOverlay::OnClick_HandicapRoundInfo>(),
        Handler<&ProviderHandicapOverlay::OnClick_LinkProvider>(),
        Handler<&ProviderHandicapOverlay::OnClick_Logout>(),
        Handler<&ProviderHandicapOverlay::OnClick_ViewHCPRounds>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ProviderHandicapOverlay>("ProviderHandicapOverlay");

}

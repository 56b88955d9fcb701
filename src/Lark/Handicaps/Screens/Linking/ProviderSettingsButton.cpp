/*
 * Shows a settings row with the handicap and one button that logs in or out, depending on the
 * manager's state. Init sets the row's label, and Setup derives everything else from the manager,
 * so it can be repeated at any time. The manager's events call Setup again, which keeps the row
 * current while the settings are open.
 */
#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Account/Screens/Settings/ISettingsRow.h"
#include "Lark/Handicaps/Model/WHSProvider.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Own/HandicapOverlay.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Settings/UserSettingsConfig.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Stage/Component.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

// The row of the settings that links and unlinks the federation's account.
class ProviderSettingsButton final : public Component, public Account::ISettingsRow {
public:
    static MemberTable const& Members();

    void Init(Settings::SettingConfig const& config) override;

private:
    void OnCreate() override;
    void Setup();
    Task<> OnClick_Button();

    Handle<Label> _label;
    Handle<Label> _hcpText;
    Handle<Label> _buttonLabel;
    Subscriptions _subscriptions;
};

// The four events share one handler, since Setup reads the whole state afresh and needn't know
// what changed.
void ProviderSettingsButton::OnCreate()
{
    auto& manager = Whs().Manager;
    for (auto const event :
        {&manager.OnLoggedIn, &manager.OnLoggedOut, &manager.OnProviderDataChanged, &manager.OnProviderChange})
        _subscriptions += event->Add([this] { Setup(); });
}

void ProviderSettingsButton::Init(Settings::SettingConfig const& config)
{
    _label->SetTerm(config.LabelTerm);
    Setup();
}

void ProviderSettingsButton::Setup()
{
    // The subscriptions are made on creation and not in Init, so events can also arrive while the
    // row has no parent.
    if (!GetNode()->Parent()) // It waits in the pool.
        return;
    auto const& manager = Whs().Manager;
    // For RFEG a current session isn't enough or needed here: the row follows HasActiveProvider
    // instead.
    GetNode()->SetActive(
        manager.ProviderType() == WHSProvider::RFEG ? HasActiveProvider() : manager.Current() != nullptr);
    // A handicap of 12.4 reads "(HCP: 12.4)". Without a login or a numeric handicap the text is
    // emptied, which also clears an old value.
    _hcpText->SetText(manager.IsLoggedIn() && manager.HcpFloat() ? "(HCP: " + manager.Hcp() + ")" : "");
    _buttonLabel->SetTerm(manager.IsLoggedIn() ? "AccountView_Logout" : "AccountView_Login");
}

Task<> ProviderSettingsButton::OnClick_Button()
{
    if (!Whs().Manager.IsLoggedIn())
        co_return Whs().OpenProviderLogin(WHSService::RoutingIdentifierUserSettings, HandicapOverlay::Open);
    Shell::LoadingIndicator::Scope const loading(BlockingWait);
    // The row isn't refreshed here, because it listens to OnLoggedOut.
    auto const error = co_await Whs().Manager.Logout();
    ShowError(error, "ProviderSettingsButton::OnLogoutClick");
}

MemberTable const& ProviderSettingsButton::Members()
{
    static auto const table = MemberTable::Of<ProviderSettingsButton>({
        Field<&ProviderSettingsButton::_label>(),
        Field<&ProviderSettingsButton::_hcpText>(),
        Field<&ProviderSettingsButton::_buttonLabel>(),
        Handler<&ProviderSettingsButton::OnClick_Button>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ProviderSettingsButton>("ProviderSettingsButton");

}

/*
 * Shows the handicap in the settings and lets the user type a new one. The base class holds it as
 * a server string, and the label shows a readable form of it. A tap opens the keyboard, which
 * keeps _hcpInput up to date; closing it parses that text, stores it through SetValue and has
 * OnEditCompleted write the number. A login, a logout or a refresh of the user runs UpdateUI,
 * which sets the lock and reloads the profile's value.
 */
#include <string>
#include <utility>

#include "Core/Event.h"
#include "Core/Variant.h"
#include "Lark/Account/Screens/Settings/UISettingsInput.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Input/Pickers/HcpInputKeyboard.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Screens/Own/HandicapInput.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Texts::ScriptLocalization::Get;

// The handicap among the settings. It is locked while a federation keeps it.
class UISettingsHCPInput final : public Account::UISettingsInput<std::string> {
public:
    static MemberTable const& Members();

    using SettingsInputBase::Init;
    void Init(Settings::SettingConfig const& config) override;
    void SetValue(std::string const& value, bool isInitial) override;
    void OnEditCompleted(bool patchUser) override;

private:
    void OnUserRefresh() override { UpdateUI(); }
    void UpdateUI();
    void OnClick_Edit();
    void OnKeyboardClosed();

    Handle<Label> _input;
    Handle<Node> _arrow;
    std::string _hcpInput; // What is being typed.
    Subscription _loggedIn;
    Subscription _loggedOut;
};

void UISettingsHCPInput::Init(Settings::SettingConfig const& config)
{
    UISettingsInput::Init(config);
    // Each event has a single member for its subscription, so a second Init assigns over it
    // instead of piling up handlers.
    _loggedIn = Whs().Manager.OnLoggedIn.Add([this] { UpdateUI(); });
    _loggedOut = Whs().Manager.OnLoggedOut.Add([this] { UpdateUI(); });
    UpdateUI();
}

void UISettingsHCPInput::UpdateUI()
{
    // OnClick_Edit and OnEditCompleted both rely on this flag, so it is renewed with each login,
    // logout and refresh.
    _disabled = Whs().Manager.IsHcpOfficial();
    _arrow->SetActive(!_disabled);
    // Without a user the label keeps its last text.
    if (auto const user = CurrentUser().User())
        SetValue(Handicap(user->Hcp, /*isPlayingHcp=*/false).ToServerString(), /*isInitial=*/true);
}

void UISettingsHCPInput::SetValue(std::string const& value, bool isInitial)
{
    UISettingsInput::SetValue(value, isInitial);
    _input->SetText(Handicap::ServerToUserString(value));
}

void UISettingsHCPInput::OnClick_Edit()
{
    if (_disabled) {
        Shell::PopupManager::Ok(Get("SettingsView_73_1"), Get("SettingsView_73_2"), Get("SettingsView_73_3"));
        return;
    }
    // Otherwise a keyboard closed without typing would hand over the text of the previous time.
    _hcpInput.clear();
    Controls::HcpInputKeyboard::Show(
        _input->Text(), [this](std::string const& text) { _hcpInput = text; }, [this] { OnKeyboardClosed(); });
}

void UISettingsHCPInput::OnKeyboardClosed()
{
    // Text that can't be read as a handicap is dropped, and the old value stays.
    if (auto const typed = HandicapInput::Read(_hcpInput)) {
        SetValue(typed->ToServerString(), /*isInitial=*/false);
        OnEditCompleted(/*patchUser=*/false);
    }
}

void UISettingsHCPInput::OnEditCompleted(bool patchUser)
{
    // The exchange comes first, so the flag is cleared even when the field is locked: such an edit
    // is dropped and not written later. A second call without a new edit writes nothing.
    if (std::exchange(_isDirty, false) && !_disabled)
        Write(Variant(double(Handicap::FromServerString(_value).Value)), patchUser);
}

MemberTable const& UISettingsHCPInput::Members()
{
    static auto const table = MemberTable::Of<UISettingsHCPInput, SettingsInputBase>({
        Field<&UISettingsHCPInput::_input>(),
        Field<&UISettingsHCPInput::_arrow>(),
        Handler<&UISettingsHCPInput::OnClick_Edit>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<UISettingsHCPInput>("UISettingsHCPInput");

}

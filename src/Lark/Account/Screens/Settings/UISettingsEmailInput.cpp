#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Account/Screens/Settings/UISettingsTextInput.h"
#include "Lark/Account/Screens/VerifyEmailView.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/WhileSignedIn.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

// The user's e-mail address. The server checks a new one before it is taken over.
class UISettingsEmailInput final : public UISettingsTextInput {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UISettingsEmailInput, UISettingsTextInput>({
            Field<&UISettingsEmailInput::_buttons>(),
            Handler<&UISettingsEmailInput::OnClick_Verify>(),
        });
        return table;
    }

    using UISettingsTextInput::Init;
    void Init(Settings::SettingConfig const& config) override
    {
        UISettingsTextInput::Init(config);
        _confirmed.clear();
        RefreshView();
    }

private:
    void OnUserRefresh() override
    {
        if (!_validation.IsWaiting())
            UISettingsTextInput::OnUserRefresh();
        RefreshView();
    }

    void RefreshView()
    {
        auto const user = CurrentUser().User();
        _buttons->SetActive(user && !user->IsEmailVerified);
    }

    void OnEndEdit(std::string text) override
    {
        if (text == _value || Text::IsBlank(text))
            SetValue(_value, /*isInitial=*/false);
        else
            _check = Validate(std::move(text));
    }

    // Nobody leaves the page before it is known whether the address is taken. One that was refused has gone.
    Task<bool> CheckEdit() override { return _validation.IsWaiting() ? _check : Task<bool>::FromValue(true); }

    Task<bool> Validate(std::string email)
    {
        Shell::LoadingIndicator::Scope const loading;
        auto const error = co_await _validation.Only(
            Shell::WhileSignedIn(Services::Need<Api::UserAPI>().ValidateEmail(email, /*strict=*/true)));
        Shell::PopupManager::Error(error);
        if (auto const user = CurrentUser().User(); user && user->IsEmailVerified)
            _confirmed = user->Email;
        UISettingsTextInput::OnEndEdit(error ? _value : email);
        if (!error) {
            bool const isConfirmed = email == _confirmed; // A change that is taken back.
            (void)co_await CurrentUser().SetSetting("IsEmailVerified", isConfirmed, /*patchUser=*/false);
            RefreshView();
            if (!isConfirmed)
                OnClick_Verify(); // It says with which address the golfer logs in until then.
        }
        co_return !error;
    }

    void OnClick_Verify()
    {
        VerifyEmailView::TryOpen([this] { OnUserRefresh(); });
    }

    Handle<Stage::Node> _buttons; // While the address isn't confirmed.
    std::string _confirmed; // The last address that was, when it was changed on this page.
    Latest _validation; // Goes on when the page closes.
    Task<bool> _check = Task<bool>::FromValue(true);
};

static auto const Registered = Stage::ComponentType::Add<UISettingsEmailInput>("UISettingsEmailInput");

}

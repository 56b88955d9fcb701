#pragma once

#include "Lark/Account/Screens/Settings/UISettingsInput.h"

namespace Lark::Stage {

class InputField;

}

namespace Lark::Account {

// A text of the user's record, taken over when the editing ends.
class UISettingsTextInput : public UISettingsInput<std::string> {
public:
    static MemberTable const& Members();

    using UISettingsInput::Init;
    void Init(Settings::SettingConfig const& config) override;
    void SetValue(std::string const& value, bool isInitial) override;

protected:
    void OnUserRefresh() override;
    virtual void OnEndEdit(std::string text);

private:
    Handle<Stage::InputField> _inputField;
    bool _valueRequired = false;
};

}

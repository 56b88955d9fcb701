#pragma once

#include <string>
#include <string_view>

#include "Core/Event.h"
#include "Lark/Account/Screens/Settings/ISettingsRow.h"
#include "Lark/Settings/UserSettingsConfig.h"
#include "Lark/Shell/CurrentUser.h"
#include "Stage/Component.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

// What all inputs of the settings have, whatever the type of their value. Derive from UISettingsInput.
class SettingsInputBase : public Stage::Component, public ISettingsRow {
public:
    static MemberTable const& Members();

    void Init(Settings::SettingConfig const& config) override;
    virtual void Init(Settings::SettingDataValue const& config); // As one of the rows of a group.

    void SetLabelTerm(std::string_view term);
    void SetDescriptionTerm(std::string_view term);

protected:
    static Shell::CurrentUser& CurrentUser();

    // The record has been fetched or saved, or a change that the server refused has been undone.
    virtual void OnUserRefresh() {}
    void Write(Variant value, bool patchUser) const;
    Stage::Color ValueColor() const { return _disabled ? DisabledColor : ActiveColor; }

    Stage::Color ActiveColor{0.1f, 0.66f, 0.36f, 1};
    Stage::Color DisabledColor{0.23f, 0.23f, 0.23f, 1};

    std::string _key; // The path of a member of the user's record.
    bool _disabled = false; // Read-only.
    int _lineCount = 0;
    bool _isForceSync = false;
    bool _isDirty = false; // Edited since the last completed edit.

private:
    void FollowUser();

    Handle<Stage::Label> labelObjectLocalize;
    Handle<Stage::Label> descriptionObjectLocalize;
    Subscription _userRefresh;
};

// Shows and edits one value of the signed-in user's record. Init shows it with SetValue(value, true); an edit is
// SetValue(value, false) followed by OnEditCompleted. Unless the entry forces it, the record is sent when the page is left.
template<typename T>
class UISettingsInput : public SettingsInputBase {
public:
    virtual void SetValue(T const& value, bool isInitial)
    {
        if (!isInitial && value != _value)
            _isDirty = true;
        _value = value;
    }

    virtual void OnEditCompleted(bool patchUser)
    {
        if (std::exchange(_isDirty, false) && !_disabled)
            Write(Variant(_value), patchUser || _isForceSync);
    }

protected:
    T SavedValue() const { return CurrentUser().template GetSetting<T>(_key); }

    T _value{};
};

}

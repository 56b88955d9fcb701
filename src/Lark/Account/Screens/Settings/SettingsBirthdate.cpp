/*
 * Shows the birthday from the user's record and lets a date picker in the row change it. A picked
 * date goes into the record, which is marked as changed, and the text is then read back from
 * there. Nothing is sent from here; that is left to whoever saves the record.
 */
#include "Lark/Account/Screens/Settings/UISettingsInput.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Controls/Input/Pickers/DatePicker.h"
#include "Lark/Texts/Globalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

// The user's birthday. A tap opens the wheels of a date picker in the row.
class SettingsBirthdate final : public SettingsInputBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SettingsBirthdate, SettingsInputBase>({
            Field<&SettingsBirthdate::_text>(),
            Field<&SettingsBirthdate::_picker>(),
            Handler<&SettingsBirthdate::OnClick_OpenPicker>(),
            Handler<&SettingsBirthdate::Reset>(),
        });
        return table;
    }

    using SettingsInputBase::Init;
    void Init(Settings::SettingConfig const& config) override
    {
        SettingsInputBase::Init(config);
        // The row comes from the pool, so a picker left open in its last use has to be closed.
        Reset();
        _text->SetColor(ValueColor());
        OnUserRefresh();
    }

private:
    // Subscribed at creation rather than in Init, which runs again each time the pooled row is
    // used.
    void OnCreate() override { _picker->OnValuePicked.Add(this, &SettingsBirthdate::OnDatePicked); }

    // Empty both without a user and without a birthday. The text is then blank and the picker gets
    // no date to start from.
    static std::optional<DateTime> Birthday()
    {
        auto const user = CurrentUser().User();
        return user ? user->Birthday() : std::nullopt;
    }

    void OnUserRefresh() override
    {
        auto const birthday = Birthday();
        _text->SetText(birthday ? Texts::Globalization::ToLocalizedDate(*birthday, "d") : "");
    }

    void OnClick_OpenPicker()
    {
        // A tap while the picker is open is ignored; opening it again would start over from the
        // stored date.
        if (_disabled || _picker->GetNode()->IsSelfActive())
            return;
        _picker->GetNode()->SetActive(true);
        // One reading serves as both the last year and the limit for future dates: with a time in
        // 2024, the years run from 1900 to 2024.
        auto const now = ServerTime::Time();
        _picker->Open("", DateTime(1900, 1, 1), now.Year(), Birthday(), /*isOverlay=*/false, now,
            Controls::ErrorTextType::None, /*blockFutureDatePicking=*/true);
    }

    void OnDatePicked(DateTime value)
    {
        // Closes the picker first, so that it also goes away when there is no user left to change.
        Reset();
        auto const user = CurrentUser().User();
        if (!user)
            return;
        user->SetBirthday(value);
        CurrentUser().MarkAsDirty();
        OnUserRefresh();
    }

    void Reset() { _picker->GetNode()->SetActive(false); }

    Handle<Stage::Label> _text;
    Handle<Controls::DatePicker> _picker;
};

static auto const Registered = Stage::ComponentType::Add<SettingsBirthdate>("SettingsBirthdate");

}

/*
 * Shows a text value of the user's record as a group of toggles and writes back the one that is
 * picked. Init copies the entry's values and fits the toggles to them by index, then OnUserRefresh
 * reads the saved value and SetValue lights its match. A tap goes the other way: ValueChanged
 * turns the index into a reference and hands it to the base class, which writes it only if it
 * differs.
 */
#include "Core/Text.h"
#include "Lark/Account/Screens/Settings/UISettingsInput.h"
#include "Lark/Shell/DeviceManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

// One of the entry's values, each with a toggle of a group: side by side for a choice, below each other for a
// notification preference.
class UISettingsChoiceInput final : public UISettingsInput<std::string> {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UISettingsChoiceInput, SettingsInputBase>({
            Field<&UISettingsChoiceInput::_toggles>(),
            Handler<&UISettingsChoiceInput::ValueChanged>(),
        });
        return table;
    }

    using UISettingsInput::Init;
    void Init(Settings::SettingConfig const& config) override
    {
        UISettingsInput::Init(config);
        _values = config.DataValues;
        for (std::size_t i = 0; i < _toggles.size(); ++i) {
            auto const node = _toggles[i]->GetNode();
            node->SetActive(i < _values.size());
            _toggles[i]->SetInteractable(!_disabled);
            if (i < _values.size())
                node->Find("Label")->GetComponent<Stage::Label>()->SetTerm(_values[i].LabelTerm);
        }
        OnUserRefresh();
    }

    void SetValue(std::string const& value, bool isInitial) override
    {
        UISettingsInput::SetValue(value, isInitial);
        // Cleared first, so that a value matching no reference leaves no toggle on. Silent,
        // because showing a value is no edit.
        _toggles.front()->Group()->SetAllOff(/*notifies=*/false);
        for (std::size_t i = 0; i < _toggles.size() && i < _values.size(); ++i) {
            if (_values[i].Reference == value)
                _toggles[i]->SetIsOnWithoutNotify(true);
        }
    }

private:
    // A saved "Metric" has to become "metric" to equal its reference in SetValue.
    void OnUserRefresh() override { SetValue(Text::ToLower(SavedValue()), /*isInitial=*/true); }

    void ValueChanged(int valueIndex)
    {
        Services::Need<Shell::DeviceManager>().SetHaptic(Shell::HapticType::Light);
        // The base version, as the tap has already switched the toggles. Index 2 needs at least
        // three values, otherwise at() throws.
        UISettingsInput::SetValue(_values.at(std::size_t(valueIndex)).Reference, /*isInitial=*/false);
        OnEditCompleted(/*patchUser=*/false);
    }

    std::vector<Handle<Stage::Toggle>> _toggles; // Those beyond the values are hidden.
    std::vector<Settings::SettingDataValue> _values; // Their references are in lower case.
};

static auto const Registered = Stage::ComponentType::Add<UISettingsChoiceInput>("UISettingsChoiceInput");

}

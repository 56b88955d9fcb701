#include "Lark/Setup/Screens/Formats/GameFormatOptionElements.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Core/StringExtensions.h"
#include "Device/Haptics.h"
#include "Lark/Controls/Input/Pickers/PickerString.h"
#include "Lark/Game/Model/EventRound.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Game/Model/Formats/GameFormatOptions.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Setup {

using namespace Game::GameFormatSettingTypeExtensions;
using Game::GameFormatLocalizer;
using Type = Game::GameFormatSettingType;

void GameFormatOptionElement::Setup(
    Type type, GameFormatConfigPtr config, std::function<void()> onValueChanged, bool isLastElement, bool isLocked)
{
    _type = type;
    _config = std::move(config);
    _onValueChanged = std::move(onValueChanged);
    _title->SetText(GameFormatLocalizer().GetLocalizedOption(type));
    _divider->SetActive(!isLastElement);
    _control->SetAlpha(isLocked ? _lockAlpha : 1);
    _control->IsInteractable = !isLocked;
    ShowValue();
}

void GameFormatOptionElement::ReportChange()
{
    ShowValue();
    if (auto const callback = _onValueChanged)
        callback();
}

class GameFormatOptionSwitchElement final : public GameFormatOptionElement {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameFormatOptionSwitchElement, GameFormatOptionElement>({
            Field<&GameFormatOptionSwitchElement::_switch>(),
            Handler<&GameFormatOptionSwitchElement::ToggleValueChanged>(),
        });
        return table;
    }

private:
    void ShowValue() override { _switch->SetIsOnWithoutNotify(GetConfigBoolValue(_type, *_config)); }

    void ToggleValueChanged(bool isOn)
    {
        if (_type == Type::UseHandicaps) {
            _config->UseHandicaps = isOn;
            if (isOn)
                _config->HandicapPercentage =
                    Game::GameFormatSettings::GetDefaultConfig(_config->Id).HandicapPercentage;
        } else if (_type == Type::UsePlayingHandicaps) {
            _config->UsePlayingHandicaps = isOn;
        } else if (_type == Type::SkinsCarryOver) {
            _config->SkinsUseCarryOver = isOn;
        } else if (_type == Type::UseMatchplayHandicaps) {
            _config->UseMatchplayHandicaps = isOn;
        }
        ReportChange();
        Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    }

    Handle<Stage::Toggle> _switch;
};

class GameFormatOptionPickerElement final : public GameFormatOptionElement {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameFormatOptionPickerElement, GameFormatOptionElement>({
            Field<&GameFormatOptionPickerElement::_value>(),
            Handler<&GameFormatOptionPickerElement::PickerButtonPressed>(),
        });
        return table;
    }

private:
    void ShowValue() override { _value->SetText(GameFormatLocalizer().GetLocalizedValueForOption(_type, *_config)); }

    void PickerButtonPressed()
    {
        auto const* const option = Game::GameFormatOptions::GetOptionByName(GetGeParamKey(_type));
        if (!option)
            return;
        auto const onPicked = [self = Handle<GameFormatOptionPickerElement>(this), option](int index) {
            if (self)
                self->Write(option->GetGEValue(index));
        };
        Shell::AppCanvas::Instance()
            ->OpenResourceToView<Controls::PickerString>("UI/Elements/PickerString")
            ->SetupForOrder(GameFormatLocalizer().GetLocalizedOption(_type), option->GetLocalizedValues(), onPicked,
                /*subtitle=*/{}, option->GetValueIndexByGEValue(GetConfigIntValue(_type, *_config)));
    }

    void Write(int value) // As the scoring engine numbers it.
    {
        if (_type == Type::StablefordType)
            _config->StablefordType = ConvertStablefordRuleToString(value);
        else if (_type == Type::TieBreakRule)
            _config->TieBreakRule = ConvertTiebreakRuleToString(value);
        else if (_type == Type::RudevLives9)
            _config->RudevLivesFor9 = value;
        else if (_type == Type::RudevLives18)
            _config->RudevLivesFor18 = value;
        else if (_type == Type::SkinsWagerValue)
            _config->SkinsWagerValue = value;
        else if (_type == Type::NumOfResultsToSelect)
            _config->NumOfResultsToSelect = value;
        ReportChange();
    }

    Handle<Stage::Label> _value;
};

// The share of the handicap. Its template adds the percent sign.
class GameFormatOptionInputElement final : public GameFormatOptionElement {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<GameFormatOptionInputElement, GameFormatOptionElement>({
            Field<&GameFormatOptionInputElement::_input>(),
            Handler<&GameFormatOptionInputElement::OnEndEdit_ChangeValue>(),
        });
        return table;
    }

private:
    void ShowValue() override { _input->SetText(std::to_string(_config->HandicapPercentage)); }

    // What is typed replaces the number.
    void OnCreate() override
    {
        _input->OnSelectionChanged.Add(this, [this](bool isSelected) {
            if (isSelected)
                _input->SetText("");
        });
    }

    void OnEndEdit_ChangeValue(std::string value)
    {
        if (!value.empty())
            _config->HandicapPercentage = std::max(0, StringExtensions::AsInt(value));
        ReportChange();
    }

    Handle<Stage::InputField> _input;
};

LivesFor LivesOf(Game::EventRound const& round)
{
    return round.HolesType() == Game::HolesType::Full18 ? LivesFor::EighteenHoles : LivesFor::NineHoles;
}

void GameFormatOptionList::Setup(GameFormatConfigPtr config, LivesFor lives, bool isLocked)
{
    _config = std::move(config);
    _lives = lives;
    _isLocked = isLocked;
    GetNode()->SetActive(Game::GameFormatSettings::IsSet(_config->Id));
    RefreshOptionsList();
}

void GameFormatOptionList::RefreshOptionsList()
{
    struct Row {
        Handle<GameFormatOptionElement> Element;
        Type Setting;
        bool IsOffered;
    };
    // Returns whether any of them shows.
    auto const show = [this](std::vector<Row> const& rows) {
        bool isLast = true;
        for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
            row->Element->GetNode()->SetActive(row->IsOffered);
            if (row->IsOffered)
                row->Element->Setup(
                    row->Setting, _config, [this] { RefreshOptionsList(); }, std::exchange(isLast, false), _isLocked);
        }
        return !isLast;
    };
    auto const defaults = Game::GameFormatSettings::GetDefaultSettings(_config->Id);
    bool const hasLives = defaults.RudevLivesFor9 && defaults.RudevLivesFor18;
    _formatHeader->SetActive(show({
        {_tieBreak, Type::TieBreakRule, defaults.TieBreakRule != Game::TieBreakRule::None},
        {_livesForNine, Type::RudevLives9, hasLives && _lives != LivesFor::EighteenHoles},
        {_livesForEighteen, Type::RudevLives18, hasLives && _lives != LivesFor::NineHoles},
        {_wager, Type::SkinsWagerValue, defaults.SkinsValue.has_value()},
        {_carryOver, Type::SkinsCarryOver, defaults.UseSkinsCarryover.has_value()},
        {_points, Type::StablefordType, defaults.StablefordFormatType != Game::StablefordFormatType::None},
        {_results, Type::NumOfResultsToSelect, defaults.NumberOfResultsToSelect.has_value()},
    }));
    bool const usesHandicaps = _config->UseHandicaps;
    show({
        {_handicaps, Type::UseHandicaps, /*IsOffered=*/true},
        {_playingHandicaps, Type::UsePlayingHandicaps, usesHandicaps},
        {_percentage, Type::HandicapPercentage, usesHandicaps},
        {_matchPlayHandicaps, Type::UseMatchplayHandicaps, usesHandicaps && defaults.UseMatchPlayHandicaps.has_value()},
    });
}

MemberTable const& GameFormatOptionElement::Members()
{
    static auto const table = MemberTable::Of<GameFormatOptionElement>({
        Field<&GameFormatOptionElement::_title>(),
        Field<&GameFormatOptionElement::_divider>(),
        Field<&GameFormatOptionElement::_control>(),
        Field<&GameFormatOptionElement::_lockAlpha>(),
    });
    return table;
}

MemberTable const& GameFormatOptionList::Members()
{
    static auto const table = MemberTable::Of<GameFormatOptionList>({
        Field<&GameFormatOptionList::_formatHeader>(),
        Field<&GameFormatOptionList::_tieBreak>(),
        Field<&GameFormatOptionList::_livesForNine>(),
        Field<&GameFormatOptionList::_livesForEighteen>(),
        Field<&GameFormatOptionList::_wager>(),
        Field<&GameFormatOptionList::_carryOver>(),
        Field<&GameFormatOptionList::_points>(),
        Field<&GameFormatOptionList::_results>(),
        Field<&GameFormatOptionList::_handicaps>(),
        Field<&GameFormatOptionList::_playingHandicaps>(),
        Field<&GameFormatOptionList::_percentage>(),
        Field<&GameFormatOptionList::_matchPlayHandicaps>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<GameFormatOptionSwitchElement>("GameFormatOptionSwitchElement"),
    Stage::ComponentType::Add<GameFormatOptionPickerElement>("GameFormatOptionPickerElement"),
    Stage::ComponentType::Add<GameFormatOptionInputElement>("GameFormatOptionInputElement"),
    Stage::ComponentType::Add<GameFormatOptionList>("GameFormatOptionList"),
};

}

#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "Core/Record.h"
#include "Device/Haptics.h"
#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Box;
class Button;
class Label;

}

namespace Lark::Controls {

enum class ButtonState { Hidden = 0, Inactive = 1, Default = 2, Outline = 3, Cancel = 4, TextOnly = 5 };
EnumNames const& NamesOf(ButtonState);

// A button whose appearance depends on a state. It returns to its default state each time it is enabled. Put it on the
// node of a PrimaryButton; see resources/Controls/StateButton.xml.
class ButtonComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    // An empty icon name shows no icon. The colour is that of the background, or of the border and text if the button
    // has no background.
    void Setup(ButtonState state, std::function<void()> onClickCallback, std::string_view text,
        std::string_view icon = {}, std::optional<Stage::Color> const& color = {});
    void SetupAsDefault(
        std::string_view text, std::function<void()> onClickCallback, std::optional<Stage::Color> const& color = {});
    void SetState(ButtonState state);
    void SetText(std::string_view text);
    void SetStyling(ButtonState state, std::string_view icon = {}, std::optional<Stage::Color> const& color = {});

protected:
    void OnCreate() override;
    void OnEnable() override { SetStyling(_defaultState); }

private:
    void OnClick();
    void ShowState(ButtonState state);

    ButtonState _defaultState = ButtonState::Default;
    Handle<Stage::Label> _text;
    Handle<Stage::Box> _background;
    Handle<Stage::Label> _icon;
    Handle<Stage::Button> _button; // Defaults to the one on the node.
    bool _ignoreBackgroundColorSetup = false;
    Device::HapticType _hapticType = Device::HapticType::None;
    std::function<void()> _onClickCallback;
};

}

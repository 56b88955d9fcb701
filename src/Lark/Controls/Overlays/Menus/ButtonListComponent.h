#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Button;
class Label;

}

namespace Lark::Controls {

// A menu with a title and one row for each action.
class ButtonListComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    // onOptionSelected is called after a row is chosen; the owner uses it to close the menu.
    void Setup(std::vector<ButtonListButtonConfig> const& buttons, std::function<void()> onOptionSelected,
        std::string_view titleText = {}, std::function<void()> closeAction = {});
    void SetCloseButtonState(std::function<void()> closeAction);

private:
    Stage::Node* TemplateFor(ButtonType type) const;

    Handle<Stage::Node> _contentRoot;
    Handle<Stage::Label> _title;
    Handle<Stage::Node> _titleRow;
    Handle<Stage::Button> _closeButton;

    Handle<Stage::Node> _buttonElement;
    Handle<Stage::Node> _arrowButtonElement;
    Handle<Stage::Node> _bigButtonElement;
    Handle<Stage::Node> _toggleElement;
    Handle<Stage::Node> _lightToggleElement;
    Handle<Stage::Node> _statisticsButtonElement;
    Handle<Stage::Node> _confirmElement;
    Handle<Stage::Node> _textElement;
    Handle<Stage::Node> _spacerElement;
    Handle<Stage::Node> _disabledButtonElement;
    Handle<Stage::Node> _radioElement;
    std::vector<Handle<Stage::Node>> _instantiated;
};

}

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Button;
class Label;
class LayoutGroup;

}

namespace Lark::Controls {

enum class ButtonActionType { None, Widget, View, Url, Telephone };
EnumNames const& NamesOf(ButtonActionType);

// A text button that opens a widget, route or link.
struct NavigationButton {
    std::string TitleTerm;
    std::string TitleDefaultText;
    ButtonActionType Action = ButtonActionType::None;
    std::string Parameter; // Name of a widget, route, address or telephone link.

    // Whether it leads anywhere.
    bool Validate(IWidgetController const* controller) const;
};

class NavigationWidgetButton : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::function<void()> clickAction, std::string_view text, bool isLast);
    void SetTextColor(Stage::Color const& color);
    void SetIsChosen(bool isChosen);
    void OnClick();

private:
    Handle<Stage::Label> _text;
    Handle<Stage::Graphic> _divider; // To the next one.
    std::function<void()> _clickAction;
};

// A row of NavigationButtons, optionally with a line that slides under the selected one.
class NavigationWidget : public Stage::Component, public IWidget {
public:
    static MemberTable const& Members();

    // The controller is the page whose widgets the buttons open; it outlives this widget's content.
    void Setup(IWidgetController* controller, std::vector<NavigationButton> const& buttons, int currentButtonIndex,
        bool showSelectedLine);
    void Reset() override;
    void SetSelectedLine(int buttonIndex);

private:
    void Open(NavigationButton const& button, int index);

    Handle<NavigationWidgetButton> _buttonTemplate;
    Handle<Stage::Node> _buttonHolder;
    Handle<Stage::LayoutGroup> _horizontalLayoutGroup;
    Handle<Stage::Node> _selectionLine;
    float _selectionLineAnimationDuration = 0.25f;
    float _selectionLineAnimationDelay = 0.05f;
    std::vector<Handle<NavigationWidgetButton>> _instantiatedButtons;
    IWidgetController* _navigationController = nullptr;
    bool _showSelection = false;
    float _buttonWidth = 0;
};

}

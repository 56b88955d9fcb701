#pragma once

#include <string>

#include "Stage/Component.h"

namespace Lark::Stage {

class Button;
class InputField;
class TextField;

}

namespace Lark::Controls {

// A search box. Clearing it ends the editing with an empty text, so that the search runs for that.
class SearchField : public Stage::Component {
public:
    static MemberTable const& Members();

    void OnClick_ClearSearch();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnParentChanged() override;

private:
    void OnInputFieldSelection(bool selected);
    void OnTextEntered(std::string text);

    Handle<Stage::InputField> _inputField;
    Handle<Stage::Node> _selectedBG;
    Handle<Stage::Node> _clearButton;
};

// The same around a plain field.
class SearchElement : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    Handle<Stage::TextField> _inputField;
    Handle<Stage::Node> _activeBackground;
    Handle<Stage::Button> _clearButton;
};

}

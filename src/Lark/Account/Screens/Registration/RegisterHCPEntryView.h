#pragma once

#include <string>

#include "Lark/Account/Screens/SignIn/MainViewController.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Account {

// The registration step that asks for the handicap. Every visit begins with the highest one.
class RegisterHCPEntryView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void Close() override;
    void OnPrevious(MainViewController* host) override;

    std::string GetHcpInput() const; // The highest one if nothing was entered.
    void OnClick_ClearInput();

    static MemberTable const& Members();

private:
    void OnKeyboardInputChanged(std::string const& text);

    Handle<Stage::Label> _hcpInput;
    Handle<Stage::Node> _selection; // Behind the value that the first key replaces.
};

}

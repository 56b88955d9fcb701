#pragma once

#include "Lark/Account/Screens/SignIn/MainViewController.h"

namespace Lark::Account {

// The registration step that asks for the state or region, in a view of its own. Countries without any skip it.
class RegisterSelectStateView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;

private:
    void DisplaySelectStateListSelect();
};

}

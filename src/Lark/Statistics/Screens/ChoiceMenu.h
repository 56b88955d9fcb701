#pragma once

#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Stage/Component.h"

#include <functional>
#include <string>
#include <vector>

namespace Lark::Statistics {

// A bottom menu with a tick at the current choice.
class ChoiceMenu {
public:
    explicit ChoiceMenu(Stage::Component* owner) : _owner(owner) {}

    void Add(std::string text, bool isSelected, std::function<void()> choose);
    void Open() const;

private:
    Handle<Stage::Component> _owner; // Once it is gone, a choice does nothing.
    std::vector<Controls::ButtonListButtonConfig> _rows;
};

}

/*
 * Declares a component that has no look of its own at the start: nothing is shown, hidden or
 * coloured until its owner first calls SetSelection.
 */
#pragma once

#include <vector>

#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;

}

namespace Lark::Controls {

// Shows nodes and colours graphics while something is chosen.
class SelectionIndicator : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetSelection(bool selected);

private:
    std::vector<Handle<Stage::Node>> _objectsToToggle;
    std::vector<Handle<Stage::Graphic>> _objectsToColor;
    Stage::Color _selectedColor;
    Stage::Color _unselectedColor;
};

}

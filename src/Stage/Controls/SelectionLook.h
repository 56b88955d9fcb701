#pragma once

#include "Stage/Drawing/Graphic.h"

#include <string>
#include <vector>

#include "Stage/TweenSlot.h"

namespace Lark::Stage {

// Base class of components that show a selected state. A Toggle updates all those on its node; without a toggle, call
// it directly.
class SelectionLook : public Component {
public:
    virtual void ShowSelected(bool isSelected) = 0;
};

// Gives graphics one of two styles of the theme, so that the chosen tab is bold and green for example.
class SelectionStyle : public SelectionLook {
public:
    static MemberTable const& Members();

    std::vector<Handle<Graphic>> Targets; // Defaults to the first graphic on its own node.
    std::string On;
    std::string Off;

    void ShowSelected(bool isSelected) override;
};

// Shows a node only while something is chosen: the check of a chip.
class SelectionNode : public SelectionLook {
public:
    static MemberTable const& Members();

    Handle<Node> Target;

    void ShowSelected(bool isSelected) override;
};

// Moves a node to one of two places, smoothly once it is on the screen.
class SelectionSlide : public SelectionLook {
public:
    static MemberTable const& Members();

    Handle<Node> Target;
    float On = 0; // Its anchored position from the left.
    float Off = 0;

    void ShowSelected(bool isSelected) override;

private:
    TweenSlot _slide;
    bool _wasShown = false;
};

}

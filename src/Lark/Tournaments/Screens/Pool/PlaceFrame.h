#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Lark/Tournaments/Screens/Pool/Placement.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Box;
class Label;
}

namespace Lark::Tournaments {

// A place for a player or a team, without its occupant: UI/Tournaments/Pool/Frame. It shows the place's part in the
// selection, and publishes its taps.
class PlaceFrame final : public Stage::Component {
public:
    static MemberTable const& Members();

    // `isRequired`: it is free, and the match needs somebody here.
    void Setup(Placement::Place const& place, Placement const& placement, bool isRequired = false);

    std::function<void()> OnTap; // If set, it is called instead.

private:
    void ShowFree(std::string_view style, std::string_view icon, std::string_view term);
    void SetBackground(std::string_view style);
    void OnClick_Select();

    Handle<Stage::Box> _background;
    Handle<Stage::Node> _occupant;
    Handle<Stage::Node> _swapIcon;
    Handle<Stage::Node> _freeElement;
    Handle<Stage::Label> _freeIcon;
    Handle<Stage::Label> _freeText;
    // All free places turn into targets at once. With labels of their own no text has to be laid out again.
    Handle<Stage::Node> _targetElement;
    Handle<Stage::Label> _targetIcon;
    Handle<Stage::Label> _targetText;
    Handle<Stage::Box> _sideMark; // Its border takes the colour of the place's side.
    std::string _style; // Of the background, with an occupant.

    Placement::Place _place;
    Placement _placement;
    std::string _shownStyle;
};

}

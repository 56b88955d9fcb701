#pragma once

#include <string_view>

#include "Stage/Component.h"
#include "Stage/Color.h"

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Maps {

class MarkerItem;

// The pin of a course, or the bubble of a cluster. Its pivot stands on the place.
class CustomGPSMarker final : public Stage::Component {
public:
    static MemberTable const& Members();

    void ShowPin(std::string_view icon, Stage::Color const& color);
    void ShowCount(int count, Stage::Color const& color);

    MarkerItem const* Marker = nullptr;
    bool IsExist = false; // Its item is still in the view.

private:
    void OnClick();

    Handle<Stage::Graphic> _background;
    Handle<Stage::Label> _textField; // The count, or the icon.
};

}

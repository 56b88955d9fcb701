#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Button;
class Graphic;
class Label;

}

namespace Lark::Controls {

// A button that takes its whole look from its owner, for popups of the server.
class CustomisableButton : public Stage::Component {
public:
    static MemberTable const& Members();

    // Colours that are missing are those of the template. So is the size of a rectangle without width and height, and
    // the place of one at 0, 0.
    void Setup(std::string_view term, std::string_view defaultText, std::optional<Stage::Color> const& border,
        std::optional<Stage::Color> const& background, std::optional<Stage::Color> const& title,
        Stage::Rect const& customRect, std::function<void()> onClickAction);

protected:
    void OnCreate() override;

private:
    Handle<Stage::Button> _button;
    Handle<Stage::Graphic> _background;
    Handle<Stage::Graphic> _border;
    Handle<Stage::Label> _title;
    Stage::Color _defaultBorderColor = Stage::Color::White();
    Stage::Color _defaultBackgroundColor = Stage::Color::Clear();
    Stage::Color _defaultTitleColor = Stage::Color::White();
    Stage::Vec2 _originalPosition;
    Stage::Vec2 _originalDimensions;
};

}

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

// A button styled entirely by its owner, for popups defined by the server.
class CustomisableButton : public Stage::Component {
public:
    static MemberTable const& Members();

    // Missing colours, a rectangle size of 0 and a position of 0, 0 all keep the template's values.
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

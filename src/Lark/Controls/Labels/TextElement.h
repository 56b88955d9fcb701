/*
 * Pairs a label with a background that may be absent. Setup covers the text and the colours, and
 * the two accessors hand out the parts themselves for anything else.
 */
#pragma once

#include <optional>
#include <string_view>

#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Controls {

// A text with a background: a section header or a list row.
class TextElement : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view text, std::optional<Stage::Color> backgroundColor = {},
        std::optional<Stage::Color> textColor = {});
    void Reset();

    Stage::Label* TextComponent() const { return _text.Get(); }
    // Null when the template sets no background.
    Stage::Graphic* Background() const { return _background.Get(); }

private:
    Handle<Stage::Label> _text;
    Handle<Stage::Graphic> _background;
};

}

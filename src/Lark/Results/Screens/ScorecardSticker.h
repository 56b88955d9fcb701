#pragma once

#include <optional>
#include <string_view>

#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Results {

// The score in a cell of a scorecard. Its template draws the shape that tells how good the score is.
class ScorecardSticker : public Stage::Component {
public:
    void SetStickerText(std::string_view text);
    void SetTextColor(std::optional<Stage::Color> color); // None for that of the template.
    void SetFontSize(float size);
    void SetRudev(bool isUsed); // Marks a hole on which a life was spent.

    static MemberTable const& Members();

private:
    Handle<Stage::Label> _stickerText;
    Handle<Stage::Node> _rudevCancelButton;
    Stage::Color _defaultColor;
};

}

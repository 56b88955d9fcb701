#pragma once

#include <optional>
#include <string_view>

#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Graphic;
class Label;
}

namespace Lark::Play {

// A golfer's score in a badge: UI/Play/Players/Score. The standing of a match, "2U" or "2D", gets an arrow.
class PlayerScoreComponent final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::string_view score, std::optional<Stage::Color> customColor); // It hides without a score.

private:
    Handle<Stage::Label> _score;
    Handle<Stage::Graphic> _scoreBackground;
    Handle<Stage::Label> _trendIcon;
    Stage::Color _defaultColor;
};

}

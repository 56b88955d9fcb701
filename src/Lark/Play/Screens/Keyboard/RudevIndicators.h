/*
 * Declares a component that turns a number of lives and the number left into coloured dots.
 */
#pragma once

#include <vector>

#include "Stage/Color.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;

}

namespace Lark::Play {

// A player's lives as dots. See resources/UI/Play/RudevDots.xml.
class RudevIndicators final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetValue(int livesLeft, int lives);

private:
    // Copied for each dot, and not itself an entry of _dots.
    Handle<Stage::Graphic> _dotTemplate;
    Stage::Color _rudevUnusedColor;
    Stage::Color _rudevUsedColor;
    // Grows to the highest number of lives set so far; dots beyond the present number are
    // inactive.
    std::vector<Handle<Stage::Graphic>> _dots;
};

}

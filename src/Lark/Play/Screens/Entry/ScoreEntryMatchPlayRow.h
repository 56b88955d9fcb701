#pragma once

#include <vector>

#include "Lark/Play/Screens/Entry/ScoreLines.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Play {

// The header and the standing of a match, which lie over its rows: UI/Play/Entry/Match.
class ScoreEntryMatchPlayRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    float SetHeader(std::string const& text); // Returns its height, 0 without a text.
    // The badge stands beside the leader, or between the lines. Their middles are measured from the top of this node.
    void SetMatchScore(Game::GameEvent const& game, ScoreBlock const& block, std::vector<float> const& lineMiddles);

private:
    Handle<Stage::Label> _header;
    Handle<Stage::Graphic> _scoreIndicator;
    Handle<Stage::Label> _score;
};

}

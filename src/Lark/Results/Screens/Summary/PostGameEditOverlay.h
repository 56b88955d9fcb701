#pragma once

#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"

namespace Lark::Stage {

class Button;
class Label;

}

namespace Lark::Results {

// A sheet that offers to edit the scores or the settings of a closed round, and says why one of them isn't allowed.
class PostGameEditOverlay final : public Controls::SheetOverlay {
public:
    static MemberTable const& Members();
    static void Open(Game::GameEventPtr game, Game::EventRoundPtr round);

private:
    void Setup(Game::GameEventPtr game, Game::EventRoundPtr round);
    void OnClick_EditScores();
    void OnClick_EditSettings();

    Handle<Stage::Button> _editScoresButton;
    Handle<Stage::Button> _editGameButton;
    Handle<Stage::Label> _infoText;
    Game::GameEventPtr _game;
    Game::EventRoundPtr _round;
};

}

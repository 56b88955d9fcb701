#pragma once

#include <functional>

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::GameSession {

class ContestEntryButton;

}

namespace Lark::Maps {

class ScoreEntryGPS;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

// The green above the sheet of score entry: the distance, the contest, the skins at stake and the kind of game. It
// takes the height that the rows leave, and shows less when that is little.
class ScoreEntryHead final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(
        Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group, int hole);
    void Close(); // Stops following the golfer's position.
    void SetContest(Game::ContestType type, std::function<void()> onClick);
    float FitInto(float room); // Returns its height.

private:
    void SetupSkins(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group);

    Handle<Stage::Node> _picture;
    Handle<Stage::Node> _large; // The hole's number and the distance.
    Handle<Stage::Label> _holeNumber;
    Handle<Stage::Node> _holeLine; // In place of the large part.
    Handle<Stage::Node> _buttons;
    Handle<Maps::ScoreEntryGPS> _gps;
    Handle<GameSession::ContestEntryButton> _contestButton;
    Handle<Stage::Node> _skinsObject;
    Handle<Stage::Label> _skinsText;
    Handle<Stage::Node> _privateGameIndicator;
    Handle<Stage::Node> _simulatorGameIndicator;
};

}

#pragma once

#include <cstdint>
#include <functional>

#include "Lark/Play/Screens/Entry/ScoreLines.h"
#include "Stage/Component.h"

namespace Lark::Handicaps {
class PlayerBadge;
}

namespace Lark::Setup {

class EventHandicapToggle;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

class RudevIndicators;

// What all rows of a group are filled from. None of the pointers is null.
struct ScoreRowContext {
    Game::GameEventPtr Event;
    Game::EventRoundPtr Round;
    Game::RoundGroupPtr Group;
    int Hole = 0;
    bool HidesResults = false;
    bool OffersHandicapRound = false; // On the user's own row.
    std::function<void(int64_t id)> OnEnterScore;
};

// A player or a team on the current hole: UI/Play/Entry/Row. All of it is the button that enters the score.
class ScoreEntryRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    float Setup(ScoreLine const& line, ScoreRowContext const& context); // Returns the height.
    Stage::Node* Tile() const { return _tile.Get(); }
    void OnClick_EnterScore();

private:
    void SetTitle(ScoreLine const& line, Game::GameEvent const& game);
    void SetScore(int64_t resultId);
    void SetAdvance(ScoreLine const& line, ScoreRowContext const& context);
    void SetExtras(ScoreLine const& line, ScoreRowContext const& context);
    bool SetHandicapToggle(ScoreRowContext const& context);

    Handle<Stage::Node> _line; // Above it, except within a match.
    Handle<Stage::Node> _names;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subtitle;
    Handle<Stage::Label> _score; // Against par.
    Handle<Stage::Node> _tile;
    Handle<Stage::Label> _advance; // The strokes entered, else those received.
    Handle<Stage::Node> _extras;
    Handle<Handicaps::PlayerBadge> _badge;
    Handle<RudevIndicators> _rudev;
    Handle<Stage::Node> _skinsObject;
    Handle<Stage::Label> _skins;
    Handle<Stage::Node> _duplicateObject;
    Handle<Stage::Label> _duplicate;
    Handle<Setup::EventHandicapToggle> _hcpToggle;
    float _regularSize = 230;

    int64_t _playerId = 0;
    std::function<void(int64_t)> _onEnterScoreClicked;
};

}

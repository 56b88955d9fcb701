#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Stage {

class Box;
class Label;

}

namespace Lark::Results {

class BetterSendScorecard;

// A scorecard as a picture to share (template UI/Media/Share/Page). It is laid out in the picture's size, and shown as
// large as its node allows.
class ScorecardShareTemplate final : public Stage::Component {
public:
    static constexpr int PictureWidth = 1080;
    static constexpr int PictureHeight = 1920;

    enum class Look { Green, Plain }; // The green one has the result above the card.

    static MemberTable const& Members();

    void SetData(BoardContext const& board, Game::Scorecard const& card, Look look);
    void SetDataMatchplay(BoardContext const& board, Game::MatchplayDataPtr const& match, Look look);

    Stage::TexturePtr Capture(); // All of it, also what is off the screen. Null when nothing can be drawn.

protected:
    void OnRectChanged() override { Fit(); }

private:
    // A number with its difference to par beside it.
    struct Figure {
        Handle<Stage::Label> Title;
        Handle<Stage::Label> Value;
        Handle<Stage::Box> DiffImage;
        Handle<Stage::Label> Diff;

        static MemberTable const& Members();
    };

    void SetLook(Look look);
    void Fit();

    Handle<Stage::Node> _frame; // Scaled to fit.
    Handle<Stage::Node> _picture;
    Handle<Stage::Node> _greenElements;
    Handle<Stage::Node> _regularElements; // The result, which a match has in its card.
    Figure _score;
    Figure _net;
    Handle<Stage::Node> _netElement;
    Handle<Stage::Node> _posElement;
    Handle<Stage::Label> _posValue;
    Handle<BetterSendScorecard> _scorecard;
};

}

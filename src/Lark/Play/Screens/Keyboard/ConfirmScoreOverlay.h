#pragma once

#include <optional>

#include "Lark/Controls/Overlays/AnswerOverlay.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

// The scores that are too rare to be taken from one tap.
enum class ScoreType { HoleInOne = 0, Albatross = 1, Eagle = 2 };

std::optional<ScoreType> GetExceptionalScore(int strokes, int par);

// Asks whether such a score is meant.
class ConfirmScoreOverlay final : public Controls::AnswerOverlay<bool> {
public:
    static MemberTable const& Members();

    static Task<bool> Open(ScoreType scoreType);
    static void Withdraw(); // Takes the question away, if it is open.

private:
    void OnClick_Confirm(bool isConfirmed) { Answer(isConfirmed); }

    Handle<Stage::Label> _badge;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _content;
    Handle<Stage::Label> _confirmText;
    Handle<Stage::Label> _cancelText;
};

}

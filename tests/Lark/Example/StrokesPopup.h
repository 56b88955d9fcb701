/*
 * Declares a popup that starts with a given number of strokes and tells each new one through
 * OnChosen.
 */
#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

class StrokesPopup : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int strokes);
    void OnClick_Add(int count);
    Event<int> OnChosen;

private:
    Handle<Stage::Label> _strokesLabel; // Set by the template.
    int _strokes = 0;
};

}

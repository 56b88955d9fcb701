#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class Box;
class Label;

}

namespace Lark::Play {

// A number key, which says what its number means on this hole.
class EnterScoreNumpadButton final : public Stage::Component {
public:
    static constexpr int HighestNumber = 18; // It stands for all from there on.

    static MemberTable const& Members();

    void SetValue(int number, int par);

private:
    Handle<Stage::Box> _background;
    Handle<Stage::Label> _numberText;
    Handle<Stage::Label> _parText;
    int _number = 0;
    int _par = 0;
};

}

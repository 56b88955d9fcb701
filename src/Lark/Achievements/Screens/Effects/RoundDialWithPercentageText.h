#pragma once

#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

class RadialProgressController;

// A ring with its percentage in the middle.
class RoundDialWithPercentageText final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int current, int total); // A total of 0 changes nothing.
    void PlayAnimation(bool reset);

private:
    Handle<RadialProgressController> _radialProgressController;
    Handle<Stage::Label> _text;
    int _percentMarkSize = 64;
};

}

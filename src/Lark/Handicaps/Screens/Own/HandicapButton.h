#pragma once

#include "Stage/Component.h"

namespace Lark::Handicaps {

// Makes the button on its node open the handicap screen that fits the golfer's federation.
class HandicapButton final : public Stage::Component {
public:
    static void OpenHandicap();

private:
    void OnCreate() override;
    void OnClick_Handicap();
};

}

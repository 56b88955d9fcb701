#pragma once

#include "Lark/Shell/Display/OrientationChecker.h"

namespace Lark::TestScenes {

// Logs how the phone is held, as the OrientationChecker on the same node tells it.
class OrientationCheckerTester final : public Stage::Component {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnOrientationChange(Shell::Orientation orientation);
};

}

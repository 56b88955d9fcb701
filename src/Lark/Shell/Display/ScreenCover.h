#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Shell {

// For dimmers: keeps its node as large as the screen and in front of the status bar and the bottom bar, whatever the
// size of its parent. The node has to stretch, as it does when the template gives it no size.
class ScreenCover : public Stage::Component {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void FitScreen();
    void CoverBars();

    Subscription _beforeDraw;
};

}

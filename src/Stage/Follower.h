#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Stage {

// A component that sets a position or size from those of other nodes, once a frame after layout.
class Follower : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override { _beforeDraw.End(); }

    virtual void Follow() = 0;

private:
    Subscription _beforeDraw;
};

}

#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Stage {

// A component that sets a place or a size by that of others, once a frame when the layout has been done.
class Follower : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override { _beforeDraw.End(); }

    virtual void Follow() = 0;

private:
    Subscription _beforeDraw;
};

}

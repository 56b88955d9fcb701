#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Media {

// Base class of what shows a picture from the net. Whenever the golfer comes back to its view or to the application, it
// looks whether another element has loaded a missing picture meanwhile.
class CachedPicture : public Stage::Component, public Shell::ICanvasListener {
public:
    void OnCanvasOpen() override;
    void OnCanvasClose() override {}

protected:
    virtual void TryRetry() = 0; // Only in the caches.
    void OnEnable() override;
    void OnDisable() override { _focus.End(); }

    Stage::LatestLoad _load{this, Stage::LatestLoad::Until::Released};

private:
    Task<> BruteForceTryRetry();

    Subscription _focus;
};

}

/*
 * Declares a pooled overlay that joins an image with a pinch and a drag gesture, whose events it
 * listens to while enabled.
 */
#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Controls {

class DragToCloseBehavior;
class PinchToScale;

}

namespace Lark::Stage {

class RawImage;

}

namespace Lark::Media {

// Shows one picture full screen. Pinch to zoom; drag up or down to dismiss.
class MediaOverlay final : public Stage::Component {
public:
    void Open(Stage::TexturePtr const& tex);
    void Close();

    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override;

private:
    void Reset();
    void OnScale(float scaleAmount);
    void DragStarted();
    void DragFinished(bool closed);

    // Has a texture from Open until OnDisable, and Reset may run just in that time.
    Handle<Stage::RawImage> _image;
    Handle<Controls::PinchToScale> _scaler;
    Handle<Controls::DragToCloseBehavior> _dragToClose;
    // Its handlers capture this, so it is cleared in OnDisable.
    Subscriptions _subscriptions;
};

}

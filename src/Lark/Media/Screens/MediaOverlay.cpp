/*
 * Fits a picture into the available room and arbitrates between pinching and dragging. Open sets
 * the texture and Reset computes its size, again whenever the rectangle changes. The drag is
 * enabled up to a scale of 1, and the pinch is off during a drag. Closing releases the component
 * to the pool.
 */
#include "Lark/Media/Screens/MediaOverlay.h"

#include <algorithm>

#include "Lark/Controls/Motion/DragComponents.h"
#include "Lark/Controls/Motion/PinchToScale.h"
#include "Stage/Drawing/Image.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;

void MediaOverlay::OnEnable()
{
    _subscriptions += _scaler->OnScale.Add([this](float scale) { OnScale(scale); });
    _subscriptions += _dragToClose->OnDragStart.Add([this] { DragStarted(); });
    _subscriptions += _dragToClose->OnDragFinish.Add([this](bool closed) { DragFinished(closed); });
}

void MediaOverlay::OnDisable()
{
    // Each OnEnable subscribes anew, so without this a reused overlay would handle every event
    // twice.
    _subscriptions.Clear();
    _image->SetTexture(nullptr);
}

void MediaOverlay::Open(TexturePtr const& tex)
{
    if (!tex)
        return Close();
    _image->SetTexture(tex);
    _scaler->SetEnabled(true);
    _dragToClose->SetEnabled(true);
    Reset();
}

void MediaOverlay::OnRectChanged()
{
    // The rectangle can change while no picture is set, and Reset dereferences the texture.
    if (_image && _image->GetTexture())
        Reset();
}

void MediaOverlay::Reset()
{
    auto const room = _scaler->GetNode()->Size();
    auto const picture = _image->GetTexture()->Size();
    // The smaller ratio makes the whole picture fit. In a room of 1080 by 1920, a picture of 2000
    // by 1000 gets the factor 0.54 and becomes 1080 by 540. Small pictures are enlarged in the
    // same way.
    _scaler->Setup(picture * std::min(room.X / picture.X, room.Y / picture.Y));
}

void MediaOverlay::Close() { PoolingSystem::Release(this); }

// An enlarged picture is moved by a drag, not closed.
void MediaOverlay::OnScale(float scaleAmount) { _dragToClose->SetEnabled(scaleAmount <= 1); }

void MediaOverlay::DragStarted() { _scaler->SetEnabled(false); }

void MediaOverlay::DragFinished(bool closed)
{
    // Comes before Close, so the scaler is not left disabled in the pool.
    _scaler->SetEnabled(true);
    if (closed)
        Close();
}

MemberTable const& MediaOverlay::Members()
{
    static auto const table = MemberTable::Of<MediaOverlay>({
        Field<&MediaOverlay::_image>(),
        Field<&MediaOverlay::_scaler>(),
        Field<&MediaOverlay::_dragToClose>(),
        Handler<&MediaOverlay::Close>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MediaOverlay>("MediaOverlay");

}

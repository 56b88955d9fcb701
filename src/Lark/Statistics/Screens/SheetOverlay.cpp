/*
 * Brings a sheet in from its closed place and hands it back to the pool once it is shut. Close
 * slides it out and leaves the release to the slide's OnClose, while the panel's callback releases
 * the sheet directly.
 */
#include "Lark/Statistics/Screens/SheetOverlay.h"

#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DraggablePanel.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Statistics {

using namespace Stage;

void SheetOverlay::OnCreate()
{
    _slide->OnOpen.Add(this, [this] { OnOpened(); });
    _slide->OnClose.Add(this, &SheetOverlay::Release);
}

void SheetOverlay::SlideIn()
{
    Layout::Rebuild(_slide->GetNode());
    _slide->Close(/*skipAnimation=*/true);
    _panel->Setup([this] {
        // The derived class hears of the closing first, while the sheet is still its own and not
        // yet back in the pool.
        OnClosing();
        Release();
    });
    _slide->Open();
}

void SheetOverlay::Close()
{
    if (!_slide->IsOpen)
        return;
    OnClosing();
    _slide->CloseAndHide();
}

void SheetOverlay::Release() { PoolingSystem::Release(this); }

MemberTable const& SheetOverlay::Members()
{
    static auto const table = MemberTable::Of<SheetOverlay>({
        Field<&SheetOverlay::_slide>(),
        Field<&SheetOverlay::_panel>(),
        Handler<&SheetOverlay::Close>(),
    });
    return table;
}

}

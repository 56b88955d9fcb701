/*
 * Runs a pooled sheet from sliding in to its return to the pool. Close starts the slide out and
 * the end of that slide releases the sheet, while the panel's callback releases it directly; a
 * disabled node is finished too, unless it is set aside. These ways meet in Finish, where _isShown
 * lets OnClosed run once for each showing.
 */
#include "Lark/Controls/Overlays/SheetOverlay.h"

#include <utility>

#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void SheetOverlay::OnCreate()
{
    _slide->OnOpen.Add(this, [this] { OnOpened(); });
    _slide->OnClose.Add(this, &SheetOverlay::Release);
}

void SheetOverlay::SlideIn()
{
    _isShown = true;
    _slide->GetNode()->SetActive(true);
    Layout::Rebuild(_slide->GetNode()); // It comes from as far below as it is high.
    _panel->Setup([this] {
        OnClosing();
        Release();
    });
    _slide->Open();
}

void SheetOverlay::Close()
{
    if (!IsOpen())
        return;
    OnClosing();
    _slide->CloseAndHide();
}

void SheetOverlay::SetAside(bool isAside)
{
    // Set before the node is deactivated, because OnDisable reads it to tell waiting from closing.
    _isAside = isAside;
    GetNode()->SetActive(!isAside);
}

void SheetOverlay::Release()
{
    Finish();
    PoolingSystem::Release(this);
}

void SheetOverlay::OnDisable()
{
    if (!_isAside)
        Finish();
}

void SheetOverlay::Finish()
{
    _isAside = false;
    if (!std::exchange(_isShown, false) || Shell::AppCanvas::IsApplicationQuitting)
        return;
    if (_slide)
        _slide->IsOpen = false;
    OnClosed();
}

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

#include "Lark/Controls/Overlays/BottomSheet.h"

#include <algorithm>

#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DraggablePanel.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void BottomSheet::OnCreate() { _slide->OnClose.Add(this, &BottomSheet::Hide); }

void BottomSheet::Open()
{
    GetNode()->SetActive(true);
    Layout::Rebuild(_slide->GetNode()); // It comes from as far below as it is high.
    _panel->Setup([this] {
        _slide->Close(/*skipAnimation=*/true);
        Hide();
    });
    _slide->Open();
}

void BottomSheet::Close()
{
    if (IsOpen())
        _slide->CloseAndHide();
}

bool BottomSheet::CloseLast(Node const& view)
{
    auto const sheets = view.GetComponentsInChildren<BottomSheet>();
    auto const last = std::ranges::find_if(sheets.rbegin(), sheets.rend(), &BottomSheet::IsOpen);
    if (last == sheets.rend())
        return false;
    (*last)->Close();
    return true;
}

void BottomSheet::Hide()
{
    GetNode()->SetActive(false);
    OnClosed();
}

bool BottomSheet::IsOpen() const { return _slide->IsOpen; }

MemberTable const& BottomSheet::Members()
{
    static auto const table = MemberTable::Of<BottomSheet>({
        Field<&BottomSheet::_slide>(),
        Field<&BottomSheet::_panel>(),
        Field<&BottomSheet::OnClosed>(),
        Handler<&BottomSheet::Open>(),
        Handler<&BottomSheet::Close>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<BottomSheet>("BottomSheet");

}

#include "Lark/Controls/Overlays/BottomSheet.h"

#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DraggablePanel.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void BottomSheet::OnCreate() { _slide->OnClose.Add(this, &BottomSheet::Hide); }

void BottomSheet::Open()
{
    // It begins at the screen's lower edge, also on a page that ends above a bottom bar.
    auto const page = GetNode()->Parent();
    GetNode()->SetOffsetMin({GetNode()->OffsetMin().X, page->ToLocal({0, 0}).Y - page->LocalRect().Bottom()});
    GetNode()->SetActive(true);
    Layout::Rebuild(_slide->GetNode()); // It comes from as far below as it is high.
    auto const vanish = [this] {
        _slide->Close(/*skipAnimation=*/true);
        Hide();
    };
    _panel->Setup(vanish);
    _slide->Open();
    // A link may lead from the page to the same view, for another round. A way back keeps the sheet.
    _navigation = Shell::Router::History().OnHistoryUpdated.Add([this, vanish](auto const&, bool isPrevious) {
        auto const view = Shell::RouteViewController::CurrentView();
        if (!isPrevious && view && GetNode()->IsChildOf(view->GetNode()))
            vanish();
    });
}

void BottomSheet::Close()
{
    if (!IsOpen())
        return;
    _slide->CloseAndHide();
    OnClosing();
}

void BottomSheet::Hide()
{
    _navigation.End();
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

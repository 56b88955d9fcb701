/*
 * Fits a sheet into its page by letting only the rows give way. The sheet takes the height its
 * contents prefer, up to a cap; the rows report a minimum of zero, so they can absorb the shortage
 * and then scroll. The foot counts the safe area inset into its own height, so a new inset marks
 * the layout for rebuild.
 */
#include "Lark/Controls/Overlays/SheetLayout.h"

#include <algorithm>

#include "Lark/Controls/Layout/SafeEdges.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::DisplayManager;

namespace {

constexpr float GapAbove = 96; // Enough of the page to see that it is still there, and to tap on.
constexpr float GapBelow = 24; // Between the last row and the inset.

}

void SheetSize::SetLayoutVertical()
{
    auto const page = GetNode()->Parent();
    if (!page || page->GetComponent<LayoutGroup>())
        return; // Its size is given.
    // On a page of 800 with 50 covered at the top, 654 is left: a sheet that prefers 500 gets 500,
    // one that prefers 900 gets 654.
    auto const room = page->Height() - DisplayManager::GetCoverOf(*page).Top - GapAbove;
    GetNode()->SetHeight(std::min(Layout::PreferredSize(GetNode(), 1), room));
}

// ---- SheetRows

LayoutSize SheetRows::Sizes(int axis) const
{
    if (!Content)
        return {};
    auto const wanted = Layout::PreferredSize(Content.Get(), axis);
    return axis == 0 ? LayoutSize{Layout::MinSize(Content.Get(), 0), wanted, 1} : LayoutSize{0, wanted, 0};
}

void SheetRows::SetLayoutVertical()
{
    // The content keeps its full height even when the rows are squeezed; the difference is what
    // scrolls.
    if (Content)
        Content->SetHeight(Layout::PreferredSize(Content.Get(), 1));
}

void SheetRows::OnEnable()
{
    ScrollView::OnEnable();
    if (Content)
        Content->SetAnchoredY(0); // Where the last menu was left.
}

void SheetRows::OnAfterLayout()
{
    // A difference of up to one unit counts as fitting, so rounding doesn't start a scroll.
    IsVertical = Content && Content->Height() > GetNode()->Height() + 1;
    if (_mask)
        _mask->SetEnabled(IsVertical); // Shadows may lie beside the rows.
    ScrollView::OnAfterLayout();
}

MemberTable const& SheetRows::Members()
{
    static auto const table = MemberTable::Of<SheetRows, ScrollView>({
        Field<&SheetRows::_mask>().Optional(),
    });
    return table;
}

// ---- SheetFoot

void SheetFoot::OnEnable()
{
    _safeAreaChange = DisplayManager::OnSafeAreaChanged.Add([this](Rect) { Layout::MarkForRebuild(GetNode()); });
    Layout::MarkForRebuild(GetNode());
}

LayoutSize SheetFoot::Sizes(int axis) const
{
    if (axis == 0)
        return {};
    auto const sheet = GetNode()->GetComponentInParent<SheetSize>();
    auto const page = sheet ? sheet->GetNode()->Parent() : FindPage(GetNode());
    // With an inset of 34 the foot is 58 high; with none, 24 loses to the default minimum of 32.
    auto const height = std::max(_minHeight, page ? DisplayManager::GetCoverOf(*page).Bottom + GapBelow : 0);
    return {height, height, 0};
}

MemberTable const& SheetFoot::Members()
{
    static auto const table = MemberTable::Of<SheetFoot>({
        Field<&SheetFoot::_minHeight>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<SheetSize>("SheetSize"),
    ComponentType::Add<SheetRows>("SheetRows"),
    ComponentType::Add<SheetFoot>("SheetFoot"),
};

}

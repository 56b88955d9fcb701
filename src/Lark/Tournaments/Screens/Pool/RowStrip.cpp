/*
 * Puts off the rebuilding of the list: Show only stores the count and the filler and raises a
 * flag, and Scroll rebuilds when the flag is up. The late update calls Scroll, so several calls of
 * Show in a frame cost one rebuild, unless somebody asks for the scroll in between.
 */
#include "Lark/Tournaments/Screens/Pool/RowStrip.h"

#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

Controls::ListScrollRect& RowStrip::Scroll()
{
    if (std::exchange(_hasChanged, false)) {
        // Read before the rebuild, to tell afterwards whether the pager needs a new count.
        int const countBefore = _scrollRect->ItemCount();
        _scrollRect->Rebuild();
        if (_pagingComponent && countBefore != _count)
            _pagingComponent->RefreshPageCount();
    }
    return *_scrollRect;
}

void RowStrip::ShowFirstPage()
{
    // Only for strips that have a pager.
    if (_pagingComponent->CurrentPage != 0)
        _pagingComponent->SetPage(0);
}

Stage::Node* RowStrip::GetListItem(int index, int, Stage::Node* obj)
{
    auto* const item = obj ? obj : Stage::PoolingSystem::Get(_itemTemplate.Get());
    if (index < _count) // Else the rebuild is still to come.
        _fill(*item, index);
    return item;
}

MemberTable const& RowStrip::Members()
{
    static auto const table = MemberTable::Of<RowStrip>({
        Field<&RowStrip::_scrollRect>(),
        Field<&RowStrip::_itemTemplate>(),
        Field<&RowStrip::_pagingComponent>().Optional(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RowStrip>("RowStrip");

}

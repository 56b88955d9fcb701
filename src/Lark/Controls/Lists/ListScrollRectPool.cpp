/*
 * Rows change lists by moving their unique_ptr, so a row's address survives and the reference that
 * Get returned stays valid. Get takes a row from the pool or creates one, and Return deactivates
 * its object and puts the row back. Get doesn't activate or fill the object; that is left to the
 * caller.
 */
#include "Lark/Controls/Lists/ListScrollRectPool.h"

#include <algorithm>

#include "Stage/SceneNodeExtensions.h"

namespace Lark::Controls {

using Stage::SceneNodeExtensions::SetActiveIfNeeded;

ListScrollRectItemInfo& ListScrollRectPool::Get(int itemType, int index)
{
    auto found = _inPool.end();
    // With rows 4, 7 and 2 of the type pooled in that order, index 7 finds row 7, and index 9 ends
    // on row 2.
    for (auto item = _inPool.begin(); item != _inPool.end(); ++item) {
        if ((*item)->ItemType != itemType)
            continue;
        found = item;
        if ((*item)->Index == index)
            break;
    }
    if (found == _inPool.end()) {
        _inUse.push_back(std::make_unique<ItemInfo>());
    } else {
        _inUse.push_back(std::move(*found));
        _inPool.erase(found);
    }
    auto& info = *_inUse.back();
    info.ItemType = itemType;
    info.Index = index;
    return info;
}

ListScrollRectItemInfo* ListScrollRectPool::GetInUse(int index) const
{
    auto const found = std::ranges::find(_inUse, index, [](auto const& info) { return info->Index; });
    return found == _inUse.end() ? nullptr : found->get();
}

void ListScrollRectPool::Return(ItemInfo const& info)
{
    auto const place = std::ranges::find(_inUse, &info, [](auto const& item) { return item.get(); });
    if (place == _inUse.end())
        return;
    _inPool.push_back(std::move(*place));
    _inUse.erase(place);
    // The reference still holds here, as only the row's owner has changed.
    SetActiveIfNeeded(info.Obj, false);
}

void ListScrollRectPool::PoolInUse()
{
    while (!_inUse.empty())
        Return(*_inUse.front());
}

void ListScrollRectPool::SortInUse()
{
    std::ranges::sort(_inUse, {}, [](auto const& info) { return info->Index; });
}

}

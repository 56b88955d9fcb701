#pragma once

#include <memory>
#include <vector>

#include "Stage/Node.h"

namespace Lark::Controls {

// A row that the list has built once.
struct ListScrollRectItemInfo {
    int Index = 0;
    int ItemType = 0;
    Handle<Stage::Node> Obj;
    float Start = 0; // While there is no object: such a row takes no space.
};

// The rows of one list: those that are shown, and those set aside, which are inactive but keep all they had.
class ListScrollRectPool {
public:
    using ItemInfo = ListScrollRectItemInfo;

    std::vector<std::unique_ptr<ItemInfo>> const& InUse() const { return _inUse; }
    std::vector<std::unique_ptr<ItemInfo>> const& InPool() const { return _inPool; }

    // A row for use. Of those set aside the one that last had this index, else the latest of the type, else a new one.
    ItemInfo& Get(int itemType, int index);
    ItemInfo* GetInUse(int index) const;
    void Return(ItemInfo const& info);
    // Sets all rows aside. Owners call it when they clear their data, before LazyRebuild.
    void PoolInUse();
    void SortInUse(); // By index.

private:
    std::vector<std::unique_ptr<ItemInfo>> _inUse;
    std::vector<std::unique_ptr<ItemInfo>> _inPool;
};

}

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

// The rows of one list: those in use, and pooled ones, which are inactive but keep their content.
class ListScrollRectPool {
public:
    using ItemInfo = ListScrollRectItemInfo;

    std::vector<std::unique_ptr<ItemInfo>> const& InUse() const { return _inUse; }
    std::vector<std::unique_ptr<ItemInfo>> const& InPool() const { return _inPool; }

    // Returns the pooled row that last had this index, or else the most recently pooled row of the type, or else a new
    // one.
    ItemInfo& Get(int itemType, int index);
    ItemInfo* GetInUse(int index) const;
    void Return(ItemInfo const& info);
    // Moves all rows to the pool. Owners call it when they clear their data, before LazyRebuild.
    void PoolInUse();
    void SortInUse(); // By index.

private:
    std::vector<std::unique_ptr<ItemInfo>> _inUse;
    std::vector<std::unique_ptr<ItemInfo>> _inPool;
};

}

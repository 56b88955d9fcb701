#pragma once

namespace Lark::Stage {

class Node;

}

namespace Lark::Controls {

// Gives a ListScrollRect its rows. A component implements it, and the list's contentFillerInterface names its node.
class IContentFiller {
public:
    virtual ~IContentFiller() = default;

    // Returns the filled row for an item. obj is a recycled row of the same type, to be filled and returned; if it is
    // null, get a new row, for example from the pool. The list positions, names and activates the row.
    virtual Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) = 0;
    virtual int GetItemCount() = 0;
    // Any number: rows are only reused for items of the same type.
    virtual int GetItemType(int index) = 0;
};

}

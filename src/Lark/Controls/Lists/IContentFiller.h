#pragma once

namespace Lark::Stage {

class Node;

}

namespace Lark::Controls {

// Gives a ListScrollRect its rows. A component implements it, and the list's contentFillerInterface names its node.
class IContentFiller {
public:
    virtual ~IContentFiller() = default;

    // The row for an item, filled. obj is a row of the same type that is no longer shown, to be filled anew and returned;
    // without one take a new row, from the pool for instance. The list places it, names it and switches it on.
    virtual Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) = 0;
    virtual int GetItemCount() = 0;
    // Any number: rows are used again for items of the same one.
    virtual int GetItemType(int index) = 0;
};

}

#pragma once

#include <functional>

#include "Lark/Controls/Lists/IContentFiller.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class ListScrollRect;
class UIPagingComponent;
}

namespace Lark::Tournaments {

// Items of one template side by side, in the ListScrollRect on its node. With a pager they are its pages.
class RowStrip final : public Stage::Component, public Controls::IContentFiller {
public:
    static MemberTable const& Members();

    // `fill` gets the item's component and its index once it comes into view. Changes show before the frame is drawn.
    template<typename Item>
    void Show(int count, std::function<void(Item&, int)> fill)
    {
        _count = count;
        _fill = [fill = std::move(fill)](Stage::Node& node, int index) { fill(*node.GetComponent<Item>(), index); };
        _hasChanged = true;
    }

    Controls::ListScrollRect& Scroll(); // With the latest items in it.
    void ShowFirstPage();

private:
    void OnLateUpdate() override { Scroll(); }
    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;
    int GetItemCount() override { return _count; }
    int GetItemType(int) override { return 0; }

    Handle<Controls::ListScrollRect> _scrollRect;
    Handle<Stage::Node> _itemTemplate;
    Handle<Controls::UIPagingComponent> _pagingComponent;

    int _count = 0;
    std::function<void(Stage::Node&, int)> _fill;
    bool _hasChanged = false;
};

}

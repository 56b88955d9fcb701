#pragma once

#include <vector>

#include "Lark/Controls/Lists/ListScrollRect.h"

namespace Lark::Developers {

// Exercises the recycling list: rows of two kinds, one of which changes its size all the time. A tap deletes a row.
class ListScrollRectExample : public Stage::Component, public Controls::IContentFiller {
public:
    enum class ItemType { StaticBox, ScalingBox };
    enum class RefreshMode { None, Rebuild, LazyRebuild, Refit }; // What happens at the end of every frame.

    static MemberTable const& Members();

    void DeleteItem(int index);

    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;
    int GetItemCount() override { return int(_items.size()); }
    int GetItemType(int index) override { return int(_items[std::size_t(index)]); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Stage::Routine RefreshEachFrame();

    Handle<Controls::ListScrollRect> _scrollRect;
    Handle<Stage::Node> _staticBox;
    Handle<Stage::Node> _scalingBox;
    int _elementCount = 300;
    float _staticBoxRatio = 0.3f;
    RefreshMode _refreshMode = RefreshMode::None;
    std::vector<ItemType> _items;
};
EnumNames const& NamesOf(ListScrollRectExample::RefreshMode);

}

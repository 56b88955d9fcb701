/*
 * Feeds a recycling list with random rows of two kinds so that its refresh methods can be watched.
 * OnEnable draws the items and builds the list; GetItemCount, GetItemType and GetListItem then
 * answer for them, the first two straight from _items. A helper component on each row carries the
 * item's index back to DeleteItem, which shortens _items and asks for a lazy rebuild. Meanwhile a
 * routine applies the chosen refresh mode at the end of each frame.
 */
#include "Lark/Developers/Screens/Specimens/ListScrollRectExample.h"

#include <cmath>
#include <random>

#include "Core/CollectionExtensions.h"
#include "Core/EnumNames.h"
#include "Core/Log.h"
#include "Stage/Controls/Control.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Developers {

using namespace Controls;

using namespace Stage;

namespace {

float RandomShare() { return std::uniform_real_distribution<float>(0, 1)(CollectionExtensions::RandomNumbers()); }

// Knows which item a row shows.
class ListScrollRectExample_InfoHelper : public Component {
public:
    Handle<ListScrollRectExample> Filler;
    // Holds only until the next deletion before it: erasing an item shifts the later ones down,
    // and GetListItem has to write the new index.
    int Index = 0;

protected:
    void OnCreate() override
    {
        if (auto const button = GetComponent<Button>())
            button->OnClick.Add(this, &ListScrollRectExample_InfoHelper::OnClick_Delete);
    }

private:
    void OnClick_Delete()
    {
        if (Filler)
            Filler->DeleteItem(Index);
    }
};

class ListScrollRectExample_BoxScaler : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ListScrollRectExample_BoxScaler>({
            Field<&ListScrollRectExample_BoxScaler::_minSize>(),
            Field<&ListScrollRectExample_BoxScaler::_maxSize>(),
            Field<&ListScrollRectExample_BoxScaler::_speed>(),
        });
        return table;
    }

protected:
    // The wave repeats every 2 units, so a random start within that range keeps the boxes from
    // growing in step.
    void OnCreate() override { _phase = 2 * RandomShare(); }
    void OnUpdate() override
    {
        // A triangle wave: at 5 s with speed 0.2 and phase 0.5, wave is 1.5 and the blend 1 -
        // |0.5| = 0.5, halfway between the sizes. At that speed a full cycle takes 10 s.
        auto const wave = std::fmod(float(GetScene().GameTime()) * _speed + _phase, 2.f);
        GetNode()->SetSize(Lerp(_minSize, _maxSize, 1 - std::fabs(wave - 1)));
    }

private:
    Vec2 _minSize;
    Vec2 _maxSize;
    float _speed = 0.2f;
    float _phase = 0;
};

}

void ListScrollRectExample::OnEnable()
{
    for (int i = 0; i < _elementCount; ++i)
        _items.push_back(RandomShare() < _staticBoxRatio ? ItemType::StaticBox : ItemType::ScalingBox);
    _scrollRect->FullRebuild();
    StartRoutine(RefreshEachFrame());
}

void ListScrollRectExample::OnDisable()
{
    // OnEnable appends, so without this a second enabling would add to the old items. It also
    // brings GetItemCount to 0 before the rebuild below.
    _items.clear();
    if (!_scrollRect)
        return;
    _scrollRect->Pool.PoolInUse();
    _scrollRect->LazyRebuild();
}

Routine ListScrollRectExample::RefreshEachFrame()
{
    while (true) {
        // Suspends the routine once a frame; without it the endless loop would never hand control
        // back.
        co_await EndOfFrame();
        if (_refreshMode == RefreshMode::Refit)
            _scrollRect->Refit(/*forceRebuild=*/true);
        else if (_refreshMode == RefreshMode::LazyRebuild)
            _scrollRect->LazyRebuild();
        else if (_refreshMode == RefreshMode::Rebuild)
            _scrollRect->Rebuild();
    }
}

void ListScrollRectExample::DeleteItem(int index)
{
    // Ignores an index past the end, such as one from a row not yet bound again after a deletion.
    if (index >= GetItemCount())
        return;
    _items.erase(_items.begin() + index);
    _scrollRect->LazyRebuild();
}

Node* ListScrollRectExample::GetListItem(int index, int itemType, Node* obj)
{
    if (!obj) {
        bool const isStatic = ItemType(itemType) == ItemType::StaticBox;
        Log::Info(isStatic ? "ListScrollRectExample::GetStaticBox: Instantiate new"
                           : "ListScrollRectExample::GetScalingBox: Instantiate new");
        obj = Templates::Instantiate(isStatic ? _staticBox.Get() : _scalingBox.Get());
        if (!obj)
            return nullptr;
    }
    // A recycled row keeps its one helper, and with it the click handler from OnCreate; a second
    // helper would delete two items per tap.
    auto const info = obj->GetOrAddComponent<ListScrollRectExample_InfoHelper>();
    info->Filler = this;
    info->Index = index;
    if (auto const label = obj->GetComponentInChildren<Label>(/*includesInactive=*/true))
        label->SetText(std::to_string(index));
    return obj;
}

EnumNames const& NamesOf(ListScrollRectExample::RefreshMode)
{
    using enum ListScrollRectExample::RefreshMode;
    static EnumNames const names{{"None", None}, {"Rebuild", Rebuild}, {"LazyRebuild", LazyRebuild}, {"Refit", Refit}};
    return names;
}

MemberTable const& ListScrollRectExample::Members()
{
    static auto const table = MemberTable::Of<ListScrollRectExample>({
        Field<&ListScrollRectExample::_scrollRect>(),
        Field<&ListScrollRectExample::_staticBox>(),
        Field<&ListScrollRectExample::_scalingBox>(),
        Field<&ListScrollRectExample::_elementCount>(),
        Field<&ListScrollRectExample::_staticBoxRatio>(),
        Field<&ListScrollRectExample::_refreshMode>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ListScrollRectExample>("ListScrollRectExample"),
    ComponentType::Add<ListScrollRectExample_BoxScaler>("ListScrollRectExample_BoxScaler"),
};

}

/*
 * Builds the home page's column of sections slot by slot and keeps its layout still while their
 * data loads. Begin makes the slots and the sections wanted for the first picture, and reads the
 * stored heights. OnUpdate makes one further section per frame once something has been drawn, and
 * OnLateUpdate applies room, placeholder and gap. StopReserving must come before RememberHeights,
 * which stores nothing while room is still reserved.
 */
#include "Lark/Home/Screens/HomeSections.h"

#include <algorithm>
#include <map>

#include "Lark/Storage/AppData.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Home {

using namespace Stage;

namespace {

constexpr char HeightsKey[] = "HomeSectionHeights";
using Heights = std::map<std::string, float>; // By template.

}

void HomeSections::Begin()
{
    // The slots outlive a change of user, so a later Begin only reads the heights again. Slot i
    // belongs to section i throughout.
    if (_slots.empty()) {
        for (auto const& section : _sections) {
            _slots.push_back({.Node = PoolingExtensions::AddChildren(GetNode(), _slotTemplate.Get())});
            if (section.IsInFirstPicture)
                Make(_slots.size() - 1);
        }
        _firstPicture = GetScene().OnBeforeDraw.Add([this] { _hasBeenDrawn = true; });
    }
    auto heights = Services::Need<Storage::AppData>().Get<Heights>(HeightsKey);
    // A template without a stored height gets 0 from the map and so reserves nothing.
    for (std::size_t i = 0; i < _slots.size(); ++i)
        _slots[i].Reserved = heights[_sections[i].Template];
    _isReserving = true;
}

void HomeSections::Make(std::size_t index)
{
    _slots[index].Section = Templates::Instantiate(_sections[index].Template, _slots[index].Node.Get());
}

void HomeSections::OnUpdate()
{
    if (!_hasBeenDrawn)
        return;
    _firstPicture.End();
    auto const next = std::ranges::find_if(_slots, [](Slot const& slot) { return !slot.Section; });
    if (next == _slots.end())
        return;
    Make(std::size_t(next - _slots.begin()));
    OnLateSection(next->Section.Get());
}

// Sections show and hide themselves, and one that is hidden takes no gap either.
void HomeSections::OnLateUpdate()
{
    for (auto& slot : _slots) {
        float const reserved = _isReserving ? slot.Reserved : 0;
        // Layout is touched only when room or visibility has changed. With 300 reserved, a slot
        // goes from (300, false) with its placeholder to (300, true) without it, then to (0, true)
        // after StopReserving.
        if (std::pair const look(reserved, Shows(slot)); std::exchange(slot.Look, look) == look)
            continue;
        slot.Node->GetComponent<LayoutElement>()->SetMinHeight(reserved);
        slot.Node->Find("Placeholder")->SetActive(reserved > 0 && !Shows(slot));
        auto& group = *slot.Node->GetComponent<LayoutGroup>();
        auto padding = group.Padding();
        if (float const gap = Shows(slot) ? _spacing : 0; std::exchange(padding.Bottom, gap) != gap)
            group.SetPadding(padding);
    }
}

void HomeSections::StopReserving() { _isReserving = false; }

void HomeSections::RememberHeights() const
{
    if (_isReserving)
        return;
    Heights heights;
    // The gap below a section counts as room too: a section 300 high with a spacing of 24 is
    // stored as 324, a hidden one as 0.
    for (std::size_t i = 0; i < _slots.size(); ++i)
        heights[_sections[i].Template] = Shows(_slots[i]) ? _slots[i].Section->Height() + _spacing : 0;
    Services::Need<Storage::AppData>().Set(HeightsKey, std::move(heights));
}

MemberTable const& HomeSections::Section::Members()
{
    static auto const table =
        MemberTable::Of<Section>({Field<&Section::Template>(), Field<&Section::IsInFirstPicture>()});
    return table;
}

MemberTable const& HomeSections::Members()
{
    static auto const table = MemberTable::Of<HomeSections>({
        Field<&HomeSections::_sections>(),
        Field<&HomeSections::_slotTemplate>(),
        Field<&HomeSections::_spacing>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<HomeSections>("HomeSections");

}

/*
 * Scrolls a column of text rows and brings it to rest with one of them in the middle. While the
 * wheel moves, each late update derives the index from the content's position; once it is slow and
 * not held, the update settles the content onto the chosen row. Clicks, mouse notches and TurnTo
 * set the index first and let the settling follow, while GoTo moves the content at once.
 */
#include "Lark/Controls/Input/Pickers/PickerWheel.h"

#include <algorithm>
#include <cmath>

#include "Device/Haptics.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void PickerWheel::SetRows(std::vector<std::string> const& texts)
{
    Clear();
    if (!Content)
        return;
    _itemHeight = std::max(1.f, std::nearbyint(_textElement->Height()));
    for (auto const& text : texts) {
        auto const row = PoolingExtensions::AddChildren(Content.Get(), _textElement.Get());
        if (auto const label = row->GetComponentInChildren<Label>(/*includesInactive=*/true))
            label->SetText(text);
        _rows.emplace_back(row);
        ShowSelected(int(_rows.size()) - 1, /*isSelected=*/false);
    }
    _shownCount = RowCount();
    GoTo(0);
}

void PickerWheel::Clear()
{
    PoolingSystem::Release(_rows, /*clearList=*/true);
    _shownCount = 0;
    _index = 0;
    _isSettling = false;
    StopMovement();
}

void PickerWheel::SetShownRows(int count)
{
    // With 31 rows, 0 becomes 1 and 40 becomes 31. The inner min keeps the bounds in order for an
    // empty wheel, as std::clamp needs.
    _shownCount = std::clamp(count, std::min(1, RowCount()), RowCount());
    for (int i = 0; i < RowCount(); ++i)
        _rows[std::size_t(i)]->SetActive(i < _shownCount);
    if (_index >= _shownCount)
        TurnTo(_shownCount - 1);
}

void PickerWheel::TurnTo(int index)
{
    if (_rows.empty())
        return;
    StopMovement();
    // Otherwise the next update would read the index back from the old position.
    _isSettling = true;
    SetIndex(std::clamp(index, 0, _shownCount - 1));
}

void PickerWheel::GoTo(int index)
{
    if (!Content || _rows.empty())
        return;
    ShowSelected(_index, /*isSelected=*/false);
    _index = std::clamp(index, 0, RowCount() - 1);
    ShowSelected(_index, /*isSelected=*/true);
    _isSettling = false;
    StopMovement();
    Layout::Rebuild(Content.Get());
    Content->SetAnchoredY(float(_index) * _itemHeight);
}

void PickerWheel::OnScroll(PointerEvent& event)
{
    if (event.ScrollDelta.Y != 0)
        Choose(_index + (event.ScrollDelta.Y < 0 ? 1 : -1));
}

void PickerWheel::OnPointerClick(PointerEvent& event)
{
    auto const below = GetNode()->LocalRect().Center().Y - GetNode()->ToLocal(event.Position).Y;
    // With rows of 180, a click 200 below the middle gives 1.1 and so the next row; 80 below gives
    // 0.4 and keeps the current one.
    Choose(_index + int(std::nearbyint(below / _itemHeight)));
}

void PickerWheel::Choose(int index)
{
    if (_rows.empty())
        return;
    TurnTo(index);
    OnChosen(_index);
}

void PickerWheel::OnLateUpdate()
{
    ScrollView::OnLateUpdate();
    if (_rows.empty() || !Content)
        return;
    bool const isHeld = GetScene().GetInput().IsHeld();
    if (isHeld)
        _isSettling = false;
    if (!_isSettling) {
        // Fast wheels turn for longer, slow ones come to rest soon.
        DecelerationRate = Speed() < 500 ? 0.01f : Speed() < 3000 ? 0.05f : 0.135f;
        // At 500 with rows of 180 this is 2.8, so row 3. Content pulled past an end is clamped to
        // the first or last shown row.
        SetIndex(std::clamp(int(std::nearbyint(Content->AnchoredPosition().Y / _itemHeight)), 0, _shownCount - 1));
        // Once this is true the block is skipped, so OnChosen is raised once for each stop.
        _isSettling = !isHeld && Speed() <= _snapSpeed;
        if (_isSettling)
            OnChosen(_index);
    }
    if (_isSettling)
        Settle(GetScene().RealDelta());
}

void PickerWheel::Settle(float seconds)
{
    StopMovement();
    auto const place = Content->AnchoredPosition().Y;
    auto const target = float(_index) * _itemHeight;
    // An exponential approach, the same at any frame rate: 1/60 second covers about 26% of what is
    // left. It would never quite arrive, hence the jump within half a unit.
    auto const distance = (target - place) * (1 - std::exp(-18 * seconds));
    Content->SetAnchoredY(std::fabs(target - place) < 0.5f ? target : place + distance);
}

void PickerWheel::SetIndex(int index)
{
    if (index == _index)
        return;
    ShowSelected(_index, /*isSelected=*/false);
    _index = index;
    ShowSelected(_index, /*isSelected=*/true);
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    // Last, so that a listener reading Index gets the new row.
    OnIndexChanged(_index);
}

void PickerWheel::ShowSelected(int index, bool isSelected)
{
    if (index < 0 || index >= RowCount() || !_rows[std::size_t(index)])
        return;
    for (auto const look : _rows[std::size_t(index)]->GetComponents<SelectionLook>())
        look->ShowSelected(isSelected);
}

MemberTable const& PickerWheel::Members()
{
    static auto const table = MemberTable::Of<PickerWheel, ScrollView>({
        Field<&PickerWheel::_textElement>(),
        Field<&PickerWheel::_snapSpeed>(),
        Field<&PickerWheel::OnIndexChanged>(),
        Field<&PickerWheel::OnChosen>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<PickerWheel>("PickerWheel");

}

/*
 * Lays out nodes by the device's safe area. One component makes a strip as thick as the inset at
 * its edge, the other sets its node's anchors to the safe rectangle. Both do so when they are
 * enabled and again at each change of the safe area until they are disabled; the second also
 * follows the resolution.
 */
#include "Lark/Shell/Display/SafeAreaPanel.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Drawing/Graphic.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

void SafeAreaPanel::OnEnable()
{
    SetupSafeAreaPanel();
    _safeAreaChange = DisplayManager::OnSafeAreaChanged.Add([this](Rect) { SetupSafeAreaPanel(); });
}

void SafeAreaPanel::OnDisable()
{
    _safeAreaChange.End();
    // Size() must not report a strip that is no longer there. Enabling works the thickness out
    // afresh.
    _size = 0;
    GetNode()->SetSizeDelta({});
}

void SafeAreaPanel::SetColor(Color const& color)
{
    if (_panelImage)
        _panelImage->SetColor(color);
}

void SafeAreaPanel::SetupSafeAreaPanel()
{
    struct Place {
        Vec2 Pivot;
        Vec2 AnchorMin;
        Vec2 AnchorMax;
    };
    // Indexed by Type, as are the insets below, so both must keep the order top, right, bottom,
    // left. An entry holds the pivot, the lower and the upper anchor: the top strip is tied to (0,
    // 1) and (1, 1) with its pivot on the upper edge, so it spans the parent's width and grows
    // downwards.
    static constexpr Place Places[] = {
        {{0, 1}, {0, 1}, {1, 1}}, {{1, 0}, {1, 0}, {1, 1}}, {{1, 0}, {0, 0}, {1, 0}}, {{0, 1}, {0, 0}, {0, 1}}};
    auto const offset = DisplayManager::GetSafeAreaOffset();
    float const insets[] = {offset.Top, offset.Right, offset.Bottom, offset.Left};
    auto const node = GetNode();
    if (!_keepsAnchors) {
        auto const& place = Places[int(_panelType)];
        node->SetPivot(place.Pivot);
        node->SetAnchors(place.AnchorMin, place.AnchorMax);
    }
    // A forced size of 20 gives 20 where the inset is 0, and gives way to an inset of 44.
    _size = std::max(insets[int(_panelType)], _minForcedSize);
    bool const isHorizontal = _panelType == Type::Top || _panelType == Type::Bottom;
    // The 0 is for the direction in which the anchors stretch: it adds nothing to the parent's
    // length.
    node->SetSizeDelta(isHorizontal ? Vec2{0, _size} : Vec2{_size, 0});
}

void SafeAreaRect::OnEnable()
{
    Refresh();
    _changes += DisplayManager::OnSafeAreaChanged.Add([this](Rect) { Refresh(); });
    _changes += DisplayManager::OnResolutionChanged.Add([this](Vec2) { Refresh(); });
}

void SafeAreaRect::Refresh()
{
    auto area = DisplayManager::GetSafeArea();
    Vec2 const screen{float(DisplayManager::Width()), float(DisplayManager::Height())};
    // An axis that doesn't conform runs over the whole screen, so that its anchors become 0 and 1.
    if (!_conformX)
        area = {0, area.Y, screen.X, area.Height};
    if (!_conformY)
        area = {area.X, 0, area.Width, screen.Y};
    // Pixels become fractions of the screen: if it is 2000 high and the area reaches from 100 to
    // 1900, the vertical anchors are 0.05 and 0.95.
    GetNode()->SetAnchors(
        {area.Left() / screen.X, area.Bottom() / screen.Y}, {area.Right() / screen.X, area.Top() / screen.Y});
}

EnumNames const& NamesOf(SafeAreaPanel::Type)
{
    using Type = SafeAreaPanel::Type;
    static EnumNames const names{
        {"Top", Type::Top}, {"Right", Type::Right}, {"Bottom", Type::Bottom}, {"Left", Type::Left}};
    return names;
}

MemberTable const& SafeAreaPanel::Members()
{
    static auto const table = MemberTable::Of<SafeAreaPanel>({
        Field<&SafeAreaPanel::_panelType>(),
        Field<&SafeAreaPanel::_minForcedSize>(),
        Field<&SafeAreaPanel::_keepsAnchors>(),
        Field<&SafeAreaPanel::_panelImage>().Optional(),
    });
    return table;
}

MemberTable const& SafeAreaRect::Members()
{
    static auto const table = MemberTable::Of<SafeAreaRect>({
        Field<&SafeAreaRect::_conformX>(),
        Field<&SafeAreaRect::_conformY>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<SafeAreaPanel>("SafeAreaPanel"),
    ComponentType::Add<SafeAreaRect>("SafeAreaRect"),
};

}

/*
 * Switches between tabs by index, for two kinds of view. Opening takes the index from the route or
 * keeps the current one, and SetActiveTab passes it to the shared TabLooks helpers, which apply it
 * to separate lists of views, indicators and texts. Position alone links these lists, so their
 * order has to agree. The two views differ in how they treat an index that is out of range.
 */
#include "Lark/Controls/TabView.h"

#include "Core/StringExtensions.h"
#include "Lark/Controls/TabLooks.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

int TabOf(Shell::ViewContext const& context, int present, int fallback)
{
    // No parameter keeps the present tab; a parameter of "2" opens tab 2, and fallback is handed
    // on for text that is no number.
    auto const found = context.RouteParams.find("tabindex");
    return found == context.RouteParams.end() ? present : StringExtensions::AsInt(found->second, fallback);
}

}

// ---- TabView

void TabView::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    // A malformed index leads to the first tab here, but to the current one in TabOverlayView.
    SetActiveTab(TabOf(context, _activeTabIndex, 0));
}

void TabView::SetActiveTab(int tabIndex)
{
    _activeTabIndex = tabIndex;
    TabLooks::ShowOnly(subViews, tabIndex);
    TabLooks::EnableOnly(activeTabIndicators, tabIndex);
    if (UseTextColorChange)
        TabLooks::Colour(ActiveTabTexts, tabIndex, ActiveTextColor, InactiveTextColor);
}

// No item has the index -1, so none is shown as active. _activeTabIndex stays as it is, so the
// next opening without a parameter brings the tab back.
void TabView::Reset()
{
    TabLooks::ShowOnly(subViews, -1);
    TabLooks::EnableOnly(activeTabIndicators, -1);
}

MemberTable const& TabView::Members()
{
    static auto const table = MemberTable::Of<TabView, ViewBase>({
        Field<&TabView::subViews>("subViews"),
        Field<&TabView::activeTabIndicators>("activeTabIndicators"),
        Field<&TabView::_activeTabIndex>("ActiveTabIndex"),
        Field<&TabView::UseTextColorChange>("UseTextColorChange"),
        Field<&TabView::ActiveTabTexts>("ActiveTabTexts"),
        Field<&TabView::ActiveTextColor>("ActiveTextColor"),
        Field<&TabView::InactiveTextColor>("InactiveTextColor"),
        Handler<&TabView::SetActiveTab>("SetActiveTab"),
    });
    return table;
}

// ---- TabOverlayView

void TabOverlayView::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    SetActiveTab(TabOf(context, activeTabIndex, activeTabIndex));
}

void TabOverlayView::SetActiveTab(int tabIndex)
{
    // With three views, index 3 is dropped before anything changes, so the tab shown stays and
    // activeTabIndex isn't overwritten.
    if (tabIndex < 0 || tabIndex >= int(subViews.size()))
        return;
    activeTabIndex = tabIndex;
    TabLooks::ShowOnly(subViews, tabIndex);
    if (_useSpriteSwap)
        TabLooks::SwapSprites(activeTabIndicators, tabIndex, _activeSprite, _inactiveSprite);
    TabLooks::EnableOnly(activeTabIndicators, tabIndex);
    // Colour and weight go to the same texts and can be combined.
    if (_useTextColorChange)
        TabLooks::Colour(_tabTextElements, tabIndex, _activeTextColor, _inactiveTextColor);
    if (_useFontChange)
        TabLooks::SetWeights(_tabTextElements, tabIndex, _activeFont, _inactiveFont);
}

MemberTable const& TabOverlayView::Members()
{
    static auto const table = MemberTable::Of<TabOverlayView, ViewBase>({
        Field<&TabOverlayView::subViews>("subViews"),
        Field<&TabOverlayView::activeTabIndicators>("activeTabIndicators"),
        Field<&TabOverlayView::activeTabIndex>("activeTabIndex"),
        Field<&TabOverlayView::_useSpriteSwap>("_useSpriteSwap"),
        Field<&TabOverlayView::_activeSprite>("_activeSprite"),
        Field<&TabOverlayView::_inactiveSprite>("_inactiveSprite"),
        Field<&TabOverlayView::_tabTextElements>("_tabTextElements"),
        Field<&TabOverlayView::_useTextColorChange>("_useTextColorChange"),
        Field<&TabOverlayView::_activeTextColor>("_activeTextColor"),
        Field<&TabOverlayView::_inactiveTextColor>("_inactiveTextColor"),
        Field<&TabOverlayView::_useFontChange>("_useFontChange"),
        Field<&TabOverlayView::_activeFont>("_activeFont"),
        Field<&TabOverlayView::_inactiveFont>("_inactiveFont"),
        Handler<&TabOverlayView::SetActiveTab>("SetActiveTab"),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<TabView>("TabView"),
    ComponentType::Add<TabOverlayView>("TabOverlayView"),
};

}

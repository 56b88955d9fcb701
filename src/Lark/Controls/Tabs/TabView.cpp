/*
 * Opens a screen on the tab its route asks for and switches between tabs afterwards. OnOpen reads
 * the index through TabOf and passes it to SetActiveTab, which is virtual, so a derived view's
 * override also handles the opening. Both views store the index and repaint through TabLooks. They
 * differ in their limits: TabView accepts an index outside its lists and then shows no tab, while
 * TabOverlayView ignores it and stays as it is.
 */
#include "Lark/Controls/Tabs/TabView.h"

#include "Core/StringExtensions.h"
#include "Lark/Controls/Tabs/TabLooks.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// Without the parameter the view stays on its present tab. With one, its text goes to AsInt
// together with the fallback, so "2" gives tab 2.
int TabOf(Shell::ViewContext const& context, int present, int fallback)
{
    auto const found = context.RouteParams.find("tabindex");
    return found == context.RouteParams.end() ? present : StringExtensions::AsInt(found->second, fallback);
}

}

// ---- TabView

void TabView::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    // The fallback is the first tab here, whereas TabOverlayView falls back on the tab it has.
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

void TabView::Reset()
{
    // _activeTabIndex isn't touched, so the next OnOpen without a tab in its route brings the same
    // tab back.
    TabLooks::ShowOnly(subViews, -1);
    TabLooks::EnableOnly(activeTabIndicators, -1);
}

MemberTable const& TabView::Members()
{
    static auto const table = MemberTable::Of<TabView, ViewBase>({
        Field<&TabView::subViews>(),
        Field<&TabView::activeTabIndicators>(),
        Field<&TabView::_activeTabIndex>("ActiveTabIndex"),
        Field<&TabView::UseTextColorChange>(),
        Field<&TabView::ActiveTabTexts>(),
        Field<&TabView::ActiveTextColor>(),
        Field<&TabView::InactiveTextColor>(),
        Handler<&TabView::SetActiveTab>(),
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
    // The range comes from subViews, not from the indicators. A route that asks for tab 5 of 3
    // leaves the stored index and the looks unchanged.
    if (tabIndex < 0 || tabIndex >= int(subViews.size()))
        return;
    activeTabIndex = tabIndex;
    TabLooks::ShowOnly(subViews, tabIndex);
    if (_useSpriteSwap)
        TabLooks::SwapSprites(activeTabIndicators, tabIndex, _activeSprite, _inactiveSprite);
    TabLooks::EnableOnly(activeTabIndicators, tabIndex);
    if (_useTextColorChange)
        TabLooks::Colour(_tabTextElements, tabIndex, _activeTextColor, _inactiveTextColor);
    if (_useFontChange)
        TabLooks::SetWeights(_tabTextElements, tabIndex, _activeFont, _inactiveFont);
}

MemberTable const& TabOverlayView::Members()
{
    static auto const table = MemberTable::Of<TabOverlayView, ViewBase>({
        Field<&TabOverlayView::subViews>(),
        Field<&TabOverlayView::activeTabIndicators>(),
        Field<&TabOverlayView::activeTabIndex>(),
        Field<&TabOverlayView::_useSpriteSwap>(),
        Field<&TabOverlayView::_activeSprite>(),
        Field<&TabOverlayView::_inactiveSprite>(),
        Field<&TabOverlayView::_tabTextElements>(),
        Field<&TabOverlayView::_useTextColorChange>(),
        Field<&TabOverlayView::_activeTextColor>(),
        Field<&TabOverlayView::_inactiveTextColor>(),
        Field<&TabOverlayView::_useFontChange>(),
        Field<&TabOverlayView::_activeFont>(),
        Field<&TabOverlayView::_inactiveFont>(),
        Handler<&TabOverlayView::SetActiveTab>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<TabView>("TabView"),
    ComponentType::Add<TabOverlayView>("TabOverlayView"),
};

}

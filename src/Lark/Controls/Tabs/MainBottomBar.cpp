/*
 * Shows the bottom bar and marks the tab that belongs to the open view. Open stores the uri,
 * updates the buttons and refreshes the listed nodes before it activates the bar, so the bar
 * appears up to date. A click only asks the router; the mark moves when Open is called with the
 * new uri.
 */
#include "Lark/Controls/Tabs/MainBottomBar.h"

#include "Core/ViewInterfaces.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

void MainBottomBar::Open(std::string const& viewUri, Shell::ViewContext const& /*context*/)
{
    _currentUri = viewUri;
    UpdateButtons();
    for (auto const& node : _refreshables) {
        if (!node)
            continue;
        for (auto const refreshable : node->GetComponents<IRefreshable>())
            refreshable->Refresh();
    }
    GetNode()->SetActive(true);
}

void MainBottomBar::Close() { GetNode()->SetActive(false); }

void MainBottomBar::UpdateButtons()
{
    for (auto const& tab : _tabs) {
        // Part of the uri is enough: a Route of "feed" matches "feed/12" but also "newsfeed", so
        // routes must not contain one another if just one tab is to light up.
        bool const isOpen = _currentUri.find(tab.Route) != std::string::npos;
        if (!tab.Button)
            continue;
        for (auto const look : tab.Button->GetComponents<SelectionLook>())
            look->ShowSelected(isOpen);
    }
}

void MainBottomBar::OnClick_Show(std::string const& route) { Shell::Router::Next(route); }

MemberTable const& MainBottomBar::Tab::Members()
{
    static auto const table = MemberTable::Of<Tab>({
        Field<&Tab::Route>(),
        Field<&Tab::Button>(),
    });
    return table;
}

MemberTable const& MainBottomBar::Members()
{
    static auto const table = MemberTable::Of<MainBottomBar>({
        Field<&MainBottomBar::_tabs>(),
        Field<&MainBottomBar::_refreshables>(),
        Handler<&MainBottomBar::OnClick_Show>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MainBottomBar>("MainBottomBar");

}

/*
 * Opens the list screen from a list of towns, and checks its order, its search and the way a
 * choice gets back. The options travel through the memory cache under the name that the route
 * carries, so they have to be stored before the route opens.
 */
#include <doctest/doctest.h>

#include "Lark/Account/Screens/Choosing/ListSelectView.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Shell/ShellTest.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Account;
using Shell::Router;

namespace {

struct ListSelectTest : Shell::ShellTest {
    ListSelectTest()
    {
        DefineView("UI/Home/LandingPage");
        Router::Next("/landingpage");
        for (auto const name : {"Örebro", "Zinkgruvan", "Aneby"})
            Options.Data.push_back({.Name = name, .Data = std::string(name)});
        Options.CallBack = [this](std::any const& data) { Chosen = std::any_cast<std::string>(data); };
        Options.CallBackPrevious = [this] { Chosen = "nothing"; };
    }
    void Open(std::string const& route = "/listselect/towns")
    {
        // Stores a copy, so a test that changes Options has to call Open() again.
        Storage::MemoryCache::Set("towns", std::optional(Options));
        Router::Next(route);
        Wait(0.5f);
    }
    std::string Names() const
    {
        std::string names;
        auto& pool = View()->GetNode()->GetComponentInChildren<Controls::ItemList>()->Scroll().Pool;
        // Pooled rows needn't lie in the order of the list, so they are sorted before they are
        // read.
        pool.SortInUse();
        for (auto const& row : pool.InUse())
            names += row->Obj->FindDeep("Title")->GetComponent<Stage::Label>()->Text() + " ";
        return names;
    }
    static ListSelectView* View() { return dynamic_cast<ListSelectView*>(Shell::RouteViewController::CurrentView()); }

    ListSelectView::Options Options;
    std::string Chosen;
};

}

TEST_CASE_FIXTURE(ListSelectTest, "Items are sorted, those that begin with the search first")
{
    Open();
    CHECK(Names() == "Aneby Zinkgruvan Örebro ");
    Tap("Search");
    TheScene.GetInput().Type("n");
    Step(2);
    // Both hold an n but neither begins with it, so they stay in alphabetical order; Örebro has
    // none.
    CHECK(Names() == "Aneby Zinkgruvan ");
    Router::Previous();
    Options.IsOrderedData = true;
    Open();
    // Data that counts as ordered keeps the order in which the constructor added it.
    CHECK(Names() == "Örebro Zinkgruvan Aneby ");
}

TEST_CASE_FIXTURE(ListSelectTest, "The choice reaches who has asked, and the list goes")
{
    Open("/listselect/rw/towns/town");
    Tap("Zinkgruvan");
    CHECK(Chosen == "Zinkgruvan");
    // The last part of the route, town, is the key under which the choice is left.
    CHECK(Storage::MemoryCache::Consume<std::string>("town") == "Zinkgruvan");
    CHECK(OpenRoute() == "/landingpage");
    Open();
    Tap("icon:arrow_back");
    CHECK(Chosen == "nothing");
    CHECK(OpenRoute() == "/landingpage");
    Router::Next("/listselect/towns"); // Nobody has said what to choose from.
    CHECK(OpenRoute() == "/landingpage");
}

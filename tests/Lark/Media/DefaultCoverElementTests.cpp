/*
 * Checks that a cover hands itself to its callback when tapped, and that its mark follows the path
 * it is told is selected.
 */
#include "Lark/Media/Screens/DefaultCoverElement.h"

#include <doctest/doctest.h>

#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark::Media;
using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "The cover that was chosen is marked")
{
    // The attributes name the nodes that serve as border and icon, so the names must match.
    Templates::Define("Test/Cover", R"(<Node><DefaultCoverElement _selectedBorder="Border" _selectedIcon="Check"/>
        <Node Name="Border"/><Node Name="Check"/></Node>)");
    auto const cover = Templates::Instantiate<DefaultCoverElement>("Test/Cover", Root);
    auto const isMarked = [&] { return cover->GetNode()->Find("Check")->IsSelfActive(); };
    DefaultCoverElement const* chosen = nullptr;
    cover->Setup("covers/links.jpg", [&](DefaultCoverElement& element) { chosen = &element; }, false);
    CHECK_FALSE(isMarked());
    cover->OnClick_Select();
    CHECK(chosen == cover);
    // The mark shows because this is the path given to Setup; another path takes it away again.
    cover->ToggleSelected("covers/links.jpg");
    CHECK(isMarked());
    cover->Setup("", {}, false); // Leaves all as it is.
    CHECK(isMarked());
    cover->ToggleSelected("covers/heath.jpg");
    CHECK_FALSE(isMarked());
}

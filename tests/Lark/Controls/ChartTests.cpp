/*
 * Feeds numbers to charts, progress bars and a flag and reads back the sizes, angles, colours and
 * labels they lead to. The charts turn their values into shares of the sum, while the bars take a
 * fraction between 0 and 1. Most results are there as soon as the setter returns; only the
 * animated fills need Wait.
 */
#include <doctest/doctest.h>

#include "Lark/Controls/Charts/BarChart.h"
#include "Lark/Controls/Charts/PieChart.h"
#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Stage/Drawing/Arc.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;

TEST_CASE_FIXTURE(
    StageTest, "Bars have the size and the label of their share, and the colour of their side of the threshold")
{
    auto const chart = Templates::Instantiate<BarChart>("Controls/BarChart", Root);
    auto const bar = [&](std::string_view name) { return chart->GetNode()->FindDeep(name); };
    chart->SetValues({25, 30, 45}, true, 30);
    CHECK(Shows("25%"));
    CHECK(Shows("45%"));
    // The share of 25 out of 100 gives 220 * 0.25 = 55, and 8 units are added to it, which makes
    // 63.
    CHECK(bar("FirstBar")->Height() == 220 * 0.25f + 8);
    CHECK(bar("FirstBar")->GetComponent<Box>()->Color() == Color::FromBytes(0x1A, 0xA8, 0x5D));
    // The value 30 equals the threshold and already has the second colour; only values below it
    // get the first.
    CHECK(bar("SecondBar")->GetComponent<Box>()->Color() == Color::FromBytes(0xD0, 0x02, 0x1B));

    chart->SetValues({1, 7, 0}, true, true, false);
    CHECK(Shows("12%")); // 12.5 goes to the even neighbour.
    CHECK_FALSE(bar("ThirdBar")->IsActiveInHierarchy());
}

TEST_CASE_FIXTURE(StageTest, "Segments follow each other round the circle, and small ones have no label")
{
    auto const pie = Templates::Instantiate<PieChart>("Controls/PieChart", Root);
    pie->SetValues({25, 25, 47, 3});
    auto const third = pie->GetNode()->Find("Third");
    // Third starts where the first two end, at 25 + 25 = 50 percent of the circle. Angles run
    // clockwise here, so that is -180 degrees.
    CHECK(third->EulerAngles().Z == doctest::Approx(-180));
    CHECK(third->GetComponent<Arc>()->FillAmount() == doctest::Approx(0.47));
    CHECK(Shows("47%"));
    CHECK_FALSE(Shows("3%"));
    pie->StartRoutine(pie->SetGraphValuesAnimated());
    Wait(1.5f);
    CHECK(pie->GetNode()->Find("First")->GetComponent<Arc>()->FillAmount() == doctest::Approx(0.25));
    // The segments fill one after the other: First is complete while Third has not begun. After
    // 4.5 seconds in all, Third has its full share too.
    CHECK(third->GetComponent<Arc>()->FillAmount() == 0);
    Wait(3);
    CHECK(third->GetComponent<Arc>()->FillAmount() == doctest::Approx(0.47));
    // The sum is 0, so there are no shares to work out, and no label may appear.
    pie->SetValues({0, 0, 0, 0});
    CHECK_FALSE(Shows("%"));
}

TEST_CASE_FIXTURE(StageTest, "A code without a flag shows nothing")
{
    auto const flag = Templates::Instantiate<CountryFlagImage>("Controls/Flag", Root);
    for (auto const& [code, isShown] :
        std::map<std::string, bool>{{"se", true}, {"USA", false}, {"SE", true}, {"", false}}) {
        flag->Setup(code);
        CHECK(flag->GetNode()->IsSelfActive() == isShown);
    }
}

TEST_CASE_FIXTURE(StageTest, "Bars that show how far something is")
{
    Templates::Define(
        "Test/Progress", R"(<Node><Node Name="Back" Width="400" Height="20"><Node Name="Front"><Box/></Node></Node>
        <Node Name="Done"><ProgressBar _background="Back" _foreground="Front"/></Node>
        <Node Name="Left"><ProgressBar _background="Back" _foreground="Front" _flipProgress="true"/></Node>
        <Node Name="Container" Width="200" Height="20"><Node Name="Bar"><Box/></Node>
        <BarImageFiller _barImage="Bar" _barColorImage="Bar" _animateBarColor="true"/></Node></Node>)");
    auto const page = Templates::Instantiate("Test/Progress", Root);
    auto const find = [&](std::string_view name) { return page->FindDeep(name); };
    auto const front = find("Front");
    find("Done")->GetComponent<ProgressBar>()->SetProgress(0.25f);
    CHECK(front->Width() == 100);
    CHECK(front->OffsetMin().X == 0);
    // Values above 1 are held at the full width of 400.
    find("Done")->GetComponent<ProgressBar>()->SetProgress(1.4f);
    CHECK(front->Width() == 400);
    find("Left")->GetComponent<ProgressBar>()->SetProgress(0.25f);
    // Both progress bars drive the same Front. The flipped one shows what is left, (1 - 0.25) *
    // 400 = 300, and keeps to the right edge.
    CHECK(front->Width() == 300);
    CHECK(front->OffsetMax().X == 0);

    auto const filler = find("Container")->GetComponent<BarImageFiller>();
    filler->SetFill(0.5f);
    CHECK(find("Bar")->Width() == 100);
    // Runs the fill up to 1. After 0.2 seconds it is still below 60 percent of the container's 200
    // units, and after half a second it is full and the colour has become pure green.
    filler->AnimateFill(0, 1);
    Wait(0.2f);
    CHECK(find("Bar")->Width() < 120);
    Wait(0.3f);
    CHECK(find("Bar")->Width() == 200);
    CHECK(find("Bar")->GetComponent<Box>()->Color() == Color{0, 1, 0, 1});
}

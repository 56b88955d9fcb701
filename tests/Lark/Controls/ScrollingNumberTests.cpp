/*
 * Rolls a displayed number from one value to the next and checks the number of steps, the digits
 * left standing and the sign. The rows run one after another on the same control, so each starts
 * from what the row before left behind.
 */
#include "Lark/Controls/Motion/ScrollingNumber.h"

#include <doctest/doctest.h>

#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Controls;
using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "Digits roll by the shorter way in the direction of the change, and end at the number")
{
    auto const number = Templates::Instantiate<ScrollingNumber>("Controls/ScrollingNumber", Root);
    auto const label = [&](std::string const& name) {
        return number->GetNode()->FindDeep(name)->GetComponent<Label>();
    };
    // The sign is not part of this text, so -0.3 is expected as "0.3".
    auto const shown = [&] { return label("TensA")->Text() + label("OnesA")->Text() + label("DecimalA")->Text(); };
    struct {
        float From;
        float To;
        int Steps;
        char const* Shown;
    } const tests[] = {
        {12.4f, 12.7f, 3, "12.7"},
        {12.7f, 13.2f, 5, "13.2"},
        {12.4f, 11.9f, 5, "11.9"},
        {12.4f, 11.4f, 10, "11.4"},
        {9.0f, 10.0f, 10, "10.0"},
        {10.3f, 9.8f, 5, "9.8"},
        {0.4f, -0.3f, 7, "0.3"},
        {-2.3f, -1.8f, 5, "1.8"},
        {-1.0f, -0.8f, 2, "0.8"},
        {-2.3f, -2.5f, 2, "2.5"},
        {-2.8f, -3.1f, 3, "3.1"},
    };
    for (auto const& test : tests) {
        CAPTURE(test.From);
        CHECK(number->GetScrollStepTotal(test.From, test.To) == test.Steps);
        auto const tween = number->GetAsTween(test.From, test.To, 0.5f);
        REQUIRE(tween);
        Wait(0.6f);
        CHECK(shown() == test.Shown);
        CHECK(label("TensA")->GetNode()->Parent()->IsSelfActive() == (test.To >= 10));
        CHECK(label("DecimalA")->GetNode()->AnchoredPosition().Y == 0);
    }
    // The last row ended at -3.1, so the sign must be showing now.
    Wait(0.5f);
    CHECK(label("Sign")->Color().A == 1);
    CHECK(label("Sign")->GetNode()->IsSelfActive());
    number->ResetElements(7.5f);
    Step(2);
    CHECK(shown() == "7.5");
    CHECK_FALSE(label("Sign")->GetNode()->IsSelfActive());
}

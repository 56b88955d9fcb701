/*
 * Taps the same place twice in quick succession during registration. On a screen that stays, both
 * taps count; on one that the first tap leaves, the second must not choose anything on the screen
 * that follows.
 */
#include <doctest/doctest.h>

#include "Lark/Account/Screens/Registration/RegisterHCPEntryView.h"
#include "Lark/AppTest.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/ScreenReader.h"

using namespace Lark;
using namespace Lark::Account;

namespace {

struct RegistrationTapTest : Testing::AppTest {
    RegistrationTapTest() { Tap("Create account"); }

    void DoubleTap(std::string_view text)
    {
        Settle();
        // The place is looked up before the first tap, because the text may be gone by the second.
        auto const place = Stage::ScreenReader::FindText(GetScene(), text).at(0).Area.Center();
        Tap(place);
        Wait(0.25f);
        // Goes straight to the pointer input, so that the press lands there whatever the screen
        // now shows.
        GetScene().GetInput().PointerDown(0, place);
        GetScene().GetInput().PointerUp(0, place);
        Wait(1);
    }
};

}

TEST_CASE_FIXTURE(RegistrationTapTest, "A double tap on Continue chooses no country")
{
    Type("First name", "Maja");
    Type("Last name", "Holm");
    Type("E-mail", "maja.holm@lark.example");
    Type("Password", "secret");
    Type("Password again", "secret");
    TapNode("TermsSwitch");
    DoubleTap("Continue");
    CHECK(Shows("Where do you live?"));
}

TEST_CASE_FIXTURE(RegistrationTapTest, "A double tap types two digits of a handicap, but doesn't skip the birthday")
{
    auto const host = dynamic_cast<MainViewController*>(Shell::RouteViewController::CurrentView());
    host->SwitchView<RegisterHCPEntryView>();
    DoubleTap("1");
    CHECK(host->GetSubView<RegisterHCPEntryView>()->GetHcpInput() == "11");
    DoubleTap("Done");
    CHECK(Shows("When were you born?"));
}

/*
 * Lets the request for clubs fail during registration, and checks that the error isn't shown as an
 * empty result and that a retry lists clubs.
 */
#include "Lark/AppTest.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"

using Lark::Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "A search for the home club that has failed doesn't claim that there is no club")
{
    Tap("Create account");
    Type("First name", "Maja");
    Type("Last name", "Holm");
    Type("mail", "maja.holm@lark.example");
    Type("Password", "secret1");
    PressReturn();
    // Return has moved on to the field for the repetition.
    GetScene().GetInput().Type("secret1");
    PressReturn();
    TapNode("TermsSwitch");
    Tap("Continue");
    Type("Search countries", "swe");

    Server.Fail("GET clubs");
    Tap("Sweden");
    CHECK(Sees("Our server has a problem"));
    CHECK_FALSE(Shows("No club found"));
    Server.Restore();
    Tap("Try again");
    CHECK(Sees("Askhult Golfklubb"));
}

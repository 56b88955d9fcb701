/*
 * Checks how a row with four places tells of the users that don't fit, and that places left over
 * are switched off.
 */
#include "Lark/Results/Screens/PlayerAvatarsComponent.h"

#include <doctest/doctest.h>

#include "Lark/Api/Model/User.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Stage;

TEST_CASE_FIXTURE(StageTest, "A row of avatars tells how many more there are")
{
    auto const row = Templates::Instantiate<Results::PlayerAvatarsComponent>("Controls/PlayerAvatars", Root);
    Api::User const user{.Id = 5, .FirstName = "Ada"};
    // Six users leave 6 - 4 = 2 over. With 150 there would be 146, but the counter stops at 99.
    row->SetAvatars(std::vector<Api::User const*>(6, &user));
    CHECK(Shows("+2"));
    row->SetAvatars(std::vector<Api::User const*>(150, &user));
    CHECK(Shows("+99"));
    row->SetAvatars(std::vector<Api::User const*>(3, &user));
    CHECK_FALSE(Shows("+"));
    CHECK_FALSE(row->GetNode()->Find("Fourth")->IsSelfActive());
}

/*
 * Checks the two ways in which a round of the history comes about, from the server's JSON and from
 * a game on the device, and how its players become a row of avatars. The first two cases work on
 * plain objects, while the last needs the app with a signed-in user.
 */
#include "Lark/Results/Model/LegacyRoundObject.h"

#include "Core/Json.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/Results/Screens/PlayerAvatarsComponent.h"
#include "Stage/Text/Label.h"
#include "Lark/AppTest.h"
#include "Stage/Templates/Template.h"

namespace Lark::Results {

TEST_CASE("A round of the history is read as the server writes it")
{
    auto const round =
        Json::Read<LegacyRoundObject>(R"({"EventId":9,"RoundId":8000000000,"StartTime":"2026-06-13T08:30:00+02:00",
        "ClubTimezone":{"Name":"Europe/Stockholm","Offset":200},"TournamentType":null,"Parent":{"EventId":4,"TournamentType":"rvb"},
        "WithPlayers":[{"ProfileId":3,"FirstName":"Ada","LastName":null,"Gender":2}],"HcpRoundStatus":3,"News":1})");
    REQUIRE_FALSE(round.HasError());
    CHECK(round.Value().RoundId == 8000000000);
    CHECK(round.Value().ClubTimezone.Name == "Europe/Stockholm");
    CHECK(round.Value().Parent.TournamentType == "rvb");
    CHECK(round.Value().HcpRoundStatus == Handicaps::WHSRoundStatus::CALCULATED);
    REQUIRE(round.Value().WithPlayers.size() == 1);
    CHECK(round.Value().WithPlayers[0].FullName() == "Ada");
}

TEST_CASE("A game on this device becomes a round of the history with those who are in its groups")
{
    Game::GameFixture game;
    auto const group = game.AddGroup();
    game.Add(7, group);
    game.Add(8, group);
    // Player 8 is taken out before the conversion, so only player 7 may appear in the round.
    game.Game->DeletePlayer(8);
    game.Game->TournamentType = "user";
    auto const round = LegacyRoundObject::Create(game.Game.get(), game.Round.get());
    REQUIRE(round);
    CHECK(round->EventId == 5001);
    CHECK(round->CourseId == 12);
    CHECK(round->TournamentType == "user");
    REQUIRE(round->WithPlayers.size() == 1);
    CHECK(round->WithPlayers[0].ProfileId == 7);
    // Without a round there is nothing to convert, and the result is null.
    CHECK_FALSE(LegacyRoundObject::Create(game.Game.get(), nullptr));
}

TEST_CASE_FIXTURE(Testing::AppTest, "The avatars of a played round begin with the signed-in user")
{
    SignIn();
    LegacyRoundObject round;
    // Three companions and the signed-in user fill exactly four places, so the fourth shows an
    // Owen and the counter for more stays hidden.
    round.WithPlayers.resize(3);
    for (auto& player : round.WithPlayers)
        player.FirstName = "Owen";
    auto const row = Stage::Templates::Instantiate<Results::PlayerAvatarsComponent>("Controls/PlayerAvatars", Canvas());
    row->Setup(round);
    auto const initials = [&](std::string_view slot) {
        return row->GetNode()->Find(slot)->FindDeep("Initials")->GetComponent<Stage::Label>()->Text();
    };
    CHECK(initials("First") == "NL");
    CHECK(initials("Fourth") == "O");
    CHECK_FALSE(row->GetNode()->Find("More")->IsSelfActive());
}

}

/*
 * Tests the model of a game and of the Red-vs-Blue event: changes and their events, JSON, groups,
 * teams, formats, tees and names. Where a case needs a filled game it builds one with GameFixture,
 * changes it through GameEvent or the utilities and reads the parts back. Ids carry meaning here:
 * 9 is the fixture's round, odd users are men with tees 120 on course 12, even ones women with
 * 121, and a negative id belongs to what the server doesn't know yet.
 */
#include <doctest/doctest.h>

#include <algorithm>

#include "Core/Json.h"
#include "Core/JsonValue.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Operations/GameInvariants.h"
#include "Lark/Game/Model/Operations/MultiroundTeeboxUtils.h"
#include "Lark/Game/Model/Operations/PlayerUtils.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/Game/Model/SuperGameEvent.h"

using namespace Lark;
using namespace Lark::Game;
using Game::GameFormat::MatchPlayIndividual;
using Game::GameFormat::StrokePlayBetterBall;
using Game::GameFormat::StrokePlayIndividual;
using Handicaps::WHSRoundStatus;

TEST_CASE("One subscription to the game tells of every change in it, once")
{
    GameFixture fixture;
    auto const group = fixture.AddGroupOf({1, 2});
    // Called twice on purpose: if the second call connected the parts again, each change would be
    // told twice.
    fixture.Game->EnsureEvents();
    fixture.Game->EnsureEvents();
    std::vector<GameChange> changes;
    auto const subscription = fixture.Game->PropertyChanged.Add([&](GameChange change) { changes.push_back(change); });

    // The game has this name already, and half a minute more doesn't count as another start, so
    // neither call tells of a change.
    fixture.Game->SetName("Saturday");
    fixture.Game->SetStartTime(fixture.Game->StartTime().AddSeconds(30));
    CHECK(changes.empty());
    fixture.Round->SetStartTime(fixture.Round->StartTime().AddMinutes(1));
    group->SetName("The early ones");
    fixture.Game->GetPlayer(2)->SetStatus("wd");
    auto const score = std::make_shared<HoleScore>();
    score->Strokes = 4;
    CHECK(fixture.Game->TryAddHoleScore(score, false));
    using enum GameChange;
    // Round, group and player each tell of Content and the score of Results, in the order of the
    // calls.
    CHECK(changes == std::vector{Content, Content, Content, Results});
}

TEST_CASE("A game is sent without what only the server tells, and kept with it")
{
    GameFixture fixture;
    fixture.AddGroupOf({1, 2});
    fixture.Game->GameCode = "1234";
    fixture.Game->SetStartTime(DateTime(2026, 5, 2, 10, 30, 45, TimeSpan(2, 0, 0)));

    auto const sent = Json::Read<JsonValue>(Json::Write(*fixture.Game, {.ForRequest = true})).Value();
    for (auto const* key : {"GameCode", "ViewCode", "IsMultiround", "Conversation", "Children", "SponsorElements",
             "IsReadOnly", "Links", "Parent", "Courses", "PlayerRoundResults"})
        CHECK_FALSE(sent.Has(key));
    // The start is sent in universal time and without seconds: 10:30:45 at two hours ahead becomes
    // 08:30:00.
    CHECK(sent["StartTime"].AsText() == "2026-05-02T08:30:00+00:00");
    CHECK(sent["Rounds"][0]["PrimaryGame"].AsInt() == 2);
    CHECK(sent["Rounds"][0]["CourseVersion"].AsInt() == -1);
    CHECK(sent["Groups"][0]["Players"][0]["HcpStatus"].AsText() == "NONE");
    CHECK_FALSE(sent["Teams"][0].Has("TeamGroups"));

    // Written for keeping and not for a request, the same game brings back the code and the course
    // that were left out above.
    auto const kept = Json::Read<GameEventPtr>(Json::Write(*fixture.Game, {.SkipNulls = true})).Value();
    CHECK(kept->GameCode == "1234");
    CHECK(kept->GetCourseByRoundId(9)->Holes.size() == 18);
}

TEST_CASE("The server's smallest game can be read, whatever is missing in it")
{
    // Has nulls for the rule, the rounds and one group, a player who is marked as deleted, and a
    // team without a name.
    auto const read = Json::Read<GameEventPtr>(R"({"Id":5001,"SlopeRule":null,"Rounds":null,"Groups":[null,
        {"Id":21,"RoundId":9,"Players":[{"UserId":7,"Order":1},{"UserId":8,"Order":2,"IsDeleted":true}]}],
        "Teams":[{"Id":100000001,"Name":"TEAM 1"},{"Id":100000002}],
        "Players":[{"UserId":7,"Gender":"female","Team":{"Id":100000001}},{"UserId":8,"Team":{"Id":100000002}}]})");
    REQUIRE(!read.HasError());
    auto const& game = *read.Value();
    // A null leaves the default in place.
    CHECK(game.SlopeRule == "WHS");
    // The null in the list is dropped.
    CHECK(game.Groups.size() == 1);
    // Player 8 is deleted in this group and no longer brings in the second team.
    CHECK(game.GetTeamsByGroupId(21).size() == 1);
    // A team's id does in place of a user's: the group is found through player 7, who is in that
    // team.
    CHECK(game.GetGroupByUserId(9, 100000001)->Id() == 21);
    CHECK(game.GetTeamById(100000002)->TeamGroups.empty());
}

TEST_CASE("Players without teams of their own share one in each group")
{
    GameFixture fixture;
    fixture.AddGroupOf({1, 2, 3, 4});
    fixture.AddGroupOf({5, 6});
    // In this format the four of a group have one team together, and the next group has another.
    CHECK(fixture.TeamOf(1) == fixture.TeamOf(4));
    CHECK(fixture.TeamOf(5) == fixture.TeamOf(6));
    CHECK(fixture.TeamOf(1) != fixture.TeamOf(5));
    CHECK(GroupUtils::IsRoundGroupsValidForGameFormats(*fixture.Game, fixture.Round));
    CHECK(PlayerUtils::IsEligibleForScoring(*fixture.Game, fixture.Round.get(), 6));
    // Player 7 isn't in the game at all.
    CHECK_FALSE(PlayerUtils::IsEligibleForScoring(*fixture.Game, fixture.Round.get(), 7));
}

TEST_CASE("Pairs are filled one after another, and who finds no place changes nothing")
{
    GameFixture fixture(StrokePlayBetterBall);
    auto const group = fixture.AddGroupOf({1, 2, 3, 4});
    // Teams have two places here, so 1 and 2 fill the first before 3 begins the second.
    CHECK(fixture.TeamOf(1) == fixture.TeamOf(2));
    CHECK(fixture.TeamOf(3) == fixture.TeamOf(4));
    auto const other = fixture.AddGroupOf({5});

    auto const before = Json::Write(*fixture.Game);
    // The group is full with four. Player 5 would have to move here from the other group, and 6 is
    // new to the game; both are refused.
    CHECK_FALSE(fixture.Add(5, group));
    CHECK_FALSE(fixture.Add(6, group));
    // Comparing the whole JSON also catches a move that stopped halfway, such as 5 having left the
    // other group or 6 being left among the players.
    CHECK(Json::Write(*fixture.Game) == before);
    CHECK(other->HasPlayer(5));

    CHECK(fixture.Add(4, other, 0, true)); // Wants to begin a pair.
    CHECK(fixture.TeamOf(4) != fixture.TeamOf(5));
    // Joining another group of the same round takes the player out of the old one.
    CHECK_FALSE(group->HasPlayer(4));
}

TEST_CASE("Placing and swapping in one round leave the other rounds alone")
{
    GameFixture fixture;
    auto const group = fixture.AddGroupOf({1, 2});
    auto const second = fixture.Game->AddRound(10, DateTime(2026, 5, 3, 8), *GameFixture::MakeCourse(12), false);
    fixture.Game->SetFormatWithDefaultOptions(second, true, StrokePlayIndividual);
    auto const one = GroupUtils::AddGroupToRound(*fixture.Game, second, false);
    auto const two = GroupUtils::AddGroupToRound(*fixture.Game, second, false);
    // In this round the players are added by their ids, with handicaps and tees of their own: 10
    // and 120, 11 and 121.
    fixture.Game->AddPlayer(second, 1, one, 10, nullptr, 0, 120);
    fixture.Game->AddPlayer(second, 2, two, 11, nullptr, 0, 121);
    // A player has one place in each round, so joining round 10 doesn't end the place in round 9.
    CHECK(group->GetPlayers().size() == 2);

    fixture.Game->SwapPlayers(second, fixture.Game->GetPlayer(1), fixture.Game->GetPlayer(2), false);
    CHECK(group->GetPlayers().size() == 2);
    // Handicap and tees go with the player and don't stay with the place: 2 brings 11 and 121 into
    // the first group.
    CHECK(one->GetPlayer(2).Hcp == 11);
    CHECK(one->GetPlayer(2).TeeboxId == 121);
    CHECK(two->HasPlayer(1));
    CHECK_FALSE(one->HasPlayer(1));
}

TEST_CASE("Swapped players change places, orders and teams, or keep their teams")
{
    for (bool const keepTeams : {false, true}) {
        // Each pass needs a fresh game, because the swap changes teams and orders.
        GameFixture fixture(StrokePlayBetterBall);
        auto const group = fixture.AddGroupOf({1, 2, 3, 4});
        auto const team1 = fixture.TeamOf(1);
        auto const team4 = fixture.TeamOf(4);
        fixture.Game->SwapPlayers(fixture.Round, fixture.Game->GetPlayer(1), fixture.Game->GetPlayer(4), keepTeams);
        // The teams are 1 with 2 and 3 with 4. With keepTeams false, 1 and 4 exchange them; with
        // true, each stays in the old one.
        CHECK(fixture.TeamOf(1) == (keepTeams ? team1 : team4));
        CHECK(fixture.TeamOf(4) == (keepTeams ? team4 : team1));
        // The orders are exchanged in both passes.
        CHECK(group->GetPlayer(1).Order == 4);
        CHECK(group->GetPlayer(4).Order == 1);
    }
}

TEST_CASE("Players who got one place on two phones are parted, and handicap rounds go on")
{
    GameFixture fixture;
    auto const group = fixture.AddGroupOf({1, 2, 3});
    group->Players[0].HcpStatus = Handicaps::WHSRoundStatus::MARKED;
    // Players 2 and 3 now have the same order, as after changes on two phones.
    group->Players[2].Order = 2;
    fixture.Game->ReorderPlayers(fixture.Round, group);
    // Of the two with order 2, the one later in the list moves on to 3.
    CHECK(group->GetPlayer(3).Order == 3);
    CHECK(group->GetPlayer(1).HcpStatus == Handicaps::WHSRoundStatus::MARKED);
}

TEST_CASE("What the server doesn't know leaves at once, the rest is marked")
{
    GameFixture fixture;
    auto const group = fixture.AddGroupOf({1, -50});
    CHECK(fixture.Game->HasNegativeIds());
    fixture.Game->DeletePlayer(1);
    fixture.Game->DeletePlayer(-50);
    CHECK(fixture.Game->Players.empty());
    // WithRemoved also gives what is only marked as deleted: player 1 is still there, the guest is
    // gone altogether.
    CHECK(fixture.Game->Players.WithRemoved().size() == 1);
    CHECK(group->Players.empty());
    CHECK(group->Players.WithRemoved().size() == 1);
    // A team that has lost its last player goes too.
    CHECK(fixture.Game->GetTeams().empty());

    // With the positive id 21 this group counts as known to the server, unlike the one that was
    // made here.
    auto const known = std::make_shared<RoundGroup>(21, "Group 7", 9, 1, DateTime());
    fixture.Game->AddGroup(known, false);
    fixture.Game->DeleteGroup(group, false);
    // Numbered names follow the place in the list: as the only group left, "Group 7" becomes
    // "Group 1".
    CHECK(known->Name() == "Group 1");
    fixture.Game->DeleteGroup(known, false);
    CHECK(fixture.Game->Groups.empty());
    // The group with the server's id stays as a marked one, while the one made here left no trace.
    CHECK(fixture.Game->Groups.WithRemoved() == std::vector{known});
}

TEST_CASE("A player who comes back takes the old place in the lists")
{
    GameFixture fixture;
    auto const group = fixture.AddGroupOf({1, 2});
    fixture.Game->GetPlayer(1)->RoundCount = 1;
    fixture.Game->DeletePlayer(1);
    // The second argument includes deleted players. Deleting has set the count of rounds back to
    // 0.
    CHECK(fixture.Game->GetPlayer(1, true)->RoundCount == 0);
    auto const stored = fixture.Game->GetPlayer(1, true);
    // Neither handicap nor tees are given, so the game takes the player's own -1.4 and the men's
    // tees, 120.
    CHECK(fixture.Game->AddPlayer(fixture.Round, 1, group, {}, nullptr, 0, 0));
    // Still two: the deleted entry is used again, and stored, which points to it, shows the count
    // going up.
    CHECK(fixture.Game->Players.size() == 2);
    CHECK(stored->RoundCount == 1);
    CHECK(group->GetPlayer(1).Hcp == GameFixture::MakePlayer(1)->Hcp);
    CHECK(group->GetPlayer(1).TeeboxId == 120);
}

TEST_CASE("A format with smaller groups takes the last players out of the game and makes new teams")
{
    GameFixture fixture;
    // Makes room for the fifth player, who is then the one too many for groups of four.
    fixture.Round->SetGroupSize(5);
    auto const group = fixture.AddGroupOf({1, 2, 3, 4, 5});
    fixture.Game->SetFormat(9, true, Game::GameFormatSettings::GetDefaultConfig(StrokePlayBetterBall), false);
    CHECK(fixture.Round->GroupSize() == 4);
    CHECK(group->GetPlayers().size() == 4);
    // Player 5 had no other place, so leaving the group means leaving the game.
    CHECK(fixture.Game->GetPlayer(5) == nullptr);
    // The team that all five shared doesn't fit the new format, so the four are paired anew in
    // their order.
    CHECK(fixture.TeamOf(1) == fixture.TeamOf(2));
    CHECK(fixture.TeamOf(2) != fixture.TeamOf(3));
    CHECK(GroupUtils::IsRoundGroupsValidForGameFormats(*fixture.Game, fixture.Round));

    // A game that can only be read ignores the change, and the format stays as it was.
    fixture.Game->IsReadOnly = true;
    fixture.Game->SetFormat(9, true, Game::GameFormatSettings::GetDefaultConfig(StrokePlayIndividual), false);
    CHECK(fixture.Round->PrimaryGame() == StrokePlayBetterBall);
}

TEST_CASE("Matches are named so, and names that golfers have chosen stay")
{
    Team team;
    // Only "TEAM " followed by a number is renamed. "TEAM SPIRIT" has no number, and "DREAM TEAM
    // 1" doesn't begin with the word, so both stay.
    for (auto const& [name, match] : {std::pair("TEAM 4", "MATCH 4"), {"TEAM SPIRIT", "TEAM SPIRIT"},
             {"DREAM TEAM 1", "DREAM TEAM 1"}, {"PAIR 1", "PAIR 1"}}) {
        team.SetName(name);
        team.UpdateTeamNameFormat(MatchPlayIndividual);
        CHECK(team.Name() == match);
        // Back in a format without matches, "MATCH 4" has to become "TEAM 4" again.
        team.UpdateTeamNameFormat(StrokePlayIndividual);
        CHECK(team.Name() == name);
    }
}

TEST_CASE("Singles beside a format for individuals make each pair a match, and beside one for teams they don't")
{
    GameFixture fixture;
    auto const choose = [&](bool isPrimary, int64_t format) {
        fixture.Game->SetFormat(9, isPrimary, Game::GameFormatSettings::GetDefaultConfig(format), /*init=*/false);
    };
    choose(/*isPrimary=*/false, MatchPlayIndividual);
    fixture.AddGroupOf({1, 2});
    // Asks the game each time, since a change of format may replace the team as well as its name.
    auto const name = [&] { return fixture.Game->GetTeamByUserId(1)->Name(); };
    CHECK(name() == "MATCH 1");
    choose(/*isPrimary=*/false, Game::GameFormat::NoSide);
    CHECK(name() == "TEAM 1");
    choose(/*isPrimary=*/false, MatchPlayIndividual);
    CHECK(name() == "MATCH 1");
    // The singles were chosen just before, but a primary format for teams decides the name.
    choose(/*isPrimary=*/true, StrokePlayBetterBall);
    CHECK(name() == "TEAM 1");
}

TEST_CASE("A group whose teams have players from elsewhere gets new ones")
{
    GameFixture fixture(StrokePlayBetterBall);
    auto const group = fixture.AddGroupOf({1, 2});
    auto const team = fixture.TeamOf(1);
    // A false result means no error. The group is in order, so the team must stay the same.
    CHECK_FALSE(fixture.Game->EnsureGroupValidity(fixture.Round, group));
    CHECK(fixture.TeamOf(1) == team);
    // Takes player 2 out of the group but not out of the team, which now has a player from
    // elsewhere.
    group->DeletePlayer(2);
    CHECK_FALSE(fixture.Game->EnsureGroupValidity(fixture.Round, group));
    // Player 1 gets a new team, and the old one goes, which leaves player 2 without any.
    CHECK(fixture.TeamOf(1) != team);
    CHECK(fixture.TeamOf(2) == 0);
    CHECK(fixture.Game->EnsureGroupValidity(nullptr, group) == Error::InvalidRound());
}

TEST_CASE("Another course gives everybody its tees and leaves none of the old one")
{
    GameFixture fixture;
    auto const group = fixture.AddGroupOf({1, 2});
    CHECK_FALSE(fixture.Game->SetCourse(fixture.Round, GameFixture::MakeCourse(20)));
    // Course 20 has the tees 200 for men and 201 for women.
    CHECK(group->GetPlayer(1).TeeboxId == 200);
    CHECK(group->GetPlayer(2).TeeboxId == 201);
    CHECK(fixture.Game->Courses.size() == 1);

    fixture.Game->Courses.clear(); // The game never had a copy of the course.
    auto const bare = GameFixture::MakeCourse(21);
    bare->Scorecard.reset();
    CHECK_FALSE(fixture.Game->SetCourse(fixture.Round, bare));
    // Without a scorecard there are no tees to choose from, and 0 stands for none.
    CHECK(group->GetPlayer(1).TeeboxId == 0);
}

TEST_CASE("A new round fits its course from the start")
{
    GameFixture fixture;
    auto const small = GameFixture::MakeCourse(20);
    // With nine holes on the card the round must not be set up for 18.
    small->Scorecard->Holes.resize(9);
    auto const add = [&](int64_t id, Courses::Course const& course) {
        return fixture.Game->AddRound(id, fixture.Round->StartTime(), course, /*ignoreEvent=*/true)->HolesType();
    };
    CHECK(add(10, *small) == HolesType::Front9);
    CHECK(add(11, *GameFixture::MakeCourse(21)) == HolesType::Full18);
}

TEST_CASE("Tees for a handicap round that has begun change only to valid ones")
{
    GameFixture fixture;
    auto const group = fixture.AddGroupOf({1, 3, 2});
    // Marks player 3 for a handicap round; player 1, a man too, has no such mark.
    fixture.Game->UpdateGroupPlayer(fixture.Game->GetPlayer(3), group->Id(), {}, WHSRoundStatus::MARKED, 0);
    // Course 12 has no tees 77. Player 1 gets them all the same, but marked player 3 keeps 120, so
    // the call reports that not all have changed.
    CHECK_FALSE(fixture.Game->TryChangeAllPlayerTeeboxes(Gender::male, 9, 77, false));
    CHECK(group->GetPlayer(1).TeeboxId == 77);
    CHECK(group->GetPlayer(3).TeeboxId == 120);
    // Only men were asked for, so the tees of player 2 stay.
    CHECK(group->GetPlayer(2).TeeboxId == 121);
    CHECK(fixture.Game->TryChangeAllPlayerTeeboxes(Gender::male, 9, 77, true));
}

TEST_CASE("Rounds are in the order of play")
{
    GameEvent game;
    auto const add = [&](int64_t id, DateTime time) {
        auto const round = std::make_shared<EventRound>();
        round->SetId(id);
        round->SetStartTime(time);
        game.Rounds.push_back(round);
    };
    add(12, {});
    add(-2, DateTime(2026, 1, 1, 9));
    add(-1, DateTime(2026, 1, 1, 9));
    add(5, DateTime(2026, 1, 1, 10));
    game.ResolveRoundOrder();
    std::vector<int64_t> ids;
    for (auto const& round : game.Rounds)
        ids.push_back(round->Id());
    // The round without a time goes last. At equal times -1 goes before -2, although -2 was added
    // first.
    CHECK(ids == std::vector<int64_t>{-1, -2, 5, 12});
}

TEST_CASE("Groups of a team round get the players of their teams, with remembered tees")
{
    // The remembered tees are static and outlive a game, so they are cleared before and after the
    // case.
    MultiroundTeeboxUtils::Clear();
    GameFixture fixture(StrokePlayBetterBall);
    auto const group = fixture.AddGroupOf({1, 2});
    auto const team = fixture.TeamOf(1);
    // Remembers the tees 121 of player 2 for this team before the group loses the player.
    MultiroundTeeboxUtils::UpdateTeamTeeboxData(team, {group->GetPlayer(2)}, fixture.Game->GetPlayersByTeamId(team));
    group->DeletePlayer(2);
    // Now group and team disagree both ways: 1 is in the group but not in the team, and 2 in the
    // team but not in the group.
    TeamUtils::RemovePlayerFromTeam(*fixture.Game, 1, true);
    // The teams decide: the group gives up player 1 and gets player 2 back, with the remembered
    // tees.
    GroupUtils::RefreshGroupPlayersByTeams(*fixture.Game, fixture.Round);
    CHECK_FALSE(group->HasPlayer(1));
    CHECK(group->GetPlayer(2).TeeboxId == 121);
    MultiroundTeeboxUtils::Clear();
}

TEST_CASE("A player who is added again to a Red-vs-Blue event moves to the new side")
{
    SuperGameEvent event(1, "Cup", 7, DateTime(2026, 5, 2, 8));
    for (int64_t const id : {1, 2}) {
        auto const side = std::make_shared<SuperTeam>();
        side->Id = id;
        event.SuperTeams.push_back(side);
    }
    event.AddPlayer(GameFixture::MakePlayer(5), event.SuperTeams[0], false);
    event.AddPlayer(GameFixture::MakePlayer(6), event.SuperTeams[0], false);
    // This is a new object with the same user id. It must be recognized by the id, or the event
    // would count three players.
    event.AddPlayer(GameFixture::MakePlayer(5), event.SuperTeams[1], false);
    CHECK(event.Players.size() == 2);
    CHECK(event.GetPlayersByTeamId(1).size() == 1);
    CHECK(event.GetPlayersByTeamId(2).size() == 1);
    CHECK(TournamentUtils::IsAppTournament(&event));
}

TEST_CASE("Who comes back to a Red-vs-Blue event keeps the side only after having played for it")
{
    SuperGameEvent event(1, "Cup", 7, DateTime(2026, 5, 2, 8));
    auto const side = std::make_shared<SuperTeam>();
    side->Id = 1;
    event.SuperTeams.push_back(side);
    for (bool const hasPlayed : {false, true}) {
        event.AddPlayer(GameFixture::MakePlayer(5), side, false);
        // What decides is whether results were entered by the time the player is deleted.
        event.GetPlayer(5)->SuperTeam.PlayerHasResultsEntered = hasPlayed;
        event.DeletePlayer(5);
        event.AddPlayer(GameFixture::MakePlayer(5), nullptr, false);
        // Both times the player comes back without naming a side. The first pass ends with none,
        // 0, and the second with side 1.
        CHECK(event.GetPlayer(5)->SuperTeam.Id == (hasPlayed ? 1 : 0));
    }
}

TEST_CASE("Names for lists and for narrow places")
{
    Player player;
    CHECK(player.FullName().empty());
    player.LastName = "Öberg";
    // With one part missing there is no space left over beside the other.
    CHECK(player.FullName() == "Öberg");
    CHECK(player.ShortName() == "Öberg");
    player.FirstName = "åsa";
    // The initial is made a capital. In UTF-8 "å" has two bytes, so it takes a whole character and
    // not the first byte.
    CHECK(player.ShortName() == "Å. Öberg");
}

TEST_CASE("Users play with the handicap that they see, and come back as they were")
{
    Api::User user;
    user.Id = 7;
    user.FirstName = "Ann";
    user.Gender = Gender::female;
    user.Hcp = -12.7f;
    user.Assets.Cover.emplace().Url = "cover";
    auto const player = MakePlayer(user);
    // The user's handicap is a float, and converting it plainly would give about -12.6999998. It
    // has to be rounded to equal -12.7.
    CHECK(player->Hcp == -12.7);
    CHECK_FALSE(player->HasAvatar);
    CHECK(player->HasCoverImg);
    auto const again = Api::ConvertToUser(*player);
    CHECK(again.Hcp == user.Hcp);
    CHECK(again.FullName() == user.FullName());
    // The player only remembers whether there were pictures: the missing avatar comes back as a
    // default one, the cover doesn't.
    CHECK(again.Assets.Avatar->IsDefault);
    CHECK_FALSE(again.Assets.Cover->IsDefault);
}

TEST_CASE("The player who makes a game gets a group and a team in it")
{
    GameFixture fixture(StrokePlayBetterBall);
    Api::UserObject user;
    user.UserId = 1;
    user.Hcp = -18;
    // One call makes the group, adds the player and gives out the team, in a game that had no
    // group before.
    auto const group = GroupUtils::AddCreatorToGame(*fixture.Game, fixture.Round, MakePlayer(user));
    REQUIRE(group);
    CHECK(group->Name() == "Group 1");
    CHECK(group->GetPlayer(1).TeeboxId == 120);
    CHECK(fixture.Game->GetTeamByUserId(1)->Name() == "TEAM 1");
}

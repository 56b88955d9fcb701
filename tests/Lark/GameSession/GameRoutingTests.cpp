/*
 * Checks which route a golfer is led to, and which group, hole and spectator state GameManager
 * then holds. The cases share the RoundTest fixture: most start a round, many sign in as another
 * golfer, then call the routing or loading functions and compare the open route with the expected
 * path. Current, Round() and Group() give direct access to the game under test, so a case edits
 * them in place and settles or forces a sync where a later load depends on the edit. GameManager
 * is global state, so Clear separates two ways into the same round.
 */
#include <fmt/format.h>

#include "Backend/Database.h"
#include "Core/Json.h"
#include "Core/Text.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Lark/Setup/Model/GroupLayout.h"

namespace Lark::GameSession {

using Game::GameFormat::StrokePlayIndividual;

// To the last group.
static void Move(Game::GameEvent& game, int64_t userId)
{
    // With a single group, the last group would be the one the player is in already, and the move
    // would change nothing.
    REQUIRE(game.Groups.size() > 1);
    // A refused move stops the case here, since the checks after it all assume that the groups
    // have changed.
    REQUIRE(Setup::GroupLayout::MovePlayer(
        game, game.Rounds.front(), userId, {.GroupId = game.Groups.back()->Id(), .Order = 1}));
}

TEST_CASE_FIXTURE(RoundTest, "Another golfer joins by the join code, and only watches by the view code or from a list")
{
    Start(StrokePlayIndividual, 1);
    auto const roundId = Round()->Id();
    SignOut();
    // No join code for this event may be left once its golfer has signed out.
    CHECK(Games.JoinCodes.GetJoinCode(Current->Id()).empty());
    SignIn("henrik.sandell");

    // The dots and the slash belong to the typed text, and the answer is the same error as for an
    // unknown code.
    CHECK(Await(Games.Routing.JoinWithCode("../NOSUCH")) == Error::GameNotFoundForCode());
    // Await gives an error or nothing, so the negated form checks for success. The view code leads
    // to the leaderboard, and its path has the id of the round, not that of the event.
    CHECK(!Await(Games.Routing.JoinWithCode(Current->ViewCode)));
    CHECK(OpenRoute() == fmt::format("/leaderboards/{}", roundId));
    // The game opened by the view code is dropped, so the join code has to bring the golfer in by
    // itself.
    GameManager::Clear();
    CHECK(!Await(Games.Routing.JoinWithCode(Current->GameCode)));
    CHECK(OpenRoute() == "/groupselection/join");

    // The list entry is opened with the id of Me while another golfer is signed in, one without a
    // place in the round. He therefore comes to the leaderboard and counts as a spectator.
    CHECK(
        !Await(Games.Routing.OpenRound(Results::LegacyRoundObject::Create(Current.get(), Round().get()), Me, "Test")));
    CHECK(OpenRoute() == fmt::format("/leaderboards/{}", roundId));
    CHECK(GameManager::IsSpectating());
}

TEST_CASE_FIXTURE(
    RoundTest, "Who joins by the join code can score a group that still plays when the first one has ended")
{
    Start(StrokePlayIndividual, 2);
    Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    // The two golfers now have a group each, so closing the first group leaves the other one in
    // play.
    Move(*Current, Ids[1]);
    Group()->Status = Game::RoundGroupStatus::Closed;
    // The status is assigned on the group, so the change is announced by hand before Settle. The
    // golfer who joins next has to find the first group ended.
    Current->OnPropertyChanged();
    Settle();
    SignOut();
    SignIn("henrik.sandell");
    CHECK(!Await(Games.Routing.JoinWithCode(Current->GameCode)));
    CHECK(OpenRoute() == "/groupselection/join");
    // Ids[1] was moved to the last group, so his presence shows that the closed group was passed
    // over.
    CHECK(GameManager::CurrentGroup()->HasPlayer(Ids[1]));
}

TEST_CASE_FIXTURE(RoundTest, "The back key leads away from a round that is gone without a question")
{
    // No round has this id, so the page comes up with its empty state.
    Open("/enterscore/999999");
    REQUIRE(Sees("Nothing found"));
    PressBack();
    // The route changes some time after the key press, hence the wait in place of a direct check.
    CHECK(WaitUntil([] { return OpenRoute() == "/landingpage"; }));

    Start(StrokePlayIndividual, 1);
    Open(fmt::format("/enterscore/{}", Round()->Id()));
    // The second half starts from within a round: the way back has to end at this route, not at
    // the landing page.
    auto const own = OpenRoute();
    Open("/enterscore/999999");
    REQUIRE(Sees("Nothing found"));
    PressBack();
    CHECK(WaitUntil([&] { return OpenRoute() == own; }));
    // The failed visit must not have replaced the current round.
    CHECK(GameManager::CurrentRoundId() == Round()->Id());
}

TEST_CASE_FIXTURE(RoundTest, "The home page asks for the ongoing rounds again after a join by code")
{
    Start(StrokePlayIndividual, 1);
    SignOut();
    SignIn("henrik.sandell");
    Settle();
    // The count is taken after Settle, so the requests of the sign-in are already in it and the
    // join accounts for the rest.
    auto const asked = Server.Count("GET ongoingrounds");
    CHECK(!Await(Games.Routing.JoinWithCode(Current->GameCode)));
    Open("/landingpage");
    Settle();
    // Exactly one more request rules out both a list from the cache and a doubled request.
    CHECK(Server.Count("GET ongoingrounds") == asked + 1);
}

TEST_CASE_FIXTURE(RoundTest, "Who is told of being added to a round is led to the own group, not to that of the sender")
{
    Start(StrokePlayIndividual, 2);
    // The new golfer goes into this second group, while the golfer who adds him stays in the
    // first. Landing in the wrong group would thus show in the last check.
    auto const group = Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    auto const henrik = Game::GameFixture::MakePlayer(Server.UserId("henrik.sandell"));
    REQUIRE(Current->AddPlayer(Round(), henrik, group, henrik->Hcp, nullptr, 0, /*addToNewTeam=*/false,
        Handicaps::WHSRoundStatus::NONE, Round()->DefaultTeeboxId().Men));
    // The added player has to be synced before the sign-out, because the notification tapped below
    // tells of him.
    Settle();
    SignOut();
    SignIn("henrik.sandell");
    Open("/notifications");
    Settle();
    Tap("added you to the round");
    REQUIRE(WaitUntil([&] { return OpenRoute().starts_with("/enterscore/"); }));
    CHECK(GameManager::CurrentGroup()->HasPlayer(henrik->UserId));
}

TEST_CASE_FIXTURE(RoundTest, "The view code of a finished round leads to its leaderboard, however it is typed")
{
    Start(StrokePlayIndividual, 1);
    auto const route = fmt::format("/leaderboards/{}", Round()->Id());
    // The arguments are the golfer's index, the first and the last hole and the strokes: all 18
    // holes get a 4, so the round can be ended.
    Enter(0, 1, 18, 4);
    REQUIRE(!Await(GameManager::Exit({.EndGame = true})));
    SignOut();
    SignIn("henrik.sandell");
    // The same code in lower case has to find the round as well.
    CHECK(!Await(Games.Routing.JoinWithCode(Text::ToLower(Current->ViewCode))));
    CHECK(OpenRoute() == route);
}

TEST_CASE_FIXTURE(RoundTest, "An own round opens by its state and the kind of its game")
{
    Start(StrokePlayIndividual, 1);
    auto const roundId = Round()->Id();
    // Gives the error's message or the open route, so one comparison covers both outcomes and a
    // refusal can't pass for a route.
    auto const open = [&] {
        auto const error = Games.Routing.TryOpenRound(Current, roundId, Me);
        return error ? error->Message : OpenRoute();
    };
    // doctest runs the case from the top for each subcase, so this check comes first each time and
    // every change below starts from a fresh round in play.
    CHECK(open() == fmt::format("/enterscore/{}", roundId));

    SUBCASE("Finished, unless its handicap card is unsent")
    {
        Group()->Status = Game::RoundGroupStatus::Closed;
        CHECK(open() == fmt::format("/roundsummaryview/{}/{}", roundId, Me));
        // A marked card takes precedence over the closed group: the round no longer opens at its
        // summary. The check leaves open where it goes instead.
        Group()->Players[0].HcpStatus = Handicaps::WHSRoundStatus::MARKED;
        CHECK(!open().starts_with("/roundsummaryview"));
    }
    SUBCASE("With too few players for its format, until it is being played")
    {
        // One golfer is too few for a singles match, so the round opens at the group wizard.
        Current->SetFormatWithDefaultOptions(Round(), /*primaryGame=*/true, Game::GameFormat::MatchPlayIndividual);
        CHECK(open() == "/groupmanagement/wizard");
        // A single entered score counts as play, and from then on the missing opponent no longer
        // holds the golfer up.
        Enter(0, 1, 1, 4);
        CHECK(open() == fmt::format("/enterscore/{}", roundId));
    }
    SUBCASE("An organiser's")
    {
        Current->TournamentType = "org";
        CHECK(open() == Error::TallisGameNotOpen()->Message);
        // The same organiser's game is refused as a single round, but leads to the choice of
        // rounds once it is a multiround one.
        Current->IsMultiround = true;
        CHECK(open() == fmt::format("/multiround/selectround/{}", roundId));
    }
    SUBCASE("Red against blue")
    {
        Current->TournamentType = "rvb";
        // The creator is led to the parent event, hence 77 in the path and not the id of this
        // game.
        Current->Parent = {.Id = 77, .TournamentType = "rvb"};
        CHECK(open() == "/rvb/landingpage/77");
        // For anyone but the creator the path has the id of the game itself.
        Current->CreatorId = Me + 1;
        CHECK(open() == fmt::format("/rvb/round/{}", Current->Id()));
    }
}

TEST_CASE_FIXTURE(RoundTest, "An own round under way without its golfer opens at its scores")
{
    Start(StrokePlayIndividual, 2);
    // The score belongs to the other golfer, so the round is under way even after Me has been
    // deleted from it.
    Enter(1, 1, 1, 4);
    Current->DeletePlayer(Me);
    // The deletion is synced before the game is cleared, so OpenRound meets a game in which Me has
    // no place.
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    GameManager::Clear();
    // The entry has nothing but the two ids, so nothing else about the game can come from the
    // list.
    Results::LegacyRoundObject listed;
    listed.EventId = Current->Id();
    listed.RoundId = Round()->Id();
    CHECK(!Await(Games.Routing.OpenRound(std::make_shared<Results::LegacyRoundObject>(listed), Me, "Test")));
    CHECK(OpenRoute() == fmt::format("/enterscore/{}", listed.RoundId));
}

TEST_CASE_FIXTURE(
    RoundTest, "Who plays in a round comes to the own group, as a player, in whatever way and kind of game")
{
    Start(StrokePlayIndividual, 2);
    // Taken before the second group exists, this is the group in which Me stays.
    auto const own = Group()->Id();
    Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    Move(*Current, Ids[1]);
    Enter(1, 1, 1, 4);
    auto const roundId = Round()->Id();
    for (auto const* const type : {"", "user", "rvb", "org"}) {
        CAPTURE(std::string(type));
        Current->TournamentType = type;
        // The call asks for the other golfer and for watching. Both wishes have to yield, because
        // the signed-in golfer plays in the round.
        GameManager::Load(Current, roundId, {.PlayerId = Ids[1], .Spectate = true}); // From the friend's profile, say.
        CHECK(GameManager::CurrentGroupId() == own);
        CHECK(!GameManager::IsSpectating());
    }
}

TEST_CASE_FIXTURE(RoundTest, "A game that a friend plays in too opens from the friend's list as from the own one")
{
    Start(StrokePlayIndividual, 2);
    auto const own = Group();
    auto const other = Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/true);
    // The friend is now in the second group, while the signed-in golfer stays in the first.
    REQUIRE(Current->AddPlayer(Round(), Ids[1], other, {}, nullptr, 0, 0));
    auto const open = [&] {
        GameManager::Load(Current, Round()->Id(), {.PlayerId = Ids[1]}); // As the friend's list does.
        auto const error = Games.Routing.TryOpenRound(Current, Round()->Id(), Ids[1]);
        return error ? error->Message : OpenRoute();
    };

    CHECK(open() == fmt::format("/enterscore/{}", Round()->Id()));
    // Although the friend's id was passed, the round opens in the own group, ready for scores.
    CHECK(GameManager::CurrentGroupId() == own->Id());

    Current->TournamentType = "org";
    CHECK(open() == Error::TallisGameNotOpen()->Message);
    // The friend's group decides here: once it is closed the friend's summary opens, though the
    // own group still plays.
    other->Status = Game::RoundGroupStatus::Closed;
    CHECK(open() == fmt::format("/roundsummaryview/{}/{}", Round()->Id(), Ids[1]));
}

TEST_CASE_FIXTURE(RoundTest, "A minimised game reopens at score entry, in the own group")
{
    Start(StrokePlayIndividual, 1);
    auto const roundId = Round()->Id();
    // A group id of 0 is refused before any route opens.
    CHECK(Await(Games.Routing.RejoinMinimizedGame({roundId, 0})) == Error::InvalidGroup());
    for (auto const groupId : {Group()->Id(), Group()->Id() + 1000}) { // One that is gone.
        // Without this, the second pass could find the group that the first one had set.
        GameManager::Clear();
        CHECK(!Await(Games.Routing.RejoinMinimizedGame({roundId, groupId})));
        CHECK(OpenRoute() == fmt::format("/enterscore/{}", roundId));
        CHECK(GameManager::CurrentGroupId() == Group()->Id());
    }
}

TEST_CASE_FIXTURE(RoundTest, "Who has been removed from a minimised round is told so on the way back")
{
    Start(StrokePlayIndividual, 2);
    MinimizedGameData const minimized{.RoundId = Round()->Id(), .GroupId = Group()->Id(), .IsOwnGroup = true};
    // A first return while Me still plays has to pass without the message, or its later appearance
    // would prove nothing.
    REQUIRE(!Await(Games.Routing.RejoinMinimizedGame(minimized)));
    Settle();
    REQUIRE(!Shows("You are no longer playing"));

    // The edits below go to the game that GameManager holds after the return, since that is the
    // one that gets synced.
    Current = GameManager::Current();
    Current->DeletePlayer(Me);
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    GameManager::Clear();
    bool isOrganiser = false;
    SUBCASE("by the organiser")
    {
        // With another golfer as creator, Me is neither a player nor the organiser. Without this
        // update Me is still the organiser and must not be told anything.
        Server.Db().Execute(
            "UPDATE Games SET CreatorId = ? WHERE Id = ?", Server.UserId("henrik.sandell"), Current->Id());
    }
    SUBCASE("but not an organiser who plays no more") { isOrganiser = true; }
    REQUIRE(!Await(Games.Routing.RejoinMinimizedGame(minimized)));
    Settle();
    // The message has to appear exactly when Me is not the organiser. The return itself succeeds
    // in both cases.
    CHECK(Shows("You are no longer playing") != isOrganiser);
}

TEST_CASE_FIXTURE(RoundTest, "Who takes a place in a new group and keeps the scores of another one goes on with those")
{
    Start(StrokePlayIndividual, 2);
    auto const former = Group()->Id();
    Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    Move(*Current, Me);
    GameManager::SetCurrentGroupId(former);
    // A new group has a negative id until the server gives it a positive one. Settle makes that
    // exchange, and the chosen group must outlast it even though Me has a place in the new group.
    REQUIRE(Current->Groups.back()->Id() < 0);
    Settle();
    REQUIRE(GameManager::Current()->Groups.back()->Id() > 0);
    CHECK(GameManager::CurrentGroupId() == former);
}

TEST_CASE_FIXTURE(RoundTest, "Who is moved to another group goes on with that one, on every way back into the round")
{
    Start(StrokePlayIndividual, 2);
    // Me has three holes and the other golfer one, so hole 4 at the end shows that the next hole
    // follows the moved golfer and not the group left behind.
    Enter(0, 1, 3, 4);
    Enter(1, 1, 1, 4);
    auto const former = Group()->Id();
    Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    Settle();
    // The data is taken before the move and still names the former group.
    MinimizedGameData const minimized{.RoundId = Round()->Id(), .GroupId = former, .IsOwnGroup = true};

    // By the organiser, on another phone.
    auto const seenByOther = Lark::Json::Read<Game::GameEventPtr>(Lark::Json::Write(*Current)).Value();
    // The trip through JSON gives a separate game, so the local one learns of the move only by way
    // of the server.
    Move(*seenByOther, Me);
    Server.Send("nora.lindqvist", "PATCH 3/game/" + std::to_string(Current->Id()),
        Lark::Json::Write(*seenByOther, {.ForRequest = true}));
    SUBCASE("") { REQUIRE(!Await(GameManager::ForceRefreshCurrentGame())); }
    SUBCASE("Joined with the code")
    {
        // Even a group selected by hand yields to the move when the golfer was in it.
        GameManager::SetSelectedGroup(former);
        REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
    }
    SUBCASE("")
    {
        // The way back starts from data that names the former group, and still has to end in the
        // new one.
        GameManager::Clear();
        REQUIRE(!Await(Games.Routing.RejoinMinimizedGame(minimized)));
    }
    CHECK(GameManager::CurrentGroupId() == Current->Groups.back()->Id());
    CHECK(GameManager::CurrentHole() == 4);
}

TEST_CASE_FIXTURE(RoundTest, "Who keeps the scores of a group that another phone deletes goes on with the own one")
{
    Start(StrokePlayIndividual, 2);
    Enter(0, 1, 3, 4);
    Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    Settle();
    Move(*Current, Ids[1]);
    Settle();
    // The golfer keeps the scores of the other group, although Me has a place in the first.
    GameManager::SetCurrentGroupId(Current->Groups.back()->Id());

    auto const seenByOther = Lark::Json::Read<Game::GameEventPtr>(Lark::Json::Write(*Current)).Value();
    // The group goes together with its player, so the refresh finds the chosen group gone and has
    // to fall back on the own one.
    seenByOther->DeleteGroupAndPlayers(seenByOther->Groups.back(), /*retainEmptyGroup=*/false);
    Server.Send("nora.lindqvist", "PATCH 3/game/" + std::to_string(Current->Id()),
        Lark::Json::Write(*seenByOther, {.ForRequest = true}));
    REQUIRE(!Await(GameManager::ForceRefreshCurrentGame()));
    CHECK(GameManager::CurrentGroupId() == Group()->Id());
    CHECK(GameManager::CurrentHole() == 4);
}

TEST_CASE_FIXTURE(RoundTest, "Who only keeps a group's scores is told that the round ends with its last hole")
{
    Start(StrokePlayIndividual, 2);
    Enter(0, 1, 3, 4);
    SignOut();
    SignIn("henrik.sandell");
    REQUIRE(!Await(Games.Routing.JoinWithCode(Current->GameCode)));
    // The signed-in golfer has no place in the round, so the group he keeps scores for is selected
    // by hand and the spectator state is worked out anew.
    GameManager::SetSelectedGroup(GameManager::Current()->Groups.front()->Id());
    GameManager::UpdateSpectateState(/*forceSpectate=*/false);
    Open("/settings/" + std::to_string(GameManager::CurrentRoundId()));
    CHECK(Sees("once all holes are played"));
}

TEST_CASE_FIXTURE(RoundTest, "Who keeps the scores of a group without playing finds it again, at its own next hole")
{
    Start(StrokePlayIndividual, 2);
    Enter(0, 1, 3, 4);
    Enter(1, 1, 3, 4);
    Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/false);
    Settle();
    Move(*Current, Ids[1]);
    // The first group has holes 1 to 3 and the moved golfer 1 to 6. The next hole is therefore 4
    // in the first group and 7 in the last, which tells the two apart.
    Enter(1, 4, 6, 4);
    auto const group = Current->Groups.back()->Id();
    SignOut();
    SignIn("henrik.sandell");
    REQUIRE(!Await(Games.Routing.JoinWithCode(Current->GameCode)));
    GameManager::SetSelectedGroup(GameManager::Current()->Groups.front()->Id());
    GameManager::SetCurrentGroupId(group); // The latest choice counts.
    GameManager::UpdateSpectateState(/*forceSpectate=*/false);

    // The id is read now because both subcases drop the current round.
    auto const roundId = std::to_string(GameManager::CurrentRoundId());
    // The chosen group has to be found again after a restart as well as after Clear, so it can't
    // rest on the loaded game alone.
    SUBCASE("after a restart") { Restart(); }
    SUBCASE("after leaving the round") { GameManager::Clear(); }
    REQUIRE(!Await(GameManager::LoadById(roundId, GameIdType::Round, {.RouteToGame = true})).HasError());
    CHECK(GameManager::CurrentGroupId() == group);
    CHECK(GameManager::CurrentHole() == 7);
    CHECK(!GameManager::IsSpectating());
    CHECK(OpenRoute() != "/groupmanagement/wizard");
}

TEST_CASE_FIXTURE(RoundTest, "Who may edit a game")
{
    struct Case {
        char const* Type;
        bool IsOwn, IsReadOnly, IsMultiround, MayEdit;
    };
    // A plain game may be edited by others than its creator, but being read-only or multiround
    // stops even the creator. A "user" game is open to its creator alone, and an "org" game is
    // closed even to the creator.
    for (auto const& [type, isOwn, isReadOnly, isMultiround, mayEdit] :
        {Case{"", false, false, false, true}, Case{"", true, true, false, false}, Case{"", true, false, true, false},
            Case{"user", true, false, true, true}, Case{"user", false, false, true, false},
            Case{"org", true, false, false, false}}) {
        auto const game = std::make_shared<Game::GameEvent>(5, "Cup", isOwn ? Me : Me + 1, "WHS", DateTime());
        game->TournamentType = type;
        if (game->TournamentType == "user")
            game->RoundTemplate = std::make_shared<Game::RoundTemplate>();
        game->IsReadOnly = isReadOnly;
        game->IsMultiround = isMultiround;
        INFO(game->TournamentType, " ", isOwn, isReadOnly, isMultiround);
        CHECK(GamePermissions::IsAllowedToEditGame(game) == mayEdit);
    }

    Start(StrokePlayIndividual, 1);
    Group()->Players[0].HcpStatus = Handicaps::WHSRoundStatus::MARKED;
    // A marked handicap card refuses the edit only because CheckHandicapRound asks for it.
    CHECK(!GamePermissions::IsAllowedToEditGame(Current, {.CheckHandicapRound = true}));
    Current->IsReadOnly = true;
    GamePermissions::IsAllowedToEditGame(Current, {.ShowError = true});
    CHECK(Sees("Only the creator"));
}

TEST_CASE_FIXTURE(RoundTest, "Only the final holes of other groups are hidden")
{
    Start(StrokePlayIndividual, 2);
    Enter(0, 15, 17, 4);
    Enter(1, 15, 17, 4);
    // The last three of 18 holes are 16, 17 and 18. Nothing is hidden yet, as both golfers are in
    // the same group.
    Round()->GenericConfig.HideFinalHoles = 3;
    CHECK(!GameScoringUtils::IsHiddenHole(Ids[1], 17));

    auto const other = Game::GroupUtils::AddGroupToRound(*Current, Round(), /*ignoreEvent=*/true);
    REQUIRE(Current->AddPlayer(Round(), Ids[1], other, {}, nullptr, 0, 0));
    CHECK(GameScoringUtils::IsHiddenHole(Ids[1], 17));
    // Hole 15 lies before the last three, and hole 18 has no score that could be hidden.
    CHECK(!GameScoringUtils::IsHiddenHole(Ids[1], 15));
    CHECK(!GameScoringUtils::IsHiddenHole(Ids[1], 18));
    CHECK(!GameScoringUtils::IsHiddenHole(Me, 17));
    Round()->IsCompleted = true;
    CHECK(!GameScoringUtils::IsHiddenHole(Ids[1], 17));
    Round()->IsCompleted = false;
    Round()->SetStartTime(ServerTime::Time().AddDays(-3)); // Nobody has ended it.
    // The time for the round is over since yesterday, which lifts the hiding even though
    // IsCompleted is false again.
    Round()->OpenUntil = ServerTime::Time().AddDays(-1);
    CHECK(!GameScoringUtils::IsHiddenHole(Ids[1], 17));
}

}

/*
 * Takes handicap rounds from the first switch to the federation's history, partly through the
 * services and partly through popups and pages. A typical case opens a game, enters scores and
 * sends the card, then looks at the returned error, the screen or the server's tables. Sending
 * needs no switched-on round, as several cases never call Toggle. A case with subcases is run once
 * for each, with a new fixture, so none sees another's games.
 */
#include "Lark/Handicaps/HandicapRoundTest.h"

#include "Core/TaskUtils.h"
#include "Lark/GameSession/Screens/GamePopups.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Model/AuthTokens.h"

using namespace Lark;
using namespace Lark::Handicaps;

TEST_CASE_FIXTURE(HandicapRoundTest, "A handicap round is switched on, played and sent in, and enters the history")
{
    auto const before = Service.Manager.HcpFloat();
    OpenNewGame(Now);
    CHECK(Service.IsGameEligibleForHCPRound(GameManager::Current(), RoundId, RoundId));
    CHECK_FALSE(Check());

    // A refused request has to leave the status at NONE, or the app would show a handicap round
    // that the server doesn't know.
    Server.Fail("PUT status/sgf");
    CHECK(Await(Toggle(true)));
    CHECK(Status() == WHSRoundStatus::NONE);
    Server.Restore();
    // Not awaited yet, so the second switch meets one that is still running and is refused, while
    // the first goes on undisturbed.
    auto const first = Toggle(true);
    CHECK(Await(Toggle(true)) == Error::UnknownError());
    CHECK_FALSE(Await(first));
    CHECK(Status() == WHSRoundStatus::TOGGLED_ON);
    CHECK_FALSE(Service.Rounds.IsMarkingRound());

    PlayPars(8);
    CHECK(WHSGameUtils::UnsentHcpScorecard(GameManager::Current(), UserId, RoundId));
    // Eight holes are one too few. The same round goes through once all 18 are played, so a
    // refusal doesn't use it up.
    CHECK(Send() == Error::WHSProviderError());
    PlayPars(18);
    CHECK_FALSE(Send());
    CHECK_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    CHECK(Status() == WHSRoundStatus::RETURNED);
    CHECK(Await(Toggle(false)));

    AdvanceClock(TimeSpan::FromMinutes(3));
    CHECK_FALSE(Await(Service.Manager.UpdateAllData()));
    auto const& history = Service.Manager.RoundHistory();
    REQUIRE(!history.empty());
    // The newest round stands first, and leads from the index before the game to the one that the
    // manager holds now.
    CHECK(history.front().HCPOld == before);
    CHECK(history.front().HCPNew == Service.Manager.HcpFloat());
    CHECK(Await(Service.Manager.GetRound(history.back().Id)).Value().HoleScores.size() >= 9);
}

TEST_CASE_FIXTURE(HandicapRoundTest, "Holes that a match didn't need any more count as not played, not as picked up")
{
    OpenNewGame(Now);
    // The seven decided holes drop out, while the picked-up 18th counts: 10 + 1 = 11.
    LeaveHoles(11, 17, Game::UnplayedHole::Decided);
    LeaveHoles(18, 18, Game::UnplayedHole::No);
    PlayPars(10);
    REQUIRE_FALSE(Send());
    CHECK(Server.Db().SelectInt("SELECT json_extract(Record, '$.HolesPlayed') FROM FederationScores ORDER BY Id DESC")
        == 11);
}

TEST_CASE_FIXTURE(HandicapRoundTest, "A round is sent in only with nine holes, without those that a match has left")
{
    OpenNewGame(Now);
    CHECK_FALSE(Await(Toggle(true)));
    LeaveHoles(9, 18, Game::UnplayedHole::Decided);
    // Eight has to come first: the second pass replaces the mark on hole 9, and its card is then
    // really sent in.
    for (int const holes : {8, 9}) {
        bool const isTooShort = holes == 8;
        PlayPars(holes);
        Open("/landingpage");
        Open("/roundsummaryview/" + std::to_string(RoundId) + "/" + std::to_string(UserId));
        Settle();
        CHECK(bool(FindNode("SendHandicap")) != isTooShort);

        TaskUtils::Forget(GameSession::GamePopups::EndConfirmed());
        Settle();
        CHECK(Sees("Too short for a handicap round") == isTooShort);
        PressBack();
        CHECK(bool(Send()) == isTooShort);
    }
}

TEST_CASE_FIXTURE(HandicapRoundTest, "The summary of a running round doesn't offer to send its card")
{
    OpenNewGame(Now);
    PlayPars(17);
    Open("/roundsummaryview/" + std::to_string(RoundId) + "/" + std::to_string(UserId));
    Settle();
    CHECK(!FindNode("SendHandicap"));
    // The page stays open, so the button has to appear by itself once the last score is in.
    PlayPars(18);
    CHECK(FindNode("SendHandicap"));
}

TEST_CASE_FIXTURE(
    HandicapRoundTest, "A handicap round that is too short ends after one question, also without a network")
{
    OpenNewGame(Now);
    // Switched on while there is a network, so the NONE at the end shows that the choice made
    // offline has reached the server.
    REQUIRE_FALSE(Await(Toggle(true)));
    PlayPars(4);
    Server.Disconnect();
    TaskUtils::Forget(GameSession::GamePopups::TryEndGame());
    Tap("End without handicap");
    Tap("End round");
    CHECK(WaitUntil([] { return OpenRoute().starts_with("/scorecard/"); }));
    Settle();
    Tap("End round");
    Settle();
    Server.Restore();
    REQUIRE_FALSE(Await(GameManager::ForceRefreshCurrentGame()));
    CHECK(Server.Db().SelectText("SELECT HcpStatus FROM PlayedRounds WHERE UserId = ? AND RoundId = ?", UserId, RoundId)
        == "NONE");
}

TEST_CASE_FIXTURE(HandicapRoundTest, "Rounds are sent in in their order, and one tee time holds one round")
{
    auto const sendAt = [&](int64_t start) {
        OpenNewGame(start);
        PlayPars(18);
        return Send();
    };
    std::string conflict;
    Service.Rounds.OnHcpSendingFailed = [&](std::string const& marker) { conflict = marker; };
    REQUIRE_FALSE(sendAt(Now - Hour));
    // Tee times are compared with that of the round sent in before, an hour ago. Four hours
    // earlier is too old, an hour later is too soon, and the same time is a conflict, which alone
    // reports the marker's name.
    CHECK(sendAt(Now - 5 * Hour)->CompareTo(Error::WHSRoundTooOld()));
    CHECK(sendAt(Now)->CompareTo(Error::WHSRoundTooOften()));
    CHECK(conflict.empty());
    CHECK(WHSRoundController::IsTeeTimeConflict(sendAt(Now - Hour)));
    CHECK(conflict == "Henrik Sandell");
    auto const count = [&] { return Server.Db().SelectInt("SELECT count(*) AS Count FROM FederationScores"); };
    auto const before = count();
    // Forcing the card in adds no second score for the tee time, so the count stays as it was.
    CHECK_FALSE(Send(/*force=*/true));
    CHECK(count() == before);
}

TEST_CASE_FIXTURE(
    HandicapRoundTest, "A round that is played a day earlier than planned keeps no later one from counting")
{
    bool hasEnded = false;
    SUBCASE("Its card is sent during the round") {}
    SUBCASE("Its card is sent after the end") { hasEnded = true; }
    // By its planned time this round lies 23 hours after the next one, which would then be refused
    // as too old.
    OpenNewGame(Now + 24 * Hour);
    PlayPars(18);
    if (hasEnded)
        REQUIRE_FALSE(Await(Services::Need<GameSession::GameService>().GameAPI.CloseGroupInRound(
            GameManager::Current(), RoundId, GameManager::CurrentGroupId())));
    REQUIRE_FALSE(Send());
    AdvanceClock(TimeSpan::FromHours(1));
    OpenNewGame(Backend::UnixNow());
    PlayPars(18);
    CHECK_FALSE(Send());
}

TEST_CASE_FIXTURE(HandicapRoundTest, "What keeps a round from counting is found before the server is asked")
{
    OpenNewGame(Now);
    auto const game = GameManager::Current();
    auto const course = game->GetCourseByRoundId(RoundId);
    auto const ownTee = GameManager::CurrentGroup()->GetPlayer(UserId).TeeboxId;
    ErrorPtr expected;
    SUBCASE("format")
    {
        GameManager::CurrentRound()->PrimaryConfig.Id = Game::GameFormat::StrokePlayScramble;
        expected = Error::WHSHcpIncompatibleGameFormat();
    }
    SUBCASE("only placeholders for women")
    {
        // A rating equal to par with a slope of 113 on every tee counts as no rating at all.
        for (auto& tee : course->Teeboxes)
            tee.RatingWomen = course->Par(), tee.SlopeWomen = 113;
        expected = Error::InvalidCourse();
    }
    SUBCASE("own tee unrated")
    {
        // The other tees get usable values, so the course passes and only the golfer's own tee,
        // with its -1, can fail.
        for (auto& tee : course->Teeboxes)
            tee.RatingWomen = tee.Id == ownTee ? -1 : 71.3, tee.SlopeWomen = 130;
        expected = Error::WHSInvalidTeebox();
    }
    SUBCASE("not linked")
    {
        Await(Service.Manager.Logout());
        expected = Error::WHSInvalidSession();
    }
    CHECK(Check() == expected);
    CHECK((OpenRoute() == "/whs/info/from/enterscore") == (expected == Error::WHSInvalidSession()));
    // No request has gone out, so the error comes from the app's own checks.
    CHECK(Server.Count("GET valid/sgf") == 0);
}

TEST_CASE("A beginner's history starts at the index that new members are given")
{
    // Built by hand, because the fixture macro can only use the default golfer.
    HandicapRoundTest test("elsa.norrman");
    auto& manager = test.Service.Manager;
    REQUIRE_FALSE(test.Await(manager.Login(SGFAuthToken("010901-021", test.Server.Password()), /*force=*/false)));
    test.OpenNewGame(test.Now);
    REQUIRE_FALSE(test.Await(test.Toggle(true)));
    test.PlayPars(18);
    REQUIRE_FALSE(test.Send());
    test.AdvanceClock(TimeSpan::FromMinutes(3));
    (void)test.Await(manager.UpdateAllData()); // There is no index yet, which is an error.
    REQUIRE(manager.RoundHistory().size() == 1);
    CHECK(manager.RoundHistory().front().HCPOld == -54);
    // One round doesn't move a beginner's index yet: it is 54 before and after.
    CHECK(manager.RoundHistory().front().HCPNew == -54);
}

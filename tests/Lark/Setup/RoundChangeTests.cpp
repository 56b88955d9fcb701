/*
 * Checks that changing a round with scores loses nothing without asking. ChangeTest plays a round
 * on a simulated phone and server, and offers edits that either take themselves back or answer the
 * app's question with "Keep it". The first test makes random edits and compares Possessions before
 * and after each one; halfway the round is ended, and the edits go on as from the history. The
 * other tests follow single cases, among them some where the golfer agrees to the loss. Sync has
 * to come before any look at the server, because edits are made on the phone first.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <random>

#include <fmt/format.h>

#include "Core/Json.h"
#include "Core/JsonValue.h"
#include "Core/TaskUtils.h"
#include "Device/Permissions.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Results/Screens/Cards/RoundEnd.h"
#include "Lark/Setup/Model/ContestLeaderboard.h"
#include "Lark/Setup/Model/GameContestUtils.h"
#include "Lark/Setup/Screens/ContestEvents.h"
#include "Lark/Setup/Screens/Groups/GroupActions.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Setup/Services/RoundChange.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Services/StatsAPI.h"

using namespace Lark;
using namespace Lark::Game;
using namespace Lark::GameSession;
namespace GroupLayout = Setup::GroupLayout;

namespace {

constexpr char Partner[] = "jonas.ekberg";

// Nora plays with Jonas, who has a phone of his own, and two guests.
struct ChangeTest : RoundTest {
    // Each choice of a test comes from here, so that a seed repeats the whole run. Tests that set
    // no seed get the same default sequence each time.
    std::minstd_rand Random;
    bool IsOver = false;

    // Gives 0 to count - 1. The count must not be 0.
    int Roll(int count) { return int(Random() % unsigned(count)); }
    template<typename Items>
    auto Pick(Items const& items)
    {
        // Returned by value, since the items are often a temporary list.
        return *std::next(std::begin(items), Roll(int(std::size(items))));
    }

    int64_t PartnerId() const { return Server.UserId(Partner); }

    // ReadIds comes last, after the answer of the server has settled, because RemovePlayer and
    // Swap choose from Ids.
    void Sync()
    {
        REQUIRE(!Await(GameManager::ForceIndependentSync()));
        Settle();
        ReadIds();
    }

    void StartWithPartner(int64_t format)
    {
        // The cast is to a reference, so it throws if the permissions are not the simulated ones.
        dynamic_cast<Device::SimulatedPermission&>(Device::IDevicePermission::Get())
            .Denied.insert(Device::Permission::Location);
        Start(format, 3);
        // Jonas joins by the id of his own account, so that the server can be asked for the round
        // on his behalf.
        auto const partner = GameFixture::MakePlayer(PartnerId());
        partner->FirstName = "Jonas";
        partner->LastName = "Ekberg";
        REQUIRE(GroupLayout::AddPlayer(*Current, Round(), Group(), partner));
        Round()->PrimaryConfig = GameFormatSettings::GetDefaultConfig(format);
        Sync();
    }

    // Both holes are included. A unit is a golfer or a whole team, depending on the format, so a
    // team gets one score for each hole. Strokes are 3 to 6.
    void Score(int first, int last)
    {
        for (auto const unit : GetScoringUnits(*Current, *Group())) {
            for (int hole = first; hole <= last; ++hole) {
                auto const score = std::make_shared<HoleScore>();
                score->RoundId = Round()->Id();
                score->HoleNumber = hole;
                score->UserId = unit;
                score->Strokes = 3 + Roll(4);
                Current->TryAddHoleScore(score, /*ignoreEvents=*/false);
            }
        }
    }

    // The winner is kept as a score on a hole number of its own, for the first unit. Positive
    // strokes there mean that a winner is named.
    void NameWinner()
    {
        auto const score = std::make_shared<HoleScore>();
        score->RoundId = Round()->Id();
        score->HoleNumber = HoleScore::MatchPlayEndHole;
        score->UserId = GetScoringUnits(*Current, *Group()).front();
        score->Strokes = 18;
        Current->TryAddHoleScore(score, /*ignoreEvents=*/false);
    }

    // Nora and Jonas each get a value from 100 to 9099, which is low enough to count as measured
    // and not as a claim.
    void Measure(ContestType type, int hole)
    {
        for (auto const id : {Me, PartnerId()})
            Setup::GameContestUtils::AddContestResult(Current,
                {.RoundId = Round()->Id(),
                    .HoleNumber = hole,
                    .PlayerId = id,
                    .Type = type,
                    .Value = 100.0 + Roll(9000)});
    }

    // What the players have, on this phone and on the partner's.
    std::string Possessions()
    {
        // Without this the server would still have the state from before the edit, and the second
        // half of the text would describe another moment than the first.
        Sync();
        std::string text = fmt::format("starts on {}\n", Group()->StartHole());
        // The order of the golfers is part of the text, so a swap that is not taken back shows up
        // here as well.
        for (auto const& place : Group()->GetPlayersInOrder()) {
            text +=
                fmt::format("{} {} from {}:", Current->GetPlayer(place.UserId)->LastName, place.Hcp, place.TeeboxId);
            // In a team format the scores belong to the team, so they appear once for each of its
            // golfers.
            auto const unit = GetScoringUnit(*Current, *Round(), place.UserId);
            for (auto const& score : Current->GetHoleScoresByUserId(Round()->Id(), unit))
                text += fmt::format(" {}={}", score->HoleNumber, score->Strokes);
            text += "\n";
        }
        for (auto const& [type, holes] : Setup::ContestLeaderboard(*Current, *Round()).Get()) {
            for (auto const& [hole, results] : holes) {
                for (auto const& result : results)
                    text += fmt::format("contest {} on {}: {} {}\n", int(type), hole, result.PlayerId, result.Value);
            }
        }
        // Teams are listed by their golfers and not by id, so these lines show only who plays with
        // whom.
        for (auto const& team : Current->GetTeamsByGroupId(Group()->Id())) {
            text += "team:";
            for (auto const& player : Current->GetPlayersByTeamId(team->Id))
                text += " " + player->LastName;
            text += "\n";
        }
        auto const read = [&](std::string const& call) {
            return Json::Read<JsonValue>(Server.Send(Partner, call)).Value();
        };
        auto const results = read(fmt::format("GET 3/game/{}/results", Current->Id()));
        // Entries below 0 are no scores. They are left out so that a score taken away reads the
        // same as one never entered.
        for (auto const& score : results["PlayedHoles"].Items()) {
            if (score["Strokes"].AsInt() >= 0)
                text += fmt::format(
                    "{}:{}={} ", score["UserId"].AsInt(), score["HoleNumber"].AsInt(), score["Strokes"].AsInt());
        }
        // The history of both golfers counts too: a round that drops out of it, appears twice or
        // has another total would change the text.
        for (auto const id : {Me, PartnerId()}) {
            auto const rounds = read(fmt::format("GET 2/user/{}/rounds", id)).Items();
            text += fmt::format("\n{} rounds", rounds.size());
            for (auto const& round : rounds) {
                if (round["RoundId"].AsInt64() == Round()->Id())
                    text += ", among them this one: " + round["Score"].AsText() + " " + round["ToPar"].AsText();
            }
        }
        return text;
    }

    // Whether something would have been lost. Then all stays.
    bool KeepsAll()
    {
        Settle();
        if (!Shows("This would be lost"))
            return false;
        Tap("Keep it");
        Settle();
        return true;
    }

    std::string Mode() const { return IsOver ? "closedgame" : "edit"; }

    // As from the history, where the creator can still edit the round.
    void End()
    {
        Open(fmt::format("/leaderboards/{}", Round()->Id()));
        Settle();
        // The end of the round is not awaited here; Settle lets it finish before the next screen
        // opens.
        TaskUtils::Forget(Results::RoundEnd::EndGame(Group()));
        Settle();
        Open("/landingpage");
        Wait(3);
        // The request for a rating does not come up each time, and it would cover the screens that
        // follow.
        if (FindNode("RateAppNotification"))
            TapNode("RateAppNotification/Window/CloseButton");
        Settle();
        Open(fmt::format("/roundsummaryview/{}/{}", Round()->Id(), Me));
        Tap("Edit");
        Tap("Game settings");
        Settle();
        // The helpers work on Current, so it has to be the game that the app now edits.
        Current = GameManager::Current();
        IsOver = true;
    }

    void Show(std::string const& route)
    {
        Open(route);
        Settle();
    }

    // ---- What golfers change, and change back unless they were asked

    std::string ChangeHoles()
    {
        // The order has to follow the enum, since the present type is used as the index.
        constexpr char const* Names[] = {"Front 9", "18 holes", "Back 9"}; // By HolesType.
        auto const former = Names[int(Round()->HolesType())];
        // This can be the present choice as well. Then nothing changes, and tapping it again does
        // no harm.
        auto const chosen = Pick(Names);
        Show("/coursesetup/" + Mode());
        Tap(chosen);
        if (!KeepsAll())
            Tap(former);
        return chosen;
    }

    std::string ChangeCourse()
    {
        // The empty text marks a step that did nothing.
        if (IsOver)
            return "";
        Show("/coursesetup/edit");
        TapNode("NextCourse");
        Settle();
        TapNode("DoneButton");
        // Tapped without looking first: with scores in the round, another course is expected to
        // raise the question each time.
        Tap("Keep it");
        return "another course";
    }

    std::string ChangeFormat()
    {
        auto const former = Round()->PrimaryGame();
        auto const chosen = Pick(Setup::FormatChoice::GetOffered(Current, Round(), /*isPrimary=*/true));
        // Gives true if the format was changed without a question. The button depends on whether
        // the format is already the present one, so that is looked up on each call.
        auto const choose = [&](int64_t format) {
            Show(fmt::format("/gamesetup/gameformat/settings/primary/{}", format));
            TapNode(Round()->PrimaryGame() == format ? "DoneButton" : "SelectButton");
            return !KeepsAll();
        };
        // If nothing was lost on the way there, the way back must not raise a question either.
        if (choose(chosen))
            CHECK(choose(former));
        return fmt::format("format {}", chosen);
    }

    std::string ChangeContest()
    {
        Show("/gamesetup/contests/setup");
        auto const type = Pick(std::array{ContestType::LongestDrive, ContestType::ClosestToPin});
        int const hole = 1 + Roll(18);
        bool const isHeld = std::ranges::count(Round()->Contests.GetHoles(type), hole) > 0;
        if (!isHeld && Round()->Contests.GetByHole(hole).Type != ContestType::None)
            return ""; // A hole has only one.
        // Turns the contest on this hole on or off. Hole 3 has a measured longest drive, so
        // turning that off should ask. Turning on a free hole such as 5 needs no question and is
        // undone below.
        Setup::ContestEvents::OnContestHoleSelected(type, hole, !isHeld);
        if (!KeepsAll())
            Setup::ContestEvents::OnContestHoleSelected(type, hole, isHeld);
        return fmt::format("contest {} on {}", int(type), hole);
    }

    std::string RemovePlayer()
    {
        auto const id = Pick(std::array{PartnerId(), Ids.back()});
        // Taken before the removal, as the name is needed afterwards to add the golfer again.
        auto const player = Current->GetPlayer(id);
        TaskUtils::Forget(Setup::GroupActions::RemovePlayer(id));
        Settle();
        // When a winner is named, no number is drawn, so the later choices of that seed shift.
        bool const stays = Shows("Named winner") || Roll(2) == 0; // The match would be another one.
        Tap(stays ? "Keep it" : "Confirm");
        Settle();
        if (!stays) {
            // The removal has to reach the server before the golfer returns; otherwise the two
            // changes would cancel out on the phone.
            Sync();
            CHECK(!Current->HasPlayer(id));
            auto const again = GameFixture::MakePlayer(id);
            again->FirstName = player->FirstName;
            again->LastName = player->LastName;
            again->IsTemporary = player->IsTemporary;
            // Only the id and the name are given. Scores, contest results, handicap and tee have
            // to come back by themselves, which the comparison in the test checks.
            CHECK(GroupLayout::AddPlayer(*Current, Round(), Group(), again));
        }
        return "removes " + player->LastName;
    }

    std::string RemoveGroup()
    {
        // Removing the only group of the round is expected to ask each time, so the answer is
        // tapped directly.
        TaskUtils::Forget(Setup::GroupActions::RemoveGroup({*Current, *Group()}));
        Tap("Keep it");
        return "removes the group";
    }

    std::string Swap()
    {
        // Nora is the first of the four, and the other is one of the three behind her.
        auto const one = Ids.at(0), other = Ids.at(size_t(1 + Roll(3)));
        auto const swap = [&] {
            GroupPlacementData const target{.UserId = other, .GroupId = Group()->Id()};
            // The inner function copies what it needs, because the forgotten task can outlive this
            // call.
            TaskUtils::Forget(Setup::ChangeRound(
                [=](auto& game, auto const& round) { GroupLayout::MovePlayer(game, round, one, target); }));
            return !KeepsAll();
        };
        // The same swap done twice restores the first order, and the second must not ask if the
        // first did not.
        if (swap())
            CHECK(swap());
        return "swaps players";
    }
};

}

// More seeds: LARK_SEEDS=1-1000.
TEST_CASE("Whatever is changed in a round that has scores can be taken back, or is asked about first")
{
    // A single number such as 5 makes sscanf return 1, and only that seed is run. "5-8" gives 2
    // and runs four seeds. Anything unreadable leaves the default of 1 to 3.
    int first = 1, last = 3;
    if (char const* const seeds = std::getenv("LARK_SEEDS"); seeds && std::sscanf(seeds, "%d-%d", &first, &last) == 1)
        last = first;
    for (int seed = first; seed <= last; ++seed) {
        ChangeTest test;
        // The seed is set before the first Pick, as it also decides the format, the start and the
        // holes played.
        test.Random.seed(unsigned(seed) * 7919);
        constexpr int64_t Formats[] = {GameFormat::StrokePlayIndividual, GameFormat::StablefordIndividual,
            GameFormat::StrokePlayFoursome, GameFormat::StrokePlayBetterBall, GameFormat::StrokePlayScramble,
            GameFormat::MatchPlayIndividual, GameFormat::MatchPlayFoursome};
        auto const format = test.Pick(Formats);
        test.StartWithPartner(format);
        test.Current->SetFormatWithDefaultOptions(test.Round(), /*primaryGame=*/false,
            test.Pick(Setup::FormatChoice::GetOffered(test.Current, test.Round(), /*isPrimary=*/false)));
        if (int const start = test.Pick(std::array{1, 10}); start > 1)
            test.Group()->SetStartHole(start);
        test.Round()->Contests = {.ClosestToPin = {2, 12}, .LongestDrive = {3, 14}, .MeasureResultsLongestDrive = true};
        // A handicap and a tee that Jonas would not get by default, so that losing them on his way
        // out and back shows.
        test.Group()->UpdatePlayer(test.Current->GetPlayer(test.PartnerId()), -21.5, 0, {}, 10011);
        test.Sync();
        int const played = test.Group()->StartHole() == 10 ? 10 : 1;
        // Three, seven or nine holes. From the 10th this ends on 12, 16 or 18, so it does not run
        // past the last hole.
        test.Score(played, played + test.Pick(std::array{2, 6, 8}));
        test.Measure(ContestType::LongestDrive, 3);
        test.Measure(ContestType::ClosestToPin, 12);
        if (GameFormatSettings::IsMatchPlayFormat({format}))
            test.NameWinner();
        test.Sync();
        // Starts with the setting that repeats this run, and every edit adds its own text for the
        // message of a failure.
        std::string steps = fmt::format("LARK_SEEDS={}: format {}", seed, format);
        for (int step = 0; step < 16; ++step) {
            // The first eight edits are made during the round, the other eight after its end.
            // Ending comes before the snapshot, since it may change what the server reports.
            if (step == 8) {
                test.End();
                steps += ", ends";
            }
            auto const before = test.Possessions();
            using enum_t = std::string (ChangeTest::*)();
            // Each entry is a pointer to a method of ChangeTest. All of them take nothing and
            // return the text for the steps.
            constexpr enum_t Edits[] = {&ChangeTest::ChangeHoles, &ChangeTest::ChangeCourse, &ChangeTest::ChangeFormat,
                &ChangeTest::ChangeContest, &ChangeTest::RemovePlayer, &ChangeTest::RemoveGroup, &ChangeTest::Swap};
            steps += ", " + (test.*test.Pick(Edits))();
            test.Settle();
            CAPTURE(steps);
            // Stops at the first difference, as the later steps would build on a round that is
            // already damaged.
            REQUIRE(test.Possessions() == before);
        }
    }
}

TEST_CASE_FIXTURE(ChangeTest, "Holes that are played again have their contests and scores as before")
{
    StartWithPartner(GameFormat::StrokePlayIndividual);
    Round()->Contests = {.ClosestToPin = {2, 12}};
    // These holes are all on the back nine, so changing to the front nine takes every score and
    // the measured contest out of play.
    Score(10, 12);
    Measure(ContestType::ClosestToPin, 12);
    auto const before = Possessions();

    Show("/coursesetup/edit");
    Tap("Front 9");
    CHECK(Sees("The whole round: "));
    CHECK(Sees("Closest to the pin, hole 12"));
    Tap("Change it");
    Settle();
    // Hole 12 is no longer played and only the contest on hole 2 remains.
    CHECK(Round()->PlayedContests().ClosestToPin == std::vector{2});
    // The body runs once for each subcase: going back on the same screen, and after leaving it,
    // when nothing that the screen itself remembered can help.
    SUBCASE("at once") {}
    SUBCASE("later")
    {
        Show("/leaderboards/" + std::to_string(Round()->Id()));
        Show("/coursesetup/edit");
    }
    Tap("18 holes");
    Settle();
    CHECK(Possessions() == before);
}

TEST_CASE_FIXTURE(
    ChangeTest, "Who removes a golfer hears of the contest result that goes, though others stay on the hole")
{
    StartWithPartner(GameFormat::StrokePlayIndividual);
    Round()->Contests = {.ClosestToPin = {2}};
    // Nora and Jonas both have a result on hole 2. Hers stays, so the hole keeps a result and only
    // his is at stake.
    Measure(ContestType::ClosestToPin, 2);
    TaskUtils::Forget(Setup::GroupActions::RemovePlayer(PartnerId()));
    CHECK(Sees("Closest to the pin, hole 2"));
    Tap("Keep it");
}

TEST_CASE_FIXTURE(ChangeTest, "Whoever joins a match takes back its named winner, unless the golfer keeps it")
{
    StartWithPartner(GameFormat::MatchPlayFoursome);
    // A copy, because the golfer is deleted on the next line and added again from it.
    auto const last = *Current->GetPlayer(Ids.back());
    Current->DeletePlayer(last.UserId);
    Score(1, 3);
    NameWinner();
    // "Keep it" must leave both the group and the winner as they are, or the second round of the
    // loop would have no question to answer.
    for (char const* const answer : {"Keep it", "Change it"}) {
        TaskUtils::Forget(Setup::GroupActions::AddPlayer({*Current, *Group()}, last));
        Settle();
        CHECK(Sees("Named winner"));
        Tap(answer);
        Settle();
    }
    CHECK(Group()->GetPlayers().size() == 4);
    // An entry for the winner may remain, as long as it has no strokes.
    CHECK(std::ranges::none_of(Current->PlayedHoles,
        [](auto const& score) { return score->HoleNumber == HoleScore::MatchPlayEndHole && score->Strokes > 0; }));
}

TEST_CASE_FIXTURE(ChangeTest, "A team that is made anew has no scores, also when it was there before")
{
    StartWithPartner(GameFormat::StrokePlayScramble);
    Score(1, 3);
    // From one team to pairs and back to one team. The team at the end has the golfers of the
    // first one, which had scores, and still must have none.
    for (auto const format : {GameFormat::StrokePlayScramble2Man, GameFormat::StrokePlayScramble}) {
        Show(fmt::format("/gamesetup/gameformat/settings/primary/{}", format));
        TapNode("SelectButton");
        Settle();
        if (format == GameFormat::StrokePlayScramble2Man)
            Tap("Change it"); // The new pairs have nothing to lose.
        Sync();
        for (auto const unit : GetScoringUnits(*Current, *Group()))
            CHECK(Current->GetHoleScoresByUserId(Round()->Id(), unit).empty());
    }
}

TEST_CASE_FIXTURE(ChangeTest, "A contest of another kind begins without results, and counts those of the players alone")
{
    StartWithPartner(GameFormat::StrokePlayIndividual);
    // Both kinds are measured from the start, so that after the swap below only the kind of the
    // results can be the reason why they no longer count.
    Round()->Contests = {
        .LongestDrive = {3}, .MeasureResultsLongestDrive = true, .MeasureResultsStraightestDrive = true};
    Measure(ContestType::LongestDrive, 3);
    auto const results = [&] { return Setup::ContestLeaderboard(*Current, *Round()).GetByHole(3).size(); };
    REQUIRE(results() == 2);
    Current->DeletePlayer(PartnerId());
    CHECK(results() == 1);
    // Hole 3 now has a straightest drive, while the result left there was measured for the
    // longest.
    std::swap(Round()->Contests.LongestDrive, Round()->Contests.StraightestDrive);
    CHECK(results() == 0);
}

TEST_CASE_FIXTURE(ChangeTest, "The longest drive of a round was measured on one of its holes, in this very contest")
{
    StartWithPartner(GameFormat::StrokePlayIndividual);
    Round()->SetHolesType(HolesType::Front9);
    Round()->Contests = {.LongestDrive = {1, 3, 4, 14}, .MeasureResultsLongestDrive = true};
    auto const add = [&](int hole, ContestType type, double value) {
        Setup::GameContestUtils::AddContestResult(
            Current, {.RoundId = Round()->Id(), .HoleNumber = hole, .PlayerId = Me, .Type = type, .Value = value});
    };
    // Only the 9000 on hole 3 may count. The values on holes 4 and 14 are larger, so either would
    // win if its kind or its hole were not checked, as would the claim on hole 1.
    add(1, ContestType::LongestDrive, 1'800'000'000); // Claimed, before the drives were measured.
    add(3, ContestType::LongestDrive, 9000);
    add(4, ContestType::StraightestDrive, 9500);
    add(14, ContestType::LongestDrive, 9900);
    Score(1, 9);
    // The statistics are fetched from the server, so the results have to be there first.
    Sync();
    auto const stats = Await(Statistics::StatsAPI::FetchRoundStatsById(Me, Round()->Id(), /*forceRefresh=*/true));
    REQUIRE(!stats.HasError());
    auto const longest = stats.Value()->GetByTypeGroupAndPath(Statistics::StatsListType::All)->LongestDrive;
    // 9000 x 0.0254 = 228.6. The 9500 of the other kind would give 241.3, and the 9900 on the
    // unplayed hole 251.5. A missing value becomes 0 and fails the check.
    CHECK(longest.value_or(0) == doctest::Approx(228.6));
}

/*
 * Plays the application with weighted random actions and checks the game after each of them. Act
 * either continues an errand, which follows the buttons that lead through a set-up and a round, or
 * draws any action: touches, jumps to other pages, network trouble, scores from a second phone or
 * a restart. From time to time the phone's scores are compared with the server's in both
 * directions. One seed sets the date, the actions and the application's own random numbers, so
 * that a failed run can be repeated.
 */
#include <algorithm>
#include <cstdlib>

#include <fmt/ranges.h>

#include "Backend/Database.h"
#include "Core/CollectionExtensions.h"
#include "Core/DateTime.h"
#include "Core/Json.h"
#include "Lark/Api/Session.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/TestWorld.h"
#include "Lark/Whole/GameRules.h"
#include "Lark/Whole/Hands.h"
#include "Lark/Whole/Tour.h"

using namespace Lark;
namespace GameManager = GameSession::GameManager;
namespace GameRules = Testing::GameRules;
using Testing::Hands;

namespace {

// Each seed has its own day and hour, in a year that is over.
int64_t DateOf(unsigned seed)
{
    constexpr int64_t Hour = 3600;
    // Seed 1 gives the date itself, and seed 2 comes 1013 hours later, on 27 July at 14:00. The
    // remainder keeps all dates within 365 days, and as 1013 and 8760 share no factor, the hours
    // repeat only after 8760 seeds.
    return int64_t(DateTime(2024, 6, 15, 9).UnixSeconds()) + (seed - 1) * 1013 % (365 * 24) * Hour;
}

// What leads on, in the order in which it comes: through a set-up, and from hole to hole. Names of nodes, or texts.
constexpr std::string_view WaysOn[] = {"PlayButton", "NewRound", "Set up a round", "SkipPromotion", "Not now",
    "18 holes", "NextButton", "Continue", "Tournament name", "Next", "Set up the first round", "SelectButton",
    "DoneButton", "Free", "Start round", "Got it", "Tile", "Key", "Done", "ConfirmButton", "End round"};

// Uses the application at random. A crash, a hang, a logged exception or a broken game fails the test.
struct Monkey : Testing::WorldDate, Testing::Tour, Hands {
    // With True the rules of the game are checked. Garbled answers may fill a game with nonsense,
    // so then those checks are left out, and crashes, hangs, exceptions and a stuck screen remain
    // to be found.
    enum class Answers { True, Garbled };

    Monkey(unsigned seed, Answers answers)
        : WorldDate(DateOf(seed)), Hands(static_cast<Tour&>(*this), seed), _answers(answers)
    {
        // The application draws from a generator of its own, which needs the seed as well for a
        // run to be repeatable.
        CollectionExtensions::RandomNumbers().seed(seed);
        Reconnect();
    }

    void Act(int count)
    {
        for (int done = 0; done < count; ++done) {
            if (std::getenv("LARK_TEST_STEPS"))
                fmt::print(stderr, "{} {}: ", done, OpenRoute());
            _errand > 0 ? GoOn() : DoAnything();
            Step(Below(4) == 0 ? 1 : 12); // Sometimes before an answer has come or a sheet has closed.
            if (_answers == Answers::True)
                Expect("The current game", GameRules::FindFaults(*GameManager::Current()));
        }
    }

private:
    static void Expect(std::string const& subject, GameRules::Faults const& faults)
    {
        if (!faults.empty())
            FAIL(subject, ": ", fmt::format("{}", fmt::join(faults, ". ")), ". At ", OpenRoute());
    }

    void DoAnything()
    {
        // Weights in thousandths. They must add up to the 1000 of the draw below: with less, some
        // draws would do nothing, and with more, the last actions would come too seldom or never.
        static constexpr std::pair<int, void (Monkey::*)()> actions[] = {{635, &Monkey::TapSomething},
            {90, &Monkey::DragSomewhere}, {50, &Monkey::TypeSomething}, {45, &Monkey::GoBack}, {55, &Monkey::Pause},
            {40, &Monkey::Jump}, {12, &Monkey::BeginErrand}, {10, &Monkey::OpenOwnRound}, {25, &Monkey::SwitchNetwork},
            {10, &Monkey::ScoreElsewhere}, {15, &Monkey::CompareWithServer}, {8, &Monkey::LookAway},
            {3, &Monkey::StartAgain}, {2, &Monkey::Leave}};
        int chance = Below(1000);
        for (auto const& [weight, action] : actions) {
            // Each weight is taken off until the draw falls below zero. A draw of 700 leaves 65
            // after the taps, and then -25, so it drags.
            if ((chance -= weight) < 0)
                return (this->*action)();
        }
    }

    void GoOn()
    {
        // An errand of 50 is compared when 40, 20 and 0 actions are left, so it always ends with a
        // comparison. That takes the place of a tap.
        if (--_errand % 20 == 0)
            return CompareWithServer();
        // A detour is used up one action at a time. One action in eight strays even without a
        // detour, and the maximum keeps the count from going below 0 then.
        if (_detour > 0 || Below(8) == 0) {
            _detour = std::max(_detour - 1, 0);
            return Below(6) == 0 ? SwitchNetwork() : TapSomething();
        }
        for (size_t tried = 0; tried < std::size(WaysOn); ++tried) {
            // The search goes on behind the way that was taken last, so a button that stays on the
            // screen can't be chosen again and again while others wait. One round tries every way
            // once.
            auto way = std::string(WaysOn[++_lastWay % std::size(WaysOn)]);
            // Makes one of Key2 to Key8.
            if (way == "Key")
                way += std::to_string(2 + Below(7));
            if (Hands::TapOn(way)) {
                if (way == "Free" || (way == "NextButton" && Below(3) == 0)) // Players, formats and contests.
                    _detour = 6;
                return Step(12);
            }
        }
        Below(10) == 0 ? TypeSomething() : TapSomething();
    }

    // ---- Other places

    // False if that has taken a sign-in.
    bool GetReady()
    {
        // The network must work before a sign-in is tried. When one was needed, callers give up
        // their action, so the sign-in takes the whole turn.
        Reconnect();
        bool const wasSignedIn = IsSignedIn();
        if (!wasSignedIn) {
            // Mostly the golfer whose games the routes name. Any of them may have deleted their account.
            static constexpr char const* golfers[] = {"nora.lindqvist", "nora.lindqvist", "nora.lindqvist",
                "henrik.sandell", "elsa.norrman", "mikko.rantanen", "jonas.ekberg", "ingrid.haugland"};
            auto const golfer = AnyOf(golfers);
            Tell(std::string("sign in ") + golfer);
            (void)Await(Services::Need<Api::ISession>().Login(Server.Email(golfer), Server.Password()));
        }
        return wasSignedIn;
    }

    void Follow(std::string const& link)
    {
        // The amount is a power of two from 2 to 128, and the seed comes from the monkey's own
        // generator, so the same damage returns in a repeated run.
        if (_answers == Answers::Garbled)
            Server.Garble({}, 2 << Below(7), unsigned(Below(1 << 30)));
        Shell::Overlays::LeaveFor(link);
    }

    void Jump()
    {
        if (!GetReady())
            return;
        if (Shell::SignedInUserId() != Me && Below(6) == 0) // Most is to be found with Nora.
            return Leave();
        auto route = AnyOf(Routes);
        // If a quarter of the routes were of games, the second draw would raise their share from 4
        // to 7 in 16.
        if (!route.IsGameView) // Those of games get two chances.
            route = AnyOf(Routes);
        Tell("open " + route.Path);
        // One time in four the page is opened without what it needs, as from an old link.
        if (Below(4) > 0)
            Prepare(route);
        Follow(UriOf(route));
    }

    void BeginErrand()
    {
        static constexpr std::pair<char const*, int> errands[] = {
            {"/landingpage", 25}, {"/landingpage", 120}, {"/multiround/create", 50}, {"/rvb/create", 50}};
        if (!GetReady())
            return;
        auto const [route, length] = AnyOf(errands);
        Tell(std::string("errand ") + route);
        _errand = length;
        // Drops the current game first, so that the errand sets up its own and doesn't go on with
        // an earlier one.
        GameManager::Clear();
        Follow(route);
    }

    // One of the latest, which the monkey has made itself.
    void OpenOwnRound()
    {
        if (!GetReady())
            return;
        auto const rounds = Server.Db().Select("SELECT RoundId FROM GameRounds JOIN Games ON Id = GameId WHERE "
                                               "CreatorId = ? ORDER BY RoundId DESC LIMIT 4",
            Shell::SignedInUserId());
        Tell("open own round");
        if (rounds.empty())
            return;
        Follow("/landingpage");
        auto const opening =
            GameManager::OpenGame(AnyOf(rounds).Text("RoundId"), GameSession::GameIdType::Round, {}, false);
        // Completion is all that is required. A result that was cancelled is accepted, but opening
        // must not hang.
        REQUIRE(WaitUntil([&] { return opening.IsCompleted(); })); // Cancelled if the last tap opens another page.
    }

    // ---- The server

    void Reconnect()
    {
        _isInTrouble = false;
        Server.Release();
        // Has to follow the release, and is repeated on every reconnection, so the tiles stay cut
        // off even when the network is well.
        Server.Disconnect("GET static/tiles/*/*/*/*"); // Drawing them would take most of the time.
    }

    void SwitchNetwork()
    {
        int const kind = Below(6);
        // Trouble is always ended before another kind begins, so a switch alternates between good
        // and bad. Of the bad turns, one in six delays answers, one in six makes the server fail
        // and the rest cut it off.
        if (std::exchange(_isInTrouble, true)) {
            Tell("online");
            Reconnect();
        } else if (kind == 0) {
            Tell("answers are late");
            Server.Hold();
        } else if (kind == 1) {
            Tell("the server fails");
            Server.Fail();
        } else {
            Tell("offline");
            Server.Disconnect();
        }
    }

    // The creator of the current game if the server has it, and still has the account.
    std::string FindCreator()
    {
        auto const email = Server.Db().SelectText(
            "SELECT Email FROM Games JOIN Users ON Users.Id = CreatorId WHERE Games.Id = ? AND Password IS NOT NULL",
            GameManager::Current()->Id());
        // Server.Send wants the name before the @. An empty result tells callers that nobody can
        // be asked about this game.
        return email.ends_with("@lark.example") ? email.substr(0, email.find('@')) : "";
    }

    Game::GameEventPtr ReadFromServer(std::string const& creator)
    {
        // Asks in the creator's name and not through the phone, so the reply shows what the server
        // has and not what the phone believes.
        auto const call = fmt::format("GET 3/game/{}?playedHoles=True", GameManager::Current()->Id());
        auto const game = Json::Read<Game::GameEventPtr>(Server.Send(creator, call)).Value();
        REQUIRE(game);
        Expect("The server's game", GameRules::FindFaults(*game));
        return game;
    }

    // The creator's other phone fills an empty place.
    void ScoreElsewhere()
    {
        Tell("score on another phone");
        auto const creator = FindCreator();
        if (creator.empty() || _answers == Answers::Garbled)
            return;
        auto const game = ReadFromServer(creator);
        if (game->PlayedHoles.empty() || game->IsCompleted || game->IsReadOnly)
            return;
        // Copies a score as a pattern, which keeps the round and the player valid, and then moves
        // it to a random hole. If that player has holes 1 to 3, a draw of 2 sends nothing, while 7
        // is sent. So no score is overwritten.
        auto score = *AnyOf(game->PlayedHoles);
        auto const round = game->GetRoundById(score.RoundId);
        auto const scores = game->GetHoleScoresByUserId(score.RoundId, score.UserId);
        score.HoleNumber = AnyOf(game->GetCourseByRoundId(score.RoundId)->Holes).HoleNumber;
        auto const isThere = [&](auto const& other) { return other->HoleNumber == score.HoleNumber; };
        if (round->IsCompleted != true && std::ranges::none_of(scores, isThere))
            Server.Send(
                creator, fmt::format("PATCH 3/game/{}/playedholes", game->Id()), "[" + Json::Write(score) + "]");
    }

    bool HasWayOn() { return !Shell::LoadingIndicator::IsVisible() && CanReachAnything(); }

    void CompareWithServer()
    {
        if (!GetReady())
            return;
        Tell("compare");
        Settle();
        REQUIRE_MESSAGE(WaitUntil([this] { return HasWayOn(); }), "The screen is stuck");
        // Kept from before the refresh, which may put another game in its place. The last
        // comparison is made only if this one is still current.
        auto const game = GameManager::Current();
        auto const creator = FindCreator();
        if (creator.empty() || _answers == Answers::Garbled)
            return;
        // First direction: what the phone holds as confirmed must be on the server, even before a
        // refresh could repair it.
        Expect("On the server", GameRules::FindScoresMissingIn(*ReadFromServer(creator), *game));
        auto const error = Await(GameManager::ForceRefreshCurrentGame());
        if (error && error->StatusCode != 403) // The user is shown a refusal.
            FAIL("The game can't be sent: ", error->ToString());
        // Second direction, after a refresh that succeeded. A game that still has marks is left
        // out, and the server is read anew, as the refresh may have sent something.
        if (!error && game == GameManager::Current()
            && !Services::Need<GameSession::GameService>().Sync.Hold(game)->Local()->HasMarks())
            Expect("On the phone", GameRules::FindScoresMissingIn(*game, *ReadFromServer(creator)));
    }

    // ---- The phone

    void LookAway()
    {
        Tell("look away");
        SetFocus(false);
        // The clock moves on by 0 to 119 seconds while the application is without focus, so it
        // returns to a later time.
        AdvanceClock(TimeSpan::FromSeconds(Below(120)));
        SetFocus(true);
    }

    void StartAgain()
    {
        Tell("restart");
        Restart();
    }

    void Leave()
    {
        Tell("sign out");
        SignOut();
    }

    Answers _answers;
    int _errand = 0; // For so many more actions it mostly takes the ways on.
    int _detour = 0; // Random taps within an errand.
    // Counts on without end and is reduced to an index where it is used. It is raised before use,
    // so the first search starts at the second entry.
    size_t _lastWay = 0;
    // Set by SwitchNetwork and cleared by Reconnect. It must be true whenever answers are held,
    // failing or cut off, or the next switch would add trouble instead of ending it.
    bool _isInTrouble = false;
};

}

// For a long run: LARK_SEED=7 LARK_ACTIONS=5000. LARK_TEST_STEPS=1 prints every action.
TEST_CASE("A monkey breaks nothing")
{
    Monkey(unsigned(Hands::Setting("LARK_SEED", 1)), Monkey::Answers::True).Act(Hands::Setting("LARK_ACTIONS", 300));
}

TEST_CASE("Garbled answers to whatever a monkey sends break nothing")
{
    // Only half as many actions by default as with true answers.
    Monkey(unsigned(Hands::Setting("LARK_SEED", 1)), Monkey::Answers::Garbled).Act(Hands::Setting("LARK_ACTIONS", 150));
}

/*
 * Checks how edits of an event with two sides reach the server when answers are late, lost or
 * refused. The fixture signs Nora in and leaves the event stored on both ends. An edit of Event()
 * turns into a request when Mobile.Settle() runs the frames, and stays in Net.Transfers until the
 * test answers or loses it. That lets a test act between an edit and its confirmation, and
 * NameOnServer then shows what has arrived.
 */
#include "Lark/GameSession/Services/RvBService.h"

#include <doctest/doctest.h>

#include "Lark/Api/Session.h"
#include "Lark/GameSession/Phones.h"
#include "Lark/GameSession/TestGame.h"

using namespace Lark;
using namespace Lark::GameSession;
using namespace Lark::Testing;
using Game::GameFixture;

namespace {

constexpr int64_t Nora = 1001;
constexpr int64_t Henrik = 1002;

// Nora has made an event in which she plays for the left side and Henrik for the right.
struct EventTest {
    // The order of these members matters: the phone needs the network, and the service is taken
    // from the phone. After a restart the service has to be asked for again through
    // Mobile.Games().
    Network Net;
    Phone Mobile{Net, "rvb"};
    RvBService& Service = Mobile.Games().RvBService;

    EventTest()
    {
        Mobile.SignIn(Nora);
        auto const event =
            std::make_shared<Game::SuperGameEvent>(Device::IdGenerator::Next(), "Cup", Nora, DateTime(2999, 6, 1));
        event->TournamentType = "rvb";
        // The order decides the sides: Nora's comes first and is the left one, Henrik's is the
        // right.
        for (int64_t const userId : {Nora, Henrik}) {
            auto const side = std::make_shared<Game::SuperTeam>();
            side->Id = Device::IdGenerator::Next();
            event->SuperTeams.push_back(side);
            event->AddPlayer(GameFixture::MakePlayer(userId), side, /*ignoreEvent=*/true);
        }
        Service.SyncSuperGame(event);
        // The server has stored the event, but the phone takes it for failed. The second sync must
        // find that same event, so the highest id may not change.
        LoseAnswer();
        auto const madeId = Net.Db().SelectInt("SELECT max(Id) FROM Games");
        REQUIRE_FALSE(Await(Service.SyncSuperGame(event)));
        REQUIRE(Event()->Id() == madeId);
    }

    Game::SuperGameEventPtr Event() const { return Service.CurrentSuperGameEvent(); }
    std::string NameOnServer(int64_t id) { return Net.ReadGame(id)->Name(); }

    template<typename T>
    T Await(Task<T> const& task)
    {
        // Answers everything under way, not just what the task waits for, so it doesn't suit a
        // test that needs to hold a request back.
        Net.AnswerAll();
        REQUIRE(task.IsCompleted());
        return task.Value();
    }
    void LoseAnswer()
    {
        // The request arrives first, so the server has done the work of which the phone hears only
        // an error. At least one transfer must be under way.
        Net.Arrive(*Net.Transfers.front());
        Net.Lose(Net.Transfers.front());
    }
};

}

TEST_CASE_FIXTURE(EventTest, "An edit made while the event is on its way is kept and sent next")
{
    Event()->SetName("Spring Cup");
    Mobile.Settle();
    Event()->SetName("Summer Cup");
    Mobile.Settle();
    // The second edit waits for the first request to end instead of starting another beside it.
    REQUIRE(Net.Transfers.size() == 1);

    Net.Answer(Net.Transfers.front());
    // The answer to the first request carries the older name, which must not replace the newer
    // edit.
    CHECK(Event()->Name() == "Summer Cup");
    Net.AnswerAll();
    CHECK(NameOnServer(Event()->Id()) == "Summer Cup");
}

TEST_CASE_FIXTURE(EventTest, "Under a limiter the edits of a frame are announced once and not sent")
{
    int changes = 0;
    auto const listener = Service.OnSuperGameChanged.Add([&](auto const&) { ++changes; });
    // Held until the test ends, so the limiter is in force for both edits and the frames after
    // them.
    auto const limiter = Service.RegisterAutoSyncLimiter();
    Event()->SetName("Spring Cup");
    Event()->SetDescription("At nine");
    Mobile.Settle();
    CHECK(changes == 1);
    // The result is there without any answer from the network and is the very same object, so the
    // edited event comes from the cache.
    CHECK(Service.LoadSuperEvent(Event()->Id(), Event()->ConfigVersion).Value().Value() == Event());
    CHECK(Net.Transfers.empty());
}

TEST_CASE_FIXTURE(EventTest, "After Clear no answer comes back into the cache, but a last edit is still sent")
{
    // Kept now, because after Clear the current event is an empty one with id 0.
    auto const id = Event()->Id();
    auto const refreshing = Service.Refresh(/*forceSync=*/false);
    // Not settled before Clear, so the edit hasn't become a request yet and Clear has to see to
    // it.
    Event()->SetName("Spring Cup");
    Service.Clear();
    Mobile.Settle();
    CHECK_FALSE(Await(refreshing));
    CHECK(Event()->Id() == 0);
    CHECK(NameOnServer(id) == "Spring Cup");
}

TEST_CASE_FIXTURE(EventTest, "An unsent edit of an event outlives the program, and is sent once")
{
    auto const id = Event()->Id();
    Event()->SetName("Spring Cup");
    Mobile.Settle();
    Mobile.Restart();
    Mobile.Settle();
    REQUIRE(Net.Transfers.size() == 1);
    Net.Lose(Net.Transfers.front());
    Mobile.Settle();
    Mobile.Restart();
    Mobile.Settle();
    // Neither the request cut off by the restart nor the lost one has reached the server, so the
    // edit lives in the phone's storage alone.
    REQUIRE(NameOnServer(id) == "Cup");

    Net.AnswerAll();
    CHECK(NameOnServer(id) == "Spring Cup");
    // Sending a stored edit must not make its event the current one.
    CHECK(Mobile.Games().RvBService.CurrentSuperGameEvent()->Id() == 0);

    Mobile.Restart();
    Mobile.Settle();
    CHECK(Net.Transfers.empty());
}

TEST_CASE_FIXTURE(EventTest, "Only a refusal drops unsent edits, and that of a deleted event isn't told")
{
    struct Case {
        int Status;
        char const* ContentType; // A page comes from the club's Wi-Fi, not from the server.
        bool IsKept = false;
        bool IsTold = false;
    };
    constexpr char Page[] = "text/html";
    constexpr char Answer[] = "application/json";
    // The same 403 keeps the edits when it comes with a page, and drops them when it comes as
    // JSON. A 401 or 429 is no verdict on the edit, so it stays; a 404 drops it silently.
    Case const cases[] = {{.Status = 200, .ContentType = Page, .IsKept = true},
        {.Status = 403, .ContentType = Page, .IsKept = true}, {.Status = 401, .ContentType = Answer, .IsKept = true},
        {.Status = 429, .ContentType = Answer, .IsKept = true}, {.Status = 403, .ContentType = Answer, .IsTold = true},
        {.Status = 404, .ContentType = Answer}};
    auto const id = std::to_string(Event()->Id());
    for (auto const& [status, contentType, isKept, isTold] : cases) {
        CAPTURE(status);
        REQUIRE_FALSE(Await(Service.Load(id)).HasError());
        auto const name = Event()->Name();
        Event()->SetName(name + "!");
        Mobile.Settle();
        // The direct attempt has to fail first, so that the edit counts as unsent and SendUnsent
        // starts the one request to be answered below.
        Net.Lose(Net.Transfers.front());

        bool wasTold = false;
        auto const listener = Service.OnEditsNotSent.Add([&](auto const&) { wasTold = true; });
        Service.SendUnsent();
        REQUIRE(Net.Transfers.size() == 1);
        // With an answer already set, the transfer counts as handled and the server never sees the
        // request.
        Net.Transfers.front()->Answer = {.Status = status,
            .ContentType = contentType,
            .Body = std::string_view(contentType) == Page ? "<p>Sign in</p>"
                                                          : R"({"Error": {"Code": 400, "Message": "No"}})"};
        Net.AnswerAll();
        CHECK(Service.HasUnsentEdits() == isKept);
        CHECK(wasTold == isTold);
        if (isTold) { // The page shows again what the server has.
            Mobile.Settle();
            Net.AnswerAll();
            CHECK(Event()->Name() == name);
        }
    }
}

TEST_CASE_FIXTURE(EventTest, "Edits wait for their owner: the next golfer neither sends them nor hears of them")
{
    auto const id = Event()->Id();
    for (auto const* name : {"Spring Cup", "Summer Cup"}) {
        Event()->SetName(name);
        Mobile.Settle();
    }
    bool wasTold = false;
    auto const listener = Service.OnEditsNotSent.Add([&](auto const&) { wasTold = true; });
    auto const changeTo = [&](int64_t userId) {
        Mobile.Session().Clear();
        Mobile.SignIn(userId);
        Mobile.Settle();
    };
    changeTo(Henrik);
    // This is Nora's request, begun before the change. Once it is lost nothing may be under way,
    // or Henrik's session would be sending her edits.
    Net.Lose(Net.Transfers.front());
    CHECK(Net.Transfers.empty());
    CHECK_FALSE(wasTold);

    changeTo(Nora);
    Net.AnswerAll();
    CHECK(NameOnServer(id) == "Summer Cup");
}

TEST_CASE_FIXTURE(EventTest, "A round is added once, and its match counts for the winner's side")
{
    auto const draft = MakeTestGame(Nora);
    auto const round = draft->Rounds.front();
    draft->SetIsConfigured(true);
    draft->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, 23);
    draft->AddPlayer(round, GameFixture::MakePlayer(Henrik), draft->Groups.front(), -10.0, nullptr, 0,
        /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, 0);
    round->PrimaryConfig.UseHandicaps = false;
    Service.AddChild(Event()->Id(), draft);
    // The round exists on the server, but the draft still looks unsent. Adding it again must
    // return that round; adding the returned game is an error.
    LoseAnswer();
    auto const game = Await(Service.AddChild(Event()->Id(), draft)).Value();
    REQUIRE(game);
    CHECK(Await(Service.AddChild(Event()->Id(), game)).Error() == Error::InvalidGame());

    GameManager::Load(game);
    GameManager::SetIsEditing(true);
    auto const playHoles = [&](int first, int last) {
        for (int hole = first; hole <= last; ++hole) {
            // Henrik wins every hole by a stroke, so he is 2 up after two holes, which is a lead
            // but no point yet.
            EnterScore(*game, Nora, hole, 5);
            EnterScore(*game, Henrik, hole, 4);
        }
        Mobile.Settle();
        Net.AnswerAll();
        return Await(Service.GetSuperEventResults(Event()->Id())).Value();
    };
    auto const early = playHoles(1, 2);
    CHECK(Event()->Children.size() == 1); // Fetched because the game has named a newer version of it.
    REQUIRE(early.IsValid());
    CHECK(early.GetRightResult().ProjectedScore == 1);
    CHECK(early.GetRightResult().Score == 0);

    // On eighteen holes he is 10 up with 8 to play after the tenth, so the match is decided and
    // the projected point becomes a real one.
    auto const decided = playHoles(3, 10).GetRoundResult(GameManager::CurrentRoundId());
    CHECK(decided.GetLeftResult().Score == 0);
    CHECK(decided.GetRightResult().Score == 1);
}

TEST_CASE("Points are written to the nearest half")
{
    // Exact quarters go to the even number of halves: 2.25 is 4.5 halves and becomes 4, or "2",
    // while 2.75 is 5.5 halves and becomes 6, or "3".
    std::pair<double, std::string> const cases[] = {
        {2, "2"}, {2.5, "2½"}, {0.5, "½"}, {1.3, "1½"}, {1.2, "1"}, {2.25, "2"}, {2.75, "3"}, {-1.5, "-1"}};
    for (auto const& [points, text] : cases)
        CHECK(RvBScore{.Score = points}.GetScoreString() == text);
}

/*
 * Checks the challenges service without its screens: fetching and keeping the list, joining,
 * leaving, marking as seen, promoting and signing out. Fetch, Join, Leave and the calls that mark
 * as seen give back an error if there is one, so CHECK_FALSE around them means success. Their
 * effect is then read from the service's stored challenges or from the server's count of requests.
 */
#include "Core/MainLoop.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/AppTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using MainLoop::RunUntilEnd;
using namespace Lark::Achievements;

namespace {

struct ChallengesTest : Testing::AppTest {
    static ChallengesAPI& Api() { return Services::Need<ChallengesAPI>(); }
    static ChallengePtr Named(std::string_view name)
    {
        for (auto const& [id, challenge] : Api().Challenges()) {
            if (challenge->Name == name)
                return challenge;
        }
        // Ends the test, so the return below is never reached.
        FAIL("No challenge " << name);
        return nullptr;
    }
    // Gives each name with a semicolon after it, so "Birdie hunt;" means that one alone.
    static std::string Names(ChallengeList const& challenges)
    {
        std::string names;
        for (auto const& challenge : challenges)
            names += challenge->Name + ";";
        return names;
    }
    int64_t UserId = SignIn();
};

}

TEST_CASE_FIXTURE(ChallengesTest, "A failed list of challenges is an error, isn't cached, and leaves the stored ones")
{
    CHECK_FALSE(RunUntilEnd(Api().Fetch()));
    // The one request is that of the sign-in; this Fetch was served from the kept list.
    CHECK(Server.Count("GET challenges") == 1);
    std::vector<std::size_t> loaded;
    auto const listener = Api().OnChallengesLoaded.Add([&](auto const& all) { loaded.push_back(all.size()); });

    Server.Fail("GET challenges");
    CHECK(RunUntilEnd(Api().Fetch(/*forceRefresh=*/true)));
    Server.Replace("GET challenges", "[]");
    CHECK_FALSE(RunUntilEnd(Api().Fetch()));
    // The failed refresh still reports the seven stored challenges. It isn't kept as a result, so
    // the next Fetch asks again without being forced and reports the empty list.
    CHECK(loaded == std::vector<std::size_t>{7, 0});
}

TEST_CASE_FIXTURE(ChallengesTest, "Joining, leaving and seeing show at once, and only when the server has agreed")
{
    auto const hunt = Named("Birdie hunt");
    Server.Fail("subscription");
    CHECK(RunUntilEnd(Api().Join(hunt)));
    CHECK_FALSE(hunt->HasJoined);
    Server.Restore();
    CHECK_FALSE(RunUntilEnd(Api().Join(hunt)));
    CHECK(Named("Birdie hunt")->HasJoined);
    CHECK(RunUntilEnd(Api().Get(hunt->Id, /*forceRefresh=*/true)).Value()->ParticipantCount
        == hunt->ParticipantCount + 1);
    CHECK_FALSE(RunUntilEnd(Api().Leave(UserId, hunt)));
    CHECK_FALSE(RunUntilEnd(Api().Get(hunt->Id, /*forceRefresh=*/true)).Value()->HasJoined);

    CHECK_FALSE(RunUntilEnd(Api().MarkAllAsSeen()));
    CHECK_FALSE(RunUntilEnd(Api().Fetch(/*forceRefresh=*/true)));
    CHECK_FALSE(RunUntilEnd(Api().MarkAllAsSeen()));
    // The second call found nothing unseen in the fresh list and sent no request.
    CHECK(Server.Count("seen") == 1);

    CHECK(Names(RunUntilEnd(Api().CheckCompleted(UserId)).Value()).find("Change of scenery") != std::string::npos);
    CHECK(RunUntilEnd(Api().CheckCompleted(UserId)).Value().empty());

    CHECK(RunUntilEnd(Api().Get("../ads")).HasError());
    // The slash is escaped, so the id stays one part of the path.
    CHECK(Server.Last("GET challenge/*").Path.ends_with("challenge/..%2Fads"));
}

TEST_CASE_FIXTURE(ChallengesTest, "A challenge is marked as seen once the server has agreed, and only once")
{
    auto const hunt = Named("Birdie hunt");
    Server.Fail("seen");
    CHECK(RunUntilEnd(Api().MarkAsSeen(hunt)));
    CHECK_FALSE(hunt->HasSeen);
    Server.Restore();

    CHECK_FALSE(RunUntilEnd(Api().Fetch(/*forceRefresh=*/true))); // Replaces the stored challenge.
    // hunt is now the replaced object; marking goes by its challenge, and shows on the stored one.
    CHECK_FALSE(RunUntilEnd(Api().MarkAsSeen(hunt)));
    CHECK(Named("Birdie hunt")->HasSeen);
    auto const requests = Server.Count("seen");
    CHECK_FALSE(RunUntilEnd(Api().MarkAsSeen(hunt)));
    CHECK(Server.Count("seen") == requests);

    CHECK_FALSE(RunUntilEnd(Api().Fetch(/*forceRefresh=*/true)));
    CHECK(Named("Birdie hunt")->HasSeen);
    CHECK_FALSE(Named("Members' birdies")->HasSeen);
}

TEST_CASE_FIXTURE(
    ChallengesTest, "A challenge is promoted once in two weeks, also across a restart, and again even if hidden")
{
    // Handing out a promotion also records it, which is why it is gone after the restart.
    CHECK(Names(Api().GetPromos()) == "Birdie hunt;");
    Server.Fail("GET challenges");
    Restart();
    Settle();
    CHECK(Api().GetPromos().empty());
    CHECK(Api().Challenges().size() == 7);

    Server.Restore();
    AdvanceClock(TimeSpan::FromDays(14));
    CHECK_FALSE(RunUntilEnd(Api().Fetch(/*forceRefresh=*/true)));
    // Set after the fetch, which would have replaced the object.
    Named("Birdie hunt")->IsHidden = true;
    CHECK(Names(Api().GetPromos()) == "Birdie hunt;");
}

TEST_CASE_FIXTURE(ChallengesTest, "Neither challenges nor a late list outlive the sign-out")
{
    Server.Hold("GET challenges");
    Api().ForceRefresh();
    // Lets the request go out before the sign-out, so that its reply comes too late.
    Step();
    SignOut();
    Server.Release("GET challenges");
    Settle();
    CHECK(Api().Challenges().empty());
}

TEST_CASE_FIXTURE(ChallengesTest, "The test scene logs the world's challenges by each filter")
{
    Stage::Templates::Instantiate("Scenes/ChallengeAPITests", Canvas());
    Tap("Log each filter");
    CHECK(HasLogged("NOT JOINED 2"));
    CHECK(HasLogged("NOT ACTIVE 1"));
}

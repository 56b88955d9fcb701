// What the whole application does with links, answers and languages from outside.

#include <doctest/doctest.h>

#include "Core/DateTime.h"
#include "Device/SystemInfo.h"
#include "Lark/AppTest.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Stage/Resources.h"

using namespace Lark;
using Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "The query of a link reaches no log")
{
    SignIn();
    // The first text is a link that Lark knows and the second is not, so opening a page and
    // turning a text down are both covered.
    for (auto const link : {"corvelapp://notifications?token=SECRET", "no link?token=SECRET"}) {
        Open(link);
        Settle();
    }
    CHECK(OpenRoute() == "/notifications");
    CHECK(!HasLogged("SECRET"));
    auto const log = Stage::Resources::Read(Services::Need<AppConfig>().CachingSettings.DataPath("developer.log"));
    // Finding the link without its query shows that the file was written and read. Without this,
    // an empty log would pass the next check too.
    CHECK(log.find("corvelapp://notifications") != std::string::npos);
    CHECK(log.find("SECRET") == std::string::npos);
}

TEST_CASE_FIXTURE(AppTest, "A link opens no template")
{
    SignIn();
    Open("corvelapp://template/UI.Developers.Specimen");
    Settle();
    CHECK(OpenRoute() == "/landingpage");
    // By its route inside Lark the same template does leave the landing page. So the name is
    // right, and it was the link that was refused.
    Open("/template/UI/Developers/Specimen");
    CHECK(OpenRoute() != "/landingpage");
}

TEST_CASE_FIXTURE(AppTest, "A successful answer that holds no session signs nobody out")
{
    SignIn();
    // Replaced after signing in, so that it is the restart that meets an answer without a session.
    // The count below proves that the question was asked at all.
    Server.Replace("GET sessioninfo", "{}");
    Restart();
    Settle();
    CHECK(Server.Count("GET sessioninfo") > 0);
    CHECK(IsSignedIn());
}

TEST_CASE_FIXTURE(AppTest, "A friend request that arrives while Lark runs can be accepted")
{
    auto const id = SignIn("amina.yusuf");
    Open("/notifications");
    Settle();
    // With no button here yet, the one awaited at the end has to come from the request sent in
    // between.
    REQUIRE(!FindNode("AcceptButton"));
    Server.Send("emil.thygesen", "POST 2/user/me/relationship/" + std::to_string(id) + "/request");
    AdvanceClock(TimeSpan::FromSeconds(11));
    Open("/landingpage");
    Settle();
    Open("/notifications");
    CHECK(WaitUntil([&] { return FindNode("AcceptButton") != nullptr; }));
}

TEST_CASE_FIXTURE(AppTest, "Notifications and the options of formats come in German")
{
    SUBCASE("chosen in Lark") { Server.ChangeUser("nora.lindqvist", R"({"Language":"de"})"); }
    SUBCASE("as the phone's language")
    {
        // The user's own language is left alone in this run, so the German has to come from the
        // phone.
        Phone<Device::SimulatedSystemInfo>().LanguageCode = "de";
        Restart();
        Wait(3);
    }
    SignIn();
    Open("/notifications");
    CHECK(Sees("folgt dir"));
    for (auto const english : {"follows you", "liked", "friend"})
        CHECK_MESSAGE(!Shows(english), Screen());
    auto const options = Game::GameFormatLocalizer().BuildGameFormatOptionsList(
        3, Game::GameFormatSettings::GetDefaultConfig(3), /*isEighteenHoles=*/true);
    CHECK_MESSAGE(options.find("Kartenstechen") != std::string::npos, options);
}

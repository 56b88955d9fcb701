/*
 * Runs the linking of golfers to their federations end to end, from login and handicap sync to
 * logout, against a test server. Cases that need a user sign in first, act through the shared
 * Manager or ProviderAPI, then check the client's state and often the server's view too. An empty
 * ErrorPtr means success, so CHECK_FALSE around such a call expects it to work and CHECK expects
 * an error. Server faults are set before the call they should hit and lifted afterwards, so the
 * order of steps matters.
 */
#include "Lark/AppTest.h"

#include <algorithm>

#include "Device/Links.h"
#include "Lark/Api/RequestWrapper.h"
#include "Lark/Api/Session.h"
#include "Lark/Handicaps/Services/GolfboxManager.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Languages.h"

using namespace Lark;
using namespace Lark::Handicaps;

namespace {

struct FederationTest : Testing::AppTest {
    WHSProviderManager& Manager = Services::Need<WHSService>().Manager;

    // Waits for the result before returning, so a temporary token passed by reference outlives the
    // login.
    ErrorPtr Login(IProviderAuthToken const& token, bool force = false) { return Await(Manager.Login(token, force)); }

    // Plays the golfer in the browser, and returns the token that the application gets.
    std::optional<GolfboxAuthToken> SignInInBrowser(int64_t countryId, std::string const& number)
    {
        std::optional<GolfboxAuthToken> token;
        // The callback writes to a local by reference, so it must run before this function
        // returns; Settle below gives it time. The token stays empty when the login is cancelled.
        Services::Need<GolfboxManager>().ShowLogin(countryId, [&](auto const& given) { token = given; }, false);
        // ShowLogin must come first, because the form is posted to the link it opened last.
        Api::RequestWrapper form(
            Phone<Device::SimulatedLinks>().Opened.back(), Device::HTTPMethod::POST, APILogging::Error);
        auto const page = Await(form.SetField("number", number).SetField("password", Server.Password()).Send());
        REQUIRE(!page.HasError());
        auto const& html = page.Value()->Body;
        auto const start = html.find("corvelapp://");
        Open(html.substr(start, html.find('"', start) - start));
        Settle();
        return token;
    }
};

}

TEST_CASE_FIXTURE(FederationTest, "A linked golfer finds the federation's data, and the next golfer nothing of it")
{
    SignIn();
    CHECK_FALSE(Await(Manager.UpdateAllData()));
    REQUIRE(Manager.IsReady());
    CHECK(Manager.Current()->Membership->Name == "Nora Lindqvist");
    CHECK(Manager.Current()->Membership->Gender == Gender::female);
    CHECK(Manager.HcpFloat() == Shell::SignedInUser()->Hcp);
    CHECK(Server.Count("GET hcp") == 1);
    auto const& history = Manager.RoundHistory();
    REQUIRE(history.size() > 20);
    CHECK(history.front().HCPNew == Manager.HcpFloat());
    // The World Handicap System counts the best 8 of the latest 20 rounds, so the history must be
    // longer than 20 to show that older ones are left out.
    CHECK(std::ranges::count_if(history, &WHSRound::IsUsedInCalculation) == 8);
    CHECK(!Await(Manager.GetClubs()).Value().empty());

    SignOut();
    CHECK(Manager.ProviderType() == WHSProvider::Lark);
    CHECK_FALSE(ProviderAPI::IsReady());
    SignIn("henrik.sandell");
    // The provider type is known before any link exists, so it says nothing about being logged in.
    CHECK(Manager.ProviderType() == WHSProvider::SGF);
    CHECK_FALSE(Manager.IsLoggedIn());
    CHECK(Manager.Hcp() == "-");
    // Bypasses the manager to show that the server itself refuses another golfer's membership.
    auto const foreign =
        Await(WHSProviderAPI(Services::Need<Api::ISession>()).Membership("881009-014", WHSProvider::SGF));
    CHECK(foreign.Error()->StatusCode == 403);
}

TEST_CASE_FIXTURE(
    FederationTest, "An account that has been unlinked stays so when an older list of accounts comes late")
{
    SignIn();
    REQUIRE(!Await(ProviderAPI::SyncLinkedAccounts()).HasError());
    REQUIRE(ProviderAPI::GetLinkedProvider(WHSProvider::SGF));
    Server.Hold("GET linkedaccounts");
    auto const early = ProviderAPI::SyncLinkedAccounts();
    // Lets the list request get under way before the unlink, so that its held answer arrives last.
    Step(2);
    CHECK_FALSE(Await(ProviderAPI::Unlink("SGF")));
    Server.Release();
    CHECK(!Await(early).HasError());
    CHECK_FALSE(ProviderAPI::GetLinkedProvider(WHSProvider::SGF));
}

TEST_CASE_FIXTURE(FederationTest, "Logins with a password say what is wrong")
{
    auto const password = Server.Password();
    SignIn("aino.korpela");
    CHECK(Login(FGUAuthToken("fi-12-1177", "")) == Error::InvalidParameters());
    auto const wrong = Login(FGUAuthToken("fi-12-1177", "not-the-password"));
    CHECK(wrong == Error::WHSInvalidCredentials());
    CHECK(wrong->Actor == "uhs");
    CHECK(Login(FGUAuthToken("fi-31-0925", password)) == Error::WHSUserInactive());
    CHECK(Login(FGUAuthToken("fi-44-2061", password)) == Error::WHSConnectionError());
    CHECK(Login(FGUAuthToken("fi-12-3480", password)) == Error::ProviderAlreadyLinked());
    // Force moves the link from the other user, whose own list is then empty.
    CHECK_FALSE(Login(FGUAuthToken("fi-12-3480", password), /*force=*/true));
    CHECK(Manager.IsReady());
    CHECK(Server.Send("mikko.rantanen", "GET 2/user/me/linkedaccounts") == "[]");
    CHECK(Login(FGUAuthToken("fi-12-1177", password)) == Error::DuplicateAction());
    CHECK_FALSE(HasLogged("not-the-password"));

    // A failed delete must leave the golfer logged in, since the link still exists on the server.
    Server.Fail("DELETE linkedaccount/uhs");
    CHECK(Await(Manager.Logout()));
    CHECK(Manager.IsLoggedIn());
    Server.Restore();
    CHECK_FALSE(Await(Manager.Logout()));
    CHECK_FALSE(Manager.IsLoggedIn());
    CHECK(Server.Send("aino.korpela", "GET 2/user/me/linkedaccounts").find("uhs") == std::string::npos);
}

TEST_CASE_FIXTURE(FederationTest, "A beginner links without a handicap, and keeps her own")
{
    SignIn("elsa.norrman");
    CHECK_FALSE(Login(SGFAuthToken("010901-021", Server.Password())));
    CHECK(Manager.IsReady());
    CHECK(Manager.Hcp() == "-");
    // Without a federation handicap there is nothing to sync, which is no error and leaves the
    // profile's value alone.
    CHECK_FALSE(Await(Manager.TrySyncHcpWithProvider()));
    CHECK(Shell::SignedInUser()->Hcp == -31);
    CHECK_FALSE(Manager.IsHcpOfficial()); // So that she can change it.
}

TEST_CASE_FIXTURE(FederationTest, "A typed federation number is checked as one segment of the path")
{
    SignIn("marta.quintanar");
    CHECK(Await(Manager.CheckIfUserAvailable("CM01204417")) == Error::ProviderAlreadyLinked());
    // Unescaped, the slash would start a new segment and the question mark a query, so the lookup
    // could hit the linked number above. Escaped, it is just another number that nobody has
    // linked.
    CHECK_FALSE(Await(Manager.CheckIfUserAvailable("CM01204417/mapping?")));
    CHECK_FALSE(Await(Manager.CheckIfUserAvailable("AM02781903")));
    CHECK_FALSE(Login(RFEGAuthToken("AM02781903")));
}

TEST_CASE_FIXTURE(FederationTest, "The federation's handicap enters the profile only when it could be saved")
{
    SignIn("henrik.sandell");
    std::vector<float> announced;
    // Set before the login, so that an announcement made too early would also fail the check for
    // an empty list.
    Manager.OnHcpSyncCompleted = [&](float oldHcp, float newHcp) { announced = {oldHcp, newHcp}; };
    REQUIRE_FALSE(Login(SGFAuthToken("821212-003", Server.Password())));
    float const own = Shell::SignedInUser()->Hcp;
    // With equal handicaps the checks below could not tell a sync from none.
    REQUIRE(Manager.HcpFloat() != own);

    Server.Disconnect("PATCH user/*");
    CHECK(Await(Manager.TrySyncHcpWithProvider()));
    CHECK(Shell::SignedInUser()->Hcp == own);
    CHECK(announced.empty());

    Server.Restore();
    CHECK_FALSE(Await(Manager.TrySyncHcpWithProvider()));
    CHECK(announced == std::vector{own, *Manager.HcpFloat()});
    CHECK(Shell::SignedInUser()->Hcp == Manager.HcpFloat());
}

TEST_CASE_FIXTURE(FederationTest, "An expired Danish login is unlinked, and made again in the browser")
{
    SignIn("soren.kjaersgaard");
    RefreshUser();
    // The unlinking runs in the background after the refresh, so both the server's count and the
    // client's state are awaited.
    REQUIRE(WaitUntil([&] { return Server.Count("DELETE linkedaccount/dgu") == 1 && !Manager.IsLoggedIn(); }));

    CHECK_FALSE(SignInInBrowser(FederationCountry::Denmark, "no such member")); // The page's "Cancel".
    auto const token = SignInInBrowser(FederationCountry::Denmark, "52-0417");
    REQUIRE(token);
    CHECK(Phone<Device::SimulatedLinks>().Opened.back().ends_with("=DK&scope=get_player.information%20none%20union"));
    auto const fields = token->GetRequestFields();
    // Relies on the order of the request fields: code first, verifier second.
    auto const &code = fields[0].second, &verifier = fields[1].second;
    // A wrong verifier is refused without using up the code, as the next login with the same code
    // succeeds.
    CHECK(Login(GolfboxAuthToken(code, "stolen", GolfboxManager::RedirectUri, "")) == Error::WHSInvalidCredentials());
    CHECK_FALSE(Login(*token));
    CHECK(Manager.IsReady());
    CHECK(Server.Count("GET scores") == 0);

    REQUIRE_FALSE(Await(Manager.Logout()));
    CHECK(Login(*token) == Error::WHSInvalidCredentials()); // Used up.
    CHECK_FALSE(HasLogged(code));
    CHECK_FALSE(HasLogged(verifier));
}

TEST_CASE_FIXTURE(FederationTest, "Every text of the providers' configuration exists")
{
    auto const config = WHSProviderConfig::Load();
    for (auto const provider : {WHSProvider::UHS, WHSProvider::SGF}) {
        auto const& theme = config.GetTheme(provider);
        // A copy, because the theme is const and more terms are appended.
        auto terms = theme.RoundInfoRules;
        terms.insert(terms.end(),
            {theme.WhsInfoText, theme.RoundToggleTitleKey, theme.RoundToggleInfoKey, theme.RoundInfoTitleKey,
                theme.RoundInfoTextKey, theme.ScorecardSubmittedKey, config.GetDisabledTitleTerm(provider),
                config.GetDisabledContentTerm(provider)});
        for (auto const& term : terms)
            CHECK_MESSAGE(Texts::Languages::FindEnglish(term), term);
    }
}

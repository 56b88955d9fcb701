/*
 * Plays whole stories of a golfer through the real client code and the local server: signing in,
 * sharing, registering, providers and courses. Each test has a LocalApp of its own, but the server
 * and its accounts are common to all, so a test has to live with what others left there. A null
 * ErrorPtr stands for success, which is why so many checks negate the result of Run.
 */
#include <doctest/doctest.h>

#include "Core/MemberTable.h"
#include "Lark/Api/AppleService.h"
#include "Lark/Api/AssetAPI.h"
#include "Lark/Api/GoogleService.h"
#include "Lark/Api/LocalApp.h"
#include "Lark/Api/Pager.h"
#include "Lark/Api/ReportingAPI.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Courses/Services/ClubAPI.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Courses/Services/UserCoursesAPI.h"
#include "Lark/Media/Services/SharingService.h"

using namespace Lark;
using namespace Lark::Api;
using Lark::Testing::LocalApp;
using Lark::Testing::LocalServer;

namespace {

// Without an error, only a null wanted is the same. Otherwise CompareTo decides, since the two may
// be different objects.
bool IsSame(ErrorPtr const& error, ErrorPtr const& wanted) { return error ? error->CompareTo(wanted) : !wanted; }

}

TEST_CASE("A golfer signs in at the local server, changes the profile and signs out")
{
    LocalApp app;
    CHECK(IsSame(
        LocalApp::Run(app.Session->Login(LocalServer().KnownAccount(), "wrong")).Error(), Error::InvalidCredentials()));
    REQUIRE(!app.SignInAsKnown());
    auto const userId = app.Session->Data().UserId;
    // The stored login is still good here; the end of the test tries the same after a sign-out.
    CHECK(!LocalApp::Run(app.Session->TryAutoLogin()));

    auto const user = LocalApp::Run(app.Users.GetByID(userId)).Value();
    REQUIRE(user);
    CHECK(user->Email == LocalServer().KnownAccount());
    // Advertisements aren't for the golfer to decide.
    auto const changes = JsonValue::Object({{"Subtitle", "Søren's \"own\" line"}, {"HideAds", true}});
    // One patch carries a field the golfer may change and one that isn't. The call succeeds, the
    // first is taken and the second ignored. The quotes and the ø show that the text survives JSON
    // and UTF-8 both ways.
    auto const patched = LocalApp::Run(app.Users.Patch(userId, changes)).Value();
    REQUIRE(patched);
    CHECK(patched->Subtitle == "Søren's \"own\" line");
    CHECK(!patched->HideAds);
    CHECK(!LocalApp::Run(app.Users.GetExtrasByID(userId)).HasError());
    // Nobody has the id 999'999, so two ids give one user and no error.
    CHECK(LocalApp::Run(app.Users.GetByIDs({userId, 999'999}, true)).Value().size() == 1);

    // Copied before LogOut ends the session. Put back into storage, it plays a device that missed
    // the sign-out, and the server has to refuse it.
    auto const token = app.Session->Data().AccessToken;
    CHECK(!LocalApp::Run(app.Session->LogOut()));
    app.AppData->Set("LoginResponse", SessionData{.UserId = userId, .AccessToken = token});
    CHECK(LocalApp::Run(app.Session->TryAutoLogin()) == Error::InvalidSession()); // The token is worth nothing now.
}

TEST_CASE("The code of a shared link leads back to the link")
{
    using namespace Media::SharingService;
    LocalApp app;
    REQUIRE(!app.SignInAsKnown());
    // The key is sent empty; the one in the answer comes from the server and is what leads back to
    // the link.
    auto const shared = LocalApp::Run(
        APIRequest::Post("share", 2).SetBodyJSON(ShareObject{.Key = {}, .Deeplink = "profile/7"}).Do<ShareObject>());
    REQUIRE(!shared.HasError());
    CHECK(LocalApp::Run(GetDecodedLink(shared.Value().Key)).Value().Deeplink == "profile/7");
    // The slash must not split the key into two parts of a path, and an unknown key is an error
    // rather than an empty link.
    CHECK(LocalApp::Run(GetDecodedLink("un/known")).HasError());
}

TEST_CASE("A new golfer registers, chooses another password and deletes the account")
{
    LocalApp app;
    // The handicap goes out as text and comes back as a number. -21.5 has an exact binary form, so
    // the comparison below needs no tolerance.
    RegistrationData const data{
        .Hcp = "-21.5", .CountryId = 58, .Gender = Gender::female, .Birthday = DateTime(1991, 6, 1)};
    // Unescaped in a query or a form, the ampersand would cut the address off after "new".
    CHECK(!LocalApp::Run(app.Users.ValidateEmail("new&golfer@lark.example", true)));
    auto const registered =
        LocalApp::Run(app.Session->Register("first-secret", "Ida", "Holm", "new&golfer@lark.example", data));
    // doctest builds the message only when the check fails, so a null registered isn't
    // dereferenced.
    REQUIRE_MESSAGE(!registered, registered->ToString());
    auto const userId = app.Session->Data().UserId;
    CHECK(app.Session->Data().IsNewUser);
    auto const user = LocalApp::Run(app.Users.GetByID(userId)).Value();
    CHECK(user->FullName() == "Ida Holm");
    CHECK(user->Hcp == -21.5f);
    CHECK(user->Gender == Gender::female);

    // A wrong present password changes nothing, as the next call still succeeds with the first
    // one. After that the first password is refused and the second accepted.
    CHECK(LocalApp::Run(app.Session->ChangePassword("wrong", "second-secret")));
    CHECK(!LocalApp::Run(app.Session->ChangePassword("first-secret", "second-secret")));
    CHECK(LocalApp::Run(app.Session->Login("new&golfer@lark.example", "first-secret")).HasError());
    CHECK(!LocalApp::Run(app.Session->Login("new&golfer@lark.example", "second-secret")).HasError());
    CHECK(!LocalApp::Run(app.Users.Delete(userId)));
    // Delete ends the account at the server, and Clear then empties the session here. The last
    // login has the right password and fails because the account is gone.
    app.Session->Clear();
    CHECK(LocalApp::Run(app.Session->Login("new&golfer@lark.example", "second-secret")).HasError());
}

TEST_CASE("Signing in through a provider can go every way")
{
    LocalApp app;
    auto const google = GoogleServiceFactory::Create();
    AppleService apple;
    // The same table serves both providers. If the provider fails, the server isn't asked, so
    // Server stays null in that case.
    struct Case {
        char const* Identity;
        ErrorPtr Google; // Of the provider, then of the server.
        ErrorPtr Server;
    };
    // The provider knows robin but the server has no golfer for that identity, which gives a 404.
    // For henrik the server's error is AppleEmailTaken through either provider.
    auto const unknown = Error::Make("", 404, -1, 404);
    for (auto const& [identity, googleError, serverError] : {
             Case{"nora", nullptr, nullptr},
             Case{"robin", nullptr, unknown},
             Case{"henrik", nullptr, Error::AppleEmailTaken()},
             Case{"nobody", Error::GoogleSignInCanceled(), nullptr},
         }) {
        CAPTURE(identity);
        Device::Preferences::Get().SetString("identity-google", identity);
        Device::Preferences::Get().SetString("identity-apple", identity);

        // SignIn reports through callbacks, and the TaskSource makes a task of them that the main
        // loop can wait for. Both callbacks have to complete it, or Run would wait without end.
        // They write to locals of this round, so the wait must come before the round ends.
        TaskSource<> googleEnd;
        GoogleSignInInfo info;
        ErrorPtr error;
        google->SignIn(
            [&](GoogleSignInInfo const& newInfo) {
                info = newInfo;
                googleEnd.SetCompleted();
            },
            [&](ErrorPtr newError) {
                error = newError;
                googleEnd.SetCompleted();
            });
        LocalApp::Run(googleEnd.GetTask());
        CHECK(IsSame(error, googleError));
        CHECK(info.IsValid() == !googleError);
        if (!googleError) {
            SessionProvider const provider{"google",
                {{"user", info.UserId}, {"firstName", info.GivenName}, {"lastName", info.FamilyName},
                    {"email", info.Email}, {"token", info.IdToken}, {"platform", info.Platform}}};
            auto const result = LocalApp::Run(app.Session->Login(provider));
            CHECK(IsSame(result.Error(), serverError));
        }

        TaskSource<> appleEnd;
        std::optional<AppleAuthCredential> credential;
        apple.Auth.Login([&](std::optional<AppleAuthCredential> const& newCredential) {
            credential = newCredential;
            appleEnd.SetCompleted();
        });
        LocalApp::Run(appleEnd.GetTask());
        // Apple's side gives no error, only an empty optional, so "nobody" is recognised by the
        // missing credential.
        CHECK(credential.has_value() == !googleError);
        if (credential) {
            // The stored copy has no authorization code, so the login below has to take it from
            // the credential that the callback received.
            CHECK(apple.Auth.Credentials()->AuthorizationCode.Data.empty()); // It outlives a sign-out.
            SessionProvider const provider{
                "apple", {{"user", credential->User}, {"token", credential->AuthorizationCode.Data}}};
            auto const result = LocalApp::Run(app.Session->Login(provider));
            CHECK(IsSame(result.Error(), serverError));
        }
    }
}

TEST_CASE("The local server's courses, clubs and countries go together, and it remembers a wish")
{
    using namespace Courses;
    LocalApp app;
    AppConfig config;
    config.CachingSettings.DataFolder = app.Folder.Path;
    auto const courses =
        std::make_shared<CourseAPI>(config, 15, 100, TimeSpan::FromMinutes(5), TimeSpan::FromSeconds(30));
    courses->StartService();
    CountryAPI countries(*app.AppData, TimeSpan::FromMilliseconds(500));
    // Both lists arrive while the main loop runs. The next lines take the last course and look up
    // its country, so neither list may be empty by then.
    MainLoop::RunUntil([&] { return courses->GetCourseList().size() > 280 && !countries.CountryList().empty(); });
    auto const course = courses->GetCourseList().back();
    CHECK(course->IsValid());
    CHECK(countries.CountryById(course->CountryId)->CountryName == course->Country);
    // Name and country of a course have to lead to its club as the first hit.
    auto const clubs = LocalApp::Run(ClubAPI::Search(course->ClubName, std::to_string(course->CountryId), 200)).Value();
    REQUIRE(!clubs.empty());
    CHECK(clubs[0]->ClubId == course->ClubId);
    auto const club = LocalApp::Run(ClubAPI::ClubById(course->ClubId)).Value();
    REQUIRE(club);
    CHECK(!club->Courses->empty());
    auto const card = LocalApp::Run(courses->FetchById(course->CourseId)).Value()->Scorecard;
    REQUIRE(card);
    // Holes is text in the course: a card with 18 holes has to match "18".
    CHECK(std::to_string(card->Holes.size()) == course->Holes);

    REQUIRE(!app.SignInAsKnown());
    auto& services = Services::Initialize();
    // The fixture owns the session, so the deleter does nothing, and Dispose has to come before
    // app goes out of scope.
    services.Register<ISession, ISession>(std::shared_ptr<ISession>(app.Session.get(), [](auto) {}));
    services.Register(courses);
    // The state of UserCoursesAPI is shared by the whole program. It is reset here against earlier
    // tests and at the end for later ones.
    UserCoursesAPI::ResetAll();
    auto const userId = app.Session->Data().UserId;
    // The tagged courses are fetched after each change, so the server has its say before
    // IsTaggedWished is asked. Removing comes last and leaves the shared server without the wish.
    for (bool const isWished : {true, false}) {
        auto const change = isWished ? UserCoursesAPI::SetTag(course->CourseId, CourseTag::wished)
                                     : UserCoursesAPI::RemoveTag(course->CourseId, CourseTag::wished);
        CHECK(!LocalApp::Run(change));
        CHECK(!LocalApp::Run(UserCoursesAPI::FetchTaggedCourses(userId, true)).HasError());
        CHECK(UserCoursesAPI::IsTaggedWished(course->CourseId) == isWished);
    }
    CHECK(LocalApp::Run(UserCoursesAPI::FetchEclecticScorecard(userId, course->CourseId)).Value().size()
        == card->Holes.size());
    Services::Dispose();
    UserCoursesAPI::ResetAll();
}

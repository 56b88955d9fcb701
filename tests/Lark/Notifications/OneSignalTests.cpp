/*
 * Checks what OneSignalService tells its client as the session and the user change. Recorder
 * writes each call as a short word into Told, and Take returns and empties that text, so each
 * check sees only what came since the last. The service is built before the sign-in and is
 * prompted by RefreshUser and by clearing the session.
 */
#include "Lark/Notifications/Services/OneSignalService.h"

#include <stdexcept>
#include "Lark/AppTest.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Api/Session.h"
#include "Lark/Shell/CurrentUser.h"

using namespace Lark;
using namespace Lark::Notifications;
using Testing::AppTest;

namespace {

struct Told {
    std::string Text;
    bool IsBroken = false;

    void Add(std::string const& text)
    {
        // Throws before noting anything, so a failed call leaves no trace.
        if (IsBroken)
            throw std::runtime_error("broken");
        Text += text + " ";
    }
    std::string Take() { return std::exchange(Text, {}); }
};

struct Recorder final : OneSignalClient {
    explicit Recorder(Told& told) : All(told) {}
    void Initialize(OneSignalSettings const&) override { All.Add("start"); }
    void Login(std::string const& id) override { All.Add("in:" + id); }
    void Logout() override { All.Add("out"); }
    void AddEmail(std::string const& address) override { All.Add("+" + address); }
    void RemoveEmail(std::string const& address) override { All.Add("-" + address); }

    Told& All;
};

}

TEST_CASE_FIXTURE(AppTest, "The campaign service knows who is signed in, and hears again of what failed")
{
    Told told;
    told.IsBroken = true;
    AllowException("broken");
    auto& session = Services::Need<Api::ISession>();
    OneSignalService service(session, Services::Need<Shell::CurrentUser>(), Services::Need<Analytics::CrashReport>(),
        {}, std::make_unique<Recorder>(told));
    SignIn();
    CHECK(told.Take().empty());
    told.IsBroken = false;
    RefreshUser();
    // All three calls come again, as none got through during the sign-in.
    CHECK(told.Take() == "start in:1001_Local +nora.lindqvist@lark.example ");
    RefreshUser();
    CHECK(told.Take().empty()); // Nothing has changed.
    Server.ChangeUser("nora.lindqvist", R"({"Email":"b@lark.example"})");
    RefreshUser();
    CHECK(told.Take() == "-nora.lindqvist@lark.example +b@lark.example ");
    // Only the service forgets the address, so the next refresh adds it again.
    service.RemoveEmail("b@lark.example");
    CHECK(told.Take() == "-b@lark.example ");
    RefreshUser(); // The account is still there.
    CHECK(told.Take() == "+b@lark.example ");
    session.Clear();
    CHECK(told.Take() == "out ");
    // Nobody is signed in any more, so there is no second logout.
    session.Clear();
    CHECK(told.Take().empty());
}

#include "Lark/Notifications/Services/OneSignalService.h"

#include <doctest/doctest.h>

#include <stdexcept>

#include "Lark/Account/SignedInTest.h"

using namespace Lark;
using namespace Lark::Notifications;

namespace {

struct Told {
    std::string Text;
    bool IsBroken = false;

    void Add(std::string const& text)
    {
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

TEST_CASE_FIXTURE(Account::SignedInTest, "The campaign service knows who is signed in, and hears again of what failed")
{
    Told told;
    told.IsBroken = true;
    OneSignalService service(
        *Session, *Services::Get<Shell::CurrentUser>(), Crashes, {}, std::make_unique<Recorder>(told));
    LoadUser(R"({"UserId":7,"Email":"a@lark.example"})");
    CHECK(told.Take().empty());
    told.IsBroken = false;
    LoadUser();
    CHECK(told.Take() == "start in:7_Local +a@lark.example ");
    LoadUser();
    CHECK(told.Take().empty()); // Nothing has changed.
    LoadUser(R"({"UserId":7,"Email":"b@lark.example"})");
    CHECK(told.Take() == "-a@lark.example +b@lark.example ");
    service.RemoveEmail("b@lark.example");
    CHECK(told.Take() == "-b@lark.example ");
    LoadUser(); // The account is still there.
    CHECK(told.Take() == "+b@lark.example ");
    Session->Clear();
    CHECK(told.Take() == "out ");
    Session->Clear();
    CHECK(told.Take().empty());
}

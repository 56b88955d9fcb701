/*
 * Checks when a call that is made again carries the idempotency key it had before. The server of
 * Phone answers, drops the connection or sends a web page, as Next tells it. Send sets Next, posts
 * a text to a chat and returns the key from the last request that the server received.
 */
#include <doctest/doctest.h>

#include "Device/Clock.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/AccountAPI.h"
#include "Lark/Api/CallKeys.h"
#include "Lark/Api/SessionFixture.h"

using namespace Lark;
using namespace Lark::Api;

namespace {

// LoginPage counts as no answer, though a response with status 403 comes: it is HTML and not from
// the API.
enum class Fate { Answered, Lost, LoginPage };

struct Phone : Testing::SessionFixture {
    Phone()
        : SessionFixture([this](auto& connection, auto const&) {
              if (Next == Fate::Lost)
                  connection.Close();
              else if (Next == Fate::LoginPage)
                  connection.Answer(403, "Welcome to the clubhouse", "Content-Type: text/html\r\n");
              else
                  connection.Answer(200, R"({"Success":true})");
          })
    {
        Services::Initialize();
        SignIn();
        Register();
    }
    ~Phone() { Services::Dispose(); }
    void Register() const
    {
        // The deleter does nothing because the fixture owns AppData. The old registration is
        // removed first, so that this can be called again after Restart.
        Services::Instance()->Unregister<Storage::AppData>();
        Services::Instance()->Register<Storage::AppData, Storage::AppData>(
            std::shared_ptr<Storage::AppData>(AppData.get(), [](auto) {}));
    }
    // Gives the key that it had.
    std::string Send(Fate fate, std::string const& chat, std::string const& text)
    {
        Next = fate;
        (void)Run(APIRequest::Post(chat, 3).SetBodyString("application/json", text).DoError());
        return Server.Requests().back().Header("idempotency-key");
    }

    std::atomic<Fate> Next = Fate::Answered;
    Device::StandIn<Device::SimulatedClock> Clock;
};

}

TEST_CASE("A call that got no answer has the same key when it is made again, and any other has a new one")
{
    Phone phone;
    auto const first = phone.Send(Fate::Lost, "ann", "Ready?");
    CHECK(first.size() == 32);
    CHECK(phone.Send(Fate::LoginPage, "ann", "Ready?") == first);
    // The key has to survive the restart, and the call to bo in between must neither take it nor
    // end it.
    phone.Restart();
    phone.Register();
    CHECK(phone.Send(Fate::Answered, "bo", "Ready?") != first);
    CHECK(phone.Send(Fate::Answered, "ann", "Ready?") == first);
    CHECK(phone.Send(Fate::Answered, "ann", "Ready?") != first); // Said twice on purpose.

    // An answered "No" to the same chat ends the wait of the lost "Yes", so a later "Yes" is a new
    // message and not a repetition.
    auto const second = phone.Send(Fate::Lost, "ann", "Yes");
    CHECK(phone.Send(Fate::Answered, "ann", "No") != second);
    CHECK(phone.Send(Fate::Answered, "ann", "Yes") != second);

    // Next is still Lost, so the delete gets no answer either. Even so, the same text posted
    // afterwards is a new message.
    auto const deleted = phone.Send(Fate::Lost, "ann", "Oops");
    (void)Phone::Run(APIRequest::Delete("ann", 3).DoError());
    CHECK(phone.Send(Fate::Answered, "ann", "Oops") != deleted);

    // After 24 hours the key is too old to be used again.
    auto const old = phone.Send(Fate::Lost, "ann", "Good morning");
    phone.Clock->Advance(TimeSpan::FromHours(24));
    CHECK(phone.Send(Fate::Answered, "ann", "Good morning") != old);
}

TEST_CASE("Nothing of a password stays on the device when the answer to its change gets lost")
{
    Phone phone;
    phone.Next = Fate::Lost;
    (void)Phone::Run(AccountAPI(*phone.Session).ChangePassword("first", "second"));
    CHECK(phone.Server.Requests().back().Header("idempotency-key").size() == 32);
    CHECK(phone.AppData->FindKeys("UnansweredCalls").empty());
    // An ordinary lost call does leave an entry, which shows that the search above would have
    // found one.
    phone.Send(Fate::Lost, "ann", "Ready?");
    CHECK(phone.AppData->FindKeys("UnansweredCalls").size() == 1);
}

/*
 * Checks how a button behaves while the task of its click handler is still running. The form's
 * handler waits on a task source, so a test decides when and how the answer comes. The fixture
 * builds the form from a template and taps Send once, so each test starts with one click counted
 * and the handler waiting.
 */
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Stage;

namespace {

struct SendingForm : Component {
    static MemberTable const& Members()
    {
        // The template's OnClick names its handler as text, which is looked up among the handlers
        // listed here.
        static auto const table = MemberTable::Of<SendingForm>({Handler<&SendingForm::OnClick_Send>()});
        return table;
    }
    Task<> OnClick_Send()
    {
        ++Sent;
        // Each click needs a fresh source: one that has already ended would let the second click's
        // task end at once.
        Answer = {};
        co_await Answer.GetTask();
    }

    int Sent = 0;
    TaskSource<> Answer;
};
ComponentType const Registered = ComponentType::Add<SendingForm>("SendingForm");

struct BusyButtonTest : StageTest {
    BusyButtonTest()
    {
        Templates::Define("SendingForm", R"(<Node><SendingForm/>
            <Use Template="Controls/PrimaryButton" Name="Send" Text="Send" OnClick="OnClick_Send"/></Node>)");
        Form = Templates::Instantiate<SendingForm>("SendingForm", Root);
        Send = Form->GetNode()->Find("Send");
        Tap("Send");
    }
    ~BusyButtonTest()
    {
        // Both tests end with a handler still waiting, so its task is ended here.
        Form->Answer.SetCompleted();
        Templates::ForgetDefined("SendingForm");
    }
    bool ShowsRing() { return !ScreenReader::FindNodes(TheScene, "BusyRing").empty(); }

    SendingForm* Form = nullptr;
    Node* Send = nullptr;
};

}

TEST_CASE_FIXTURE(BusyButtonTest, "A button is busy until the task of its handler has ended")
{
    Tap(Send);
    CHECK_FALSE(ShowsRing()); // Not for a quick answer.
    Wait(0.5f);
    Tap(Send);
    // A click made in code has to be ignored as well as a tap, so Sent stays at 1.
    Send->GetComponent<Button>()->Click();
    CHECK(Form->Sent == 1);
    CHECK(ShowsRing());
    CHECK_FALSE(Shows("Send"));

    SUBCASE("answered") { Form->Answer.SetCompleted(); }
    SUBCASE("cancelled") { Form->Answer.SetCancelled(); }
    // Switching the node off and on drops the busy state although the first task still runs. That
    // task ends only afterwards, and the button must take the next tap all the same.
    SUBCASE("put back into a pool and used again")
    {
        Send->SetActive(false);
        Send->SetActive(true);
        CHECK_FALSE(Send->GetComponent<Button>()->IsBusy());
        Form->Answer.SetCompleted();
    }
    Tap("Send");
    CHECK_FALSE(ShowsRing());
    CHECK(Form->Sent == 2);
}

TEST_CASE_FIXTURE(BusyButtonTest, "No ring turns while a popup covers the button")
{
    // The popup covers the whole screen. The wait is as long as the one that brings up the ring in
    // the test above, so only the cover can hold it back.
    auto const popup = AddBox(Root, "Popup", 0, 0, 1080, 1920);
    popup->AddComponent<Box>();
    Wait(0.5f);
    CHECK_FALSE(ShowsRing());
    popup->DestroyNow();
    Step();
    CHECK(ShowsRing());
}

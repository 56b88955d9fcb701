/*
 * Shows popups and windows through PopupManager and checks who gets which answer. A popup hands
 * back a task that ends with a button's id, or with "Cancel" when something else takes its place.
 * The popup node is used again for the next question, so many checks are about nothing leaking
 * from one to the other: answers, colours, positions or a fade that is still running.
 */
#include <doctest/doctest.h>

#include "Core/TaskUtils.h"
#include "Device/Links.h"
#include "Device/SystemInfo.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/Navigation/EscapeButtonHandler.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Text/Label.h"

namespace Lark::Shell {

namespace {

class PopupTest : public ShellTest {
public:
    // Nodes are looked up below the popup only. Its buttons carry their ids as names, which is why
    // TapButton can find them.
    Stage::Node* Find(std::string_view name) { return TheScene.Find("PopupManager")->FindDeep(name); }
    std::string Text(std::string_view name)
    {
        auto const node = Find(name);
        return node->GetComponentInChildren<Stage::Label>()->Text();
    }
    void TapButton(std::string_view id)
    {
        // Gives a popup that was shown just now a frame before its button is tapped.
        Step();
        Tap(Find(id));
    }
};

UIPopupPreset Question(std::string headline)
{
    return {.HeadlineText = std::move(headline), .Buttons = {{"yes", "Yes"}, {"no", "No", UIPopupButtonStyle::Cancel}}};
}

}

TEST_CASE_FIXTURE(PopupTest, "A popup answers with its button, and closes")
{
    auto const answer = PopupManager::Show(Question("Leave?"));
    CHECK(PopupManager::IsOpen());
    CHECK(Text("Headline") == "Leave?");
    CHECK(Text("yes") == "Yes");
    Wait(0.3f);
    CHECK_FALSE(answer.IsCompleted());
    TapButton("yes");
    CHECK(answer.Value() == "yes");
    // The answer comes with the tap, while the popup is still fading out; it counts as open until
    // that is over.
    CHECK(PopupManager::IsOpen());
    Wait(0.2f);
    CHECK_FALSE(PopupManager::IsOpen());
}

TEST_CASE_FIXTURE(PopupTest, "Return answers a popup that leaves no choice")
{
    auto const pressReturn = [&] {
        Wait(0.1f);
        TheScene.GetInput().PressKey({Stage::Key::Return});
        Step();
    };
    // With two buttons Return would have to choose, so it does nothing. The message below has a
    // single button, and Return presses it.
    auto const question = PopupManager::Show(Question("Leave?"));
    pressReturn();
    CHECK_FALSE(question.IsCompleted());
    PopupManager::Hide();
    auto const message = PopupManager::Show({.HeadlineText = "Hello", .Buttons = {{"ok"}}});
    pressReturn();
    CHECK(message.Value() == "ok");
    CHECK_FALSE(TheScene.GetInput().Selected());
}

TEST_CASE_FIXTURE(PopupTest, "A popup may look its own way, and read another way on Android")
{
    Device::StandIn<Device::SimulatedSystemInfo> system;
    auto question = Question("On a phone");
    question.AndroidHeadlineOverride = "On Android";
    // A blank override counts as none, so Android reads the common text "Both".
    question.AndroidContentOverride = " ";
    question.ContentText = "Both";
    question.CancelTextRGBA = Stage::Color::Black();
    PopupManager::Show(question);
    CHECK(Text("Headline") == "On a phone");
    // The platform is looked up at each Show, so the same preset reads differently from now on.
    system->Platform = "Android";
    PopupManager::Show(question);
    CHECK(Text("Headline") == "On Android");
    CHECK(Text("Content") == "Both");

    auto const color = [this] { return Find("no")->GetComponentInChildren<Stage::Label>()->Color(); };
    CHECK(color() == Stage::Color::Black());
    // Moved away from 0, so that a centred window can be told from one in the usual place.
    Find("CentredPlace")->SetAnchoredY(120);
    question.PopupPosition = UIPopupPosition::Centered;
    PopupManager::Show(question);
    CHECK(Find("Window")->AnchoredPosition().Y == 120);
    // The next preset sets neither colour nor position, and must get the defaults instead of what
    // the last one left.
    PopupManager::Show(Question("The next one"));
    CHECK_FALSE(color() == Stage::Color::Black());
    CHECK(Find("Window")->AnchoredPosition().Y == 0);
}

TEST_CASE_FIXTURE(PopupTest, "A popup opens the device's settings")
{
    Device::StandIn<Device::SimulatedLinks> links;
    // The settings button reaches the device through this service.
    Services::Initialize().Register(std::make_shared<DeviceManager>());
    auto const answer = PopupManager::Show("GPSDisabled");
    TapButton(PopupManager::NativeSettingsId);
    CHECK(answer.Value() == PopupManager::NativeSettingsId);
    CHECK(links->SettingsOpened == 1);
    Services::Dispose();
}

TEST_CASE_FIXTURE(PopupTest, "An answer belongs to the popup that asked")
{
    auto const first = PopupManager::Show(Question("First?"));
    // Showing a popup cancels the one before it, so the first asker isn't left waiting, and the
    // tap below goes to the second alone.
    auto const second = PopupManager::Show(Question("Second?"));
    CHECK(first.Value() == "Cancel");
    TapButton("no");
    CHECK(second.Value() == "no");

    auto const third = PopupManager::Show(Question("Third?"));
    PopupManager::Hide();
    CHECK(third.Value() == "Cancel");
    // Reopened while it fades out.
    auto const fourth = PopupManager::Show(Question("Fourth?"));
    // Longer than the fade of the third popup, whose end must not close the fourth.
    Wait(0.5f);
    CHECK(PopupManager::IsOpen());
    TapButton("yes");
    CHECK(fourth.Value() == "yes");
}

TEST_CASE_FIXTURE(PopupTest, "Whoever asks again when a popup is taken away doesn't mix it up with the new one")
{
    // Begins as a task of a source that is given no answer, so the "Cancel" checked below can come
    // only from the question that ask() shows again.
    Task<std::string> again = [] {
        TaskSource<std::string> const none;
        return none.GetTask();
    }();
    auto const ask = [&]() -> Task<> {
        co_await PopupManager::Show(Question("First?"));
        again = PopupManager::Show(Question("Again?"));
    };
    TaskUtils::Forget(ask());
    // This call cancels "First?", which resumes ask() at once, and that shows "Again?" in the
    // middle of it. "Second?" must still end up in front, with "Again?" cancelled, and the tap
    // must answer the second question.
    auto const second = PopupManager::Show(Question("Second?"));
    CHECK(Text("Headline") == "Second?");
    CHECK(again.Value() == "Cancel");
    TapButton("yes");
    CHECK(second.Value() == "yes");
}

TEST_CASE_FIXTURE(PopupTest, "Windows answer too when they are taken away")
{
    // Confirm answers with true or false, so being replaced or closed by back has to read as
    // false.
    auto const first = PopupManager::Confirm("First?", "");
    auto const second = PopupManager::Ok("Second", "Text");
    Step(2);
    CHECK_FALSE(first.Value());
    Wait(0.5f);
    Tap(Canvas->GetNode()->FindDeep("OkButton"));
    CHECK(second.Value());
    auto const third = PopupManager::Confirm("Third?", "");
    EscapeButtonHandler::HandleBack();
    Step(2);
    CHECK_FALSE(third.Value());
}

TEST_CASE_FIXTURE(PopupTest, "Presets have all their parts")
{
    for (auto const preset : {"DiskSpaceLowError", "DiskFullError", "RvBTournamentDelete", "RvBDeleteChoice",
             "LeaveTournament", "HCPAccountAlreadyLinked", "HCPAccountNotLinked", "WeeklyHCPNotLinked",
             "Stats_RoundCountInfo", "PrivateToggleError", "PrivateGameInfo", "OpenGameFormatInfo",
             "LeaveGameConfirmation", "JoinCodeViewOnly", "HideResultsDuringPlay", "GreenMisses", "GPSDisabled",
             "FriendsRequestPending", "FriendsOnCourseNoFriends", "ForgotPasswordSend", "EndGamePartialRoundWithOthers",
             "EndGamePartialRound", "DoYouHaveAccount", "ConfirmCourseChange", "CloseMatchplay"}) {
        CAPTURE(preset);
        auto const answer = PopupManager::Show(preset, {"Ann"});
        // An unknown preset answers at once, so a question still open shows that this one was
        // found.
        CHECK_FALSE(answer.IsCompleted());
    }
    // The unknown name also takes the last preset off the screen, and leaves nothing open.
    CHECK(PopupManager::Show("no such preset").Value() == "Cancel");
    Wait(0.3f);
    CHECK_FALSE(PopupManager::IsOpen());
}

}

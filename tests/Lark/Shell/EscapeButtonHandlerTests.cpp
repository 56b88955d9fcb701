#include <doctest/doctest.h>

#include "Core/ViewInterfaces.h"
#include "Device/Lifecycle.h"
#include "Lark/Shell/PopupManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

namespace {

int Requests = 0;

class Stubborn : public Stage::Component, public IAndroidBackButtonOverride {
public:
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { ++Requests; }
};
Stage::ComponentType const Registered = Stage::ComponentType::Add<Stubborn>("Test.Stubborn");

class BackTest : public ShellTest {
public:
    BackTest()
        : ShellTest({.Routes = {{.Path = "/landingpage", .Template = "Test/Home"},
                         {.Path = "/feed", .Template = "Test/Feed"}, {.Path = "/once", .Template = "Test/Once"}}})
    {
        DefineView("Test/Home");
        DefineView("Test/Feed");
        Stage::Templates::Define("Test/Once", "<Node><ViewBase><Properties History=\"false\"/></ViewBase></Node>");
        Stage::Templates::Define("Test/Plain", "<Node/>");
        Stage::Templates::Define("Test/Asking", "<Node><Test.Stubborn/></Node>");
        _quitting = Device::Lifecycle::Get().OnQuitRequested.Add([this] { ++Quits; });
        Requests = 0;
    }
    void PressBack()
    {
        TheScene.GetInput().PressKey({Stage::Key::Escape});
        Step();
    }
    int Quits = 0;

private:
    Subscription _quitting;
};

}

TEST_CASE_FIXTURE(BackTest, "Back closes what is in front, one layer at a time")
{
    Router::Next("/landingpage");
    Router::Next("/feed");
    auto const first = Canvas->OpenResourceToView("Test/Plain");
    auto const asking = Canvas->OpenResourceToView("Test/Asking");
    auto const last = Canvas->OpenResourceToView("Test/Plain");
    auto const answer = PopupManager::Show({.HeadlineText = "Hello", .Buttons = {{"OK"}}});

    PressBack();
    CHECK(answer.Value() == "Cancel");
    Wait(0.2f);
    CHECK(first->IsSelfActive());
    PressBack();
    CHECK_FALSE(first->IsSelfActive());
    CHECK(Requests == 1);
    CHECK(last->IsSelfActive());
    asking->DestroyNow();
    PressBack();
    CHECK_FALSE(last->IsSelfActive());
    CHECK(OpenRoute() == "/feed");
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
    CHECK(Quits == 0);
    PressBack();
    CHECK(Quits == 1);
}

TEST_CASE_FIXTURE(BackTest, "Back leads home when there is nowhere else")
{
    Router::Next("/feed");
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
    Router::History().Clear(false);
    Router::Next("/once");
    PressBack();
    CHECK(OpenRoute() == "/landingpage");
}

}

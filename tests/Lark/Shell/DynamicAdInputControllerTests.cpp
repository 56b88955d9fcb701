/*
 * Drives the controller that holds advertisements still, against the real router history, popups
 * and pointer input. The fixture builds it with a limit of 50 and a wait of 0.6 s, registers it as
 * a service and plays the frame loop by hand: IsBlocked steps the scene, updates the controller
 * after each step and then reads its verdict.
 */
#include "Lark/Shell/DynamicAdInputController.h"

#include <doctest/doctest.h>

#include <memory>

#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/ShellTest.h"

using namespace Lark;
using namespace Lark::Shell;

namespace {

struct AdInputTest : Shell::ShellTest {
    AdInputTest()
    {
        Services::Initialize();
        Services::Instance()->Register(Controller);
        Step();
    }
    ~AdInputTest()
    {
        Controller.reset();
        Services::Dispose();
    }
    // As the application does in every frame.
    bool IsBlocked(float seconds = 0)
    {
        // 0.3 s make 18 frames. With 0 no frame passes, and the Update below still lets the
        // controller see the latest input.
        for (int i = 0; i < int(seconds * 60); ++i) {
            Step();
            Controller->Update();
        }
        Controller->Update();
        return Controller->IsInputDisabled();
    }

    std::shared_ptr<DynamicAdInputController> Controller =
        std::make_shared<DynamicAdInputController>(Shell::Router::History(), 50.0f, 0.6f);
};

}

TEST_CASE_FIXTURE(AdInputTest, "A finger that moves keeps advertisements still until it is gone")
{
    Press({500, 1000});
    CHECK_FALSE(IsBlocked());
    // The distance counts from the press: 1050 - 1000 = 50 is still allowed, 51 blocks, and moving
    // back doesn't lift it.
    Move({500, 1050});
    CHECK_FALSE(IsBlocked());
    Move({500, 1051});
    CHECK(IsBlocked());
    Move({500, 1000});
    CHECK(IsBlocked());

    Shell::PopupManager::Show("DiskFullError");
    Release({500, 1000});
    CHECK(IsBlocked(1));
    Shell::PopupManager::Hide();
    CHECK_FALSE(IsBlocked(1));

    Press({100, 100});
    CHECK_FALSE(IsBlocked());
    Move({500, 1000});
    CHECK(IsBlocked());
    TheScene.GetInput().PointerCancel(0);
    Step();
    CHECK_FALSE(IsBlocked());
}

TEST_CASE_FIXTURE(AdInputTest, "Advertisements stay still for a moment after another view has opened")
{
    auto& history = Shell::Router::History();
    history.Next("/one", {}, false);
    CHECK(IsBlocked(0.3f));
    history.Next("/two", {}, false);
    // 0.3 + 0.2 = 0.5 s is within the wait of 0.6 s. The next 0.2 s make 0.7 s, past it, though
    // the second view is only 0.4 s old.
    CHECK(IsBlocked(0.2f));
    CHECK_FALSE(IsBlocked(0.2f)); // The first wait ends for both.

    auto const node = Stage::Node::Create("Video", Root);
    node->AddComponent<DynamicAdDisabler>();
    CHECK(IsBlocked(1));
    node->SetActive(false);
    CHECK_FALSE(IsBlocked());
}

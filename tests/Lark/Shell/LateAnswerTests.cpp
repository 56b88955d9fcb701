/*
 * Checks that an answer arriving after its view has closed or its row has been released no longer
 * shows up. Loader starts two loads that wait for the same answer and differ in what overtakes
 * them. Shown records which of them got past its wait, and the loading indicator tells whether a
 * text load is still running.
 */
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/LatestLoad.h"
#include "Stage/PoolingSystem.h"

#include <doctest/doctest.h>

using namespace Lark;
using namespace Lark::Stage;
using Shell::LoadingIndicator;
using Shell::Router;

namespace {

struct Loader : Component {
    Task<> Load(Task<> answer)
    {
        // Lives in the coroutine's frame, so the indicator goes with the load even when it is
        // overtaken and never gets past the wait.
        LoadingIndicator::Scope const loading;
        co_await Text.Only(answer);
        Shown += "text ";
    }
    Task<> LoadPicture(Task<> answer)
    {
        co_await Picture.Only(answer);
        Shown += "picture ";
    }

    LatestLoad Text{this};
    // Closing the view doesn't overtake this one, only releasing does; the text load above ends
    // with either.
    LatestLoad Picture{this, LatestLoad::Until::Released};
    std::string Shown;
};

struct LateAnswerTest : Shell::ShellTest {
    LateAnswerTest() { DefineView("UI/Profile/Profile"); }

    // Somewhere below the parent, and waiting for the answer.
    Loader* StartBelow(Node* parent) const
    {
        auto const loader = Node::Create("Inner", Node::Create("Outer", parent))->AddComponent<Loader>();
        loader->Load(Answer.GetTask());
        loader->LoadPicture(Answer.GetTask());
        return loader;
    }

    TaskSource<> Answer;
};

}

TEST_CASE_FIXTURE(
    LateAnswerTest, "Closing a view overtakes the loads in it, though it opens again, and frees the screen")
{
    Router::Next("/profile/7");
    auto const loader = StartBelow(Shell::RouteViewController::CurrentView()->GetNode());
    Step(2);
    REQUIRE(LoadingIndicator::IsVisible());

    Router::Next("/profile/8");
    CHECK_FALSE(LoadingIndicator::IsVisible());
    Answer.SetCompleted();
    CHECK(loader->Shown == "picture ");
}

TEST_CASE_FIXTURE(LateAnswerTest, "Releasing a row overtakes all its loads, and those of no other row")
{
    DefineView("UI/Row");
    auto const row = PoolingExtensions::AddChildren(Canvas->GetNode(), "UI/Row");
    auto const released = StartBelow(row);
    auto const kept = StartBelow(PoolingExtensions::AddChildren(Canvas->GetNode(), "UI/Row"));

    PoolingSystem::Release(row);
    Step(2);
    // The kept row is still loading, so the indicator has to outlast the released one.
    CHECK(LoadingIndicator::IsVisible());
    Answer.SetCompleted();
    CHECK(released->Shown == "");
    CHECK(kept->Shown == "text picture ");
    CHECK_FALSE(LoadingIndicator::IsVisible());
}

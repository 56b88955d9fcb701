/*
 * Follows the triggers for guided tours from the server's list to their use. A session fixture
 * answers one GET and one DELETE, and the test goes through one sequence in which each step builds
 * on the triggers left by the one before.
 */
#include "Lark/Shell/TriggersAPI.h"

#include <doctest/doctest.h>

#include "Lark/Api/SessionFixture.h"

using namespace Lark;
using namespace Lark::Shell;

TEST_CASE("A tour is seen once, and a developer sees it again without the server")
{
    using Fixture = Testing::SessionFixture;
    Fixture fixture(Fixture::Answers({
        {"GET /api/2/user/7/triggers", R"({"Success":true,"Data":["onboarding_landing","onboarding_stats_widgets"]})"},
        {"DELETE /api/2/user/7/trigger/onboarding_landing", R"({"Success":true})"},
    }));
    TriggersAPI::ResetAll();
    Services::Initialize();
    // There is no session yet, so the sync must fail by itself and not ask the server.
    CHECK(Fixture::Run(TriggersAPI::Sync()).Error() == Error::InvalidSession());
    fixture.SignIn();
    fixture.RegisterSession();

    CHECK_FALSE(TriggersAPI::HasTrigger(TriggerKeys::Landing));
    CHECK_FALSE(Fixture::Run(TriggersAPI::Sync()).HasError());
    CHECK(TriggersAPI::HasTrigger(TriggerKeys::Landing));
    // The result is true on failure, so CHECK_FALSE means that it was consumed.
    CHECK_FALSE(Fixture::Run(TriggersAPI::ConsumeTrigger(std::string(TriggerKeys::Landing))));
    CHECK_FALSE(TriggersAPI::HasTrigger(TriggerKeys::Landing));
    // The server refuses this one.
    CHECK(Fixture::Run(TriggersAPI::ConsumeTrigger(std::string(TriggerKeys::StatsWidgets))));
    // A refusal must leave the trigger in place, or the tour would be lost on this device only.
    CHECK(TriggersAPI::HasTrigger(TriggerKeys::StatsWidgets));

    // From here on consuming succeeds without the server, which has no answer for these keys.
    TriggersAPI::SetDeveloperTriggers();
    TriggersAPI::SetDeveloperTrigger(TriggerKeys::GameGPSMap);
    CHECK_FALSE(Fixture::Run(TriggersAPI::ConsumeTrigger(std::string(TriggerKeys::GameGPSMap))));
    CHECK_FALSE(TriggersAPI::HasTrigger(TriggerKeys::GameGPSMap));
    CHECK(TriggersAPI::HasTrigger(TriggerKeys::Scoring));
    Fixture::Run(TriggersAPI::LoadTriggersForDeveloper([] {}));
    CHECK_FALSE(TriggersAPI::HasTrigger(TriggerKeys::Scoring));
    // The same key that was refused above.
    CHECK_FALSE(Fixture::Run(TriggersAPI::ConsumeTrigger(std::string(TriggerKeys::StatsWidgets))));
    TriggersAPI::ResetAll();
    Services::Dispose();
}

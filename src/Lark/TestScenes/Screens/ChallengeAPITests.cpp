/*
 * Prints the challenges, sorted by several filters, and fetches them anew on request. On start the
 * scene adds the one service it needs on top of those that its base class has set up, and both
 * handlers then take it from the registry.
 */
#include "Core/Format.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Api/Session.h"
#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/KeyValueStore.h"
#include "Lark/TestScenes/Screens/TestBase.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::TestScenes {

using namespace Achievements;
using namespace ChallengeExtensions;
using namespace Storage;

namespace {

// The service of challenges alone: resources/Scenes/ChallengeAPITests.xml.
class ChallengeAPITests final : public TestBase {
public:
    static MemberTable const& Members();

private:
    void OnStart() override
    {
        // A service that is already registered is kept, along with its store.
        if (Services::Get<ChallengesAPI>())
            return;
        // The registry owns the database, and ends it after the services that were added later.
        std::shared_ptr<AppDB> const database(std::shared_ptr<void>(), &Services::Need<AppDB>());
        // The database pointer above has an empty owner and so counts no references. The store
        // therefore relies on the registry to keep the database alive.
        auto const store = std::make_shared<KeyValueStore>(
            std::make_unique<AppDBBLOBStore>(database, AppDB::Challenges), ChallengesAPI::StoreExpiry);
        Services::Instance()->Register(std::make_shared<ChallengesAPI>(Services::Need<Api::ISession>(), store));
    }

    static void Print(char const* title, ChallengeList const& challenges)
    {
        PrettyDump(challenges, Format::Text("{0} {1}", title, challenges.size()));
    }

    void PrintFilters()
    {
        // The list is taken once, so that each filter below works on the same challenges.
        auto const all = All(Services::Need<ChallengesAPI>().Challenges());
        Print("ALL", all);
        Print("JOINED", Joined(all));
        Print("NOT JOINED", NotJoined(all));
        Print("SEEN", Seen(all));
        Print("NOT SEEN", NotSeen(all));
        Print("ACTIVE", Active(all));
        Print("NOT ACTIVE", NotActive(all));
    }

    Task<> FetchAndPrint()
    {
        auto& challenges = Services::Need<ChallengesAPI>();
        auto const error = co_await challenges.Fetch(/*forceRefresh=*/true);
        // A failure is only logged. The line after it still runs and prints whatever challenges
        // the service holds by then.
        Assert("ChallengeAPITest::FetchAndPrint: ", error);
        Print("FetchAndPrint: ", All(challenges.Challenges()));
    }
};

MemberTable const& ChallengeAPITests::Members()
{
    static auto const table = MemberTable::Of<ChallengeAPITests, TestBase>({
        Handler<&ChallengeAPITests::PrintFilters>(),
        Handler<&ChallengeAPITests::FetchAndPrint>(),
    });
    return table;
}

// Runs while static objects are initialised, before a scene can ask for the component by this
// name.
auto const Registered = Stage::ComponentType::Add<ChallengeAPITests>("ChallengeAPITests");

}

}

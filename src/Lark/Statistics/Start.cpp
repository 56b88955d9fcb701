#include "Lark/Statistics/Start.h"

#include "Lark/Api/Session.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Statistics/Services/MilestoneAPI.h"
#include "Lark/Statistics/Services/StatsCollection.h"

namespace Lark::Statistics {

void Start(Shell::Startup& app)
{
    app.Add<MilestoneAPI>(Services::Need<Api::ISession>());
    // The server may have answered before it knew the user's latest choice.
    app.Listen(GameSession::GameManager::OnGameSyncedToServer(),
        [](auto const&...) { StatsCollection::ApplyToCurrentGame(); });
}

}

/*
 * Registers the two achievement services at startup. The session and the stores must exist by
 * then, as both are needed here to construct them.
 */
#include "Lark/Achievements/Start.h"

#include "Lark/Achievements/Services/AchievementsAPI.h"
#include "Lark/Achievements/Services/ChallengesAPI.h"
#include "Lark/Api/Session.h"
#include "Lark/Storage/Stores.h"

namespace Lark::Achievements {

void Start(Shell::Startup& app)
{
    auto& session = Services::Need<Api::ISession>();
    app.Add<AchievementsAPI>(session);
    app.Add<ChallengesAPI>(
        session, Services::Need<Storage::Stores>().Open(Storage::AppDB::Challenges, ChallengesAPI::StoreExpiry));
}

}

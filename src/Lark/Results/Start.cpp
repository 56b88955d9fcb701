#include "Lark/Results/Start.h"

#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Play/Screens/Rounds/RemoveRoundAsCreatorOverlay.h"
#include "Lark/Results/Services/UserRoundsService.h"

namespace Lark::Results {

void Start(Shell::Startup& app)
{
    auto const rounds = std::make_shared<UserRoundsService>(Services::Need<Api::ISession>(),
        Services::Need<GameSession::GameService>(), &Play::RemoveRoundAsCreatorOverlay::Open);
    app.Register<UserRoundsService>(rounds);
    app.Register<Shell::IRoundCounts>(rounds);
    app.Listen(Api::Connection::OnBack(), [&games = rounds->GamesAPI] { TaskUtils::Forget(games.SendDeletions()); });
}

}

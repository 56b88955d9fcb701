/*
 * Sets up the tournaments and Red-vs-Blue events that the tests start from, by calling the app's
 * services directly where a screen isn't the point. The makers leave their result current, and
 * TakeSides and AddEventRound work on whatever event is current, so MakeEvent or LoadEvent has to
 * run before them. Server steps are awaited and required to succeed, so a test stops at a broken
 * setup and not at some later check.
 */
#include "Lark/Tournaments/EventTest.h"

#include "Backend/Database.h"
#include "Device/IdGenerator.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

namespace Lark::Tournaments {

namespace GameManager = GameSession::GameManager;
namespace RvBUtils = RedVsBlue::RvBUtils;

namespace {

// The golfer's own player serves as the mould. Without the fresh UserId the guests couldn't be
// told from the golfer or from one another.
Game::PlayerPtr MakeGuest(int number)
{
    auto const guest = Api::MakePlayer(*Shell::SignedInUser());
    guest->UserId = Device::IdGenerator::Next();
    guest->IsTemporary = true;
    guest->FirstName = "Guest";
    guest->LastName = std::to_string(number);
    return guest;
}

}

// Me is declared before Events, so the golfer is signed in before the service is looked up,
// whatever the order written here.
EventTest::EventTest(std::string_view golfer)
    : Me(SignIn(golfer)), Events(Services::Need<GameSession::GameService>().RvBService)
{
}

// The name is matched exactly within the JSON record, so a renamed game is found under its new
// name and no longer under the old one.
int64_t EventTest::IdOf(std::string const& name)
{
    return Server.Db().SelectInt("SELECT Id FROM Games WHERE json_extract(Record, '$.Name') = ?", name);
}

Game::GameEventPtr EventTest::Load(std::string const& name)
{
    auto const game = Await(GameManager::LoadById(std::to_string(IdOf(name)), GameSession::GameIdType::Event));
    REQUIRE(!game.HasError());
    return game.Value();
}

Game::SuperGameEventPtr EventTest::LoadEvent(std::string const& name)
{
    auto const event = Await(Events.Load(std::to_string(IdOf(name))));
    REQUIRE(!event.HasError());
    return event.Value();
}

Game::GameEventPtr EventTest::MakeTournament(int64_t format, int playerCount, int roundCount)
{
    auto const game = UserTournamentUtils::CreateTournament(*Shell::SignedInUser(), "Spring Open");
    UserTournamentUtils::SetRoundTemplateGameFormatWithDefaultOptions(game, /*isPrimary=*/true, format);
    UserTournamentUtils::SetRoundTemplateGameFormatWithDefaultOptions(
        game, /*isPrimary=*/false, Game::GameFormat::NoSide);
    game->AddPlayerToPool(Api::MakePlayer(*Shell::SignedInUser()), /*ignoreEvent=*/true);
    // Counts from 1 because the golfer is the first player: a playerCount of 3 gives the golfer,
    // "Guest 1" and "Guest 2".
    for (int number = 1; number < playerCount; ++number)
        game->AddPlayerToPool(MakeGuest(number), /*ignoreEvent=*/true);
    GameManager::SetGame(game, nullptr, nullptr, /*invokeEvents=*/false);
    game->SetIsConfigured(true);
    for (int number = 1; number <= roundCount; ++number)
        REQUIRE(!Await(UserTournamentUtils::CreateRoundFromTemplate(game)));
    // The sync is given no game. It concerns the tournament because SetGame has made that the
    // current one above.
    REQUIRE(!Await(GameManager::ForceIndependentSync()));
    Settle();
    return game;
}

Game::SuperGameEventPtr EventTest::MakeEvent(int playerCount)
{
    auto const event = RvBUtils::CreateSuperGame("Spring Cup", /*isPrivate=*/false);
    for (int number = 1; number < playerCount; ++number)
        event->AddPlayer(MakeGuest(number), /*superTeam=*/nullptr, /*ignoreEvent=*/true);
    event->SetIsConfigured(true);
    REQUIRE(!Await(Events.SyncSuperGame(event)));
    // Callers get the service's current event, which is the object that TakeSides and
    // AddEventRound go on to change.
    return Events.CurrentSuperGameEvent();
}

void EventTest::TakeSides()
{
    auto const event = Events.CurrentSuperGameEvent();
    int count = 0;
    for (auto const& player : event->GetPlayers()) {
        // Even counts go red and odd ones blue, so eight players give four a side, and an odd
        // number gives red one more.
        int64_t const side = count++ % 2 == 0 ? RvBUtils::RedTeamId : RvBUtils::BlueTeamId;
        Game::TeamUtils::AddPlayerToTeam(*event, side, player, /*order=*/0, /*ignoreEvent=*/true);
    }
    REQUIRE(!Await(Events.SyncSuperGame(event)));
}

Game::GameEventPtr EventTest::AddEventRound()
{
    auto const event = Events.CurrentSuperGameEvent();
    auto const round = Await(RvBUtils::CreateRoundForSuperGame(event));
    REQUIRE(!round.HasError());
    REQUIRE(!Await(RvBUtils::AddRoundToSuperGame(round.Value(), event)).HasError());
    Settle();
    return GameManager::Current();
}

void EventTest::BeginFromPlayMenu(int page, std::string_view button)
{
    Tap("Play golf");
    // Page 0 is the one the menu opens on and needs no turn.
    for (int turn = 0; turn < page; ++turn) {
        Tap("icon:chevron_right");
        Settle();
    }
    Tap(button);
    Tap("Continue");
    Type("Tournament name", "Autumn Cup");
    Tap("Next");
    REQUIRE(Sees("Description"));
}

}

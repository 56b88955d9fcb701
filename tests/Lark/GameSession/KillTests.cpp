/*
 * Proves that scores outlive the sudden death of the app's process. A forked child plays nine
 * holes on a phone whose transfers get lost, then kills itself. The parent opens another phone on
 * the same database file, lets the network answer and reads the scores from the server's game. The
 * file is all that the child leaves behind, as its copy of the network dies with it.
 */
#include <csignal>

#include <doctest/doctest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Lark/GameSession/Ledger.h"
#include "Lark/GameSession/Phones.h"
#include "Lark/GameSession/TestGame.h"

using namespace Lark;
using namespace Lark::Testing;

namespace {

constexpr int64_t Nora = 1001;

// Plays nine holes with a guest and without a network. The process dies within the last entry's frame.
[[noreturn]] void PlayAndDie(Network& network, std::string const& database)
{
    Phone phone(network, "killed", database);
    auto const game = phone.CreateGame("killed");
    auto const guest = MakeGuest("Guest");
    game->AddPlayerToPool(guest, /*ignoreEvent=*/false);
    game->SetIsConfigured(true);
    for (int hole = 1; hole <= 9; ++hole) {
        phone.Settle();
        for (auto const& transfer : network.TransfersOf(phone))
            network.Lose(transfer);
        EnterScore(*game, Nora, hole, hole + 1);
        EnterScore(*game, guest->UserId, hole, hole + 2);
    }
    raise(SIGKILL);
    _exit(1);
}

}

TEST_CASE("Scores entered without a network reach the server after the process was killed")
{
    TemporaryFolder const folder;
    auto const database = folder.Path + "/phone.db";
    Network network;
    // This phone is gone before the fork, so the child and the later phone find the sign-in in the
    // database.
    Phone(network, "killed", database).SignIn(Nora);

    pid_t const child = fork();
    REQUIRE(child >= 0);
    if (child == 0)
        PlayAndDie(network, database);
    int status = 0;
    REQUIRE(waitpid(child, &status, 0) == child);
    REQUIRE((WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL));

    Phone phone(network, "killed", database);
    network.AnswerAll();

    auto const game = network.ReadGame(network.Db().SelectInt("SELECT max(Id) FROM Games"));
    REQUIRE(game->Description() == "killed");
    auto cells = ReadCells(*game);
    for (int hole = 1; hole <= 9; ++hole) {
        // On hole 4, for example, Nora has 5 and the guest 6, so swapped players or holes would
        // show.
        CHECK(cells[{Cell::Kind::Score, std::to_string(Nora), hole}] == hole + 1);
        CHECK(cells[{Cell::Kind::Score, "Guest", hole}] == hole + 2);
    }
    CHECK(phone.Games().LocalEventStore.GetLocalGames().empty());
}

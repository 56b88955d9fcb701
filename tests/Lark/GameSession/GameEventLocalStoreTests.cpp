/*
 * Checks how games and their results are kept on the phone across starts, sign-outs and damaged
 * rows. A real database in a temporary folder outlives the store objects, so building new ones
 * over it acts as a restart of the app. The game and its latest results lie in separate rows,
 * which the tests tell apart by searching the raw text. On opening, the store joins them again and
 * lists games with something unsent apart from mere copies of sent ones.
 */
#include "Lark/GameSession/Services/GameEventLocalStore.h"

#include <algorithm>

#include <doctest/doctest.h>

#include "Core/Json.h"
#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"
#include "Device/Clock.h"
#include "Lark/Storage/AppDBBLOBStore.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Storage/Damage.h"

using namespace Lark;
using namespace Lark::GameSession;
using namespace Lark::Storage;

namespace {

// The mark makes the store list the game among the unsent ones, although it has no scores.
LocalGamePtr MakeGame(std::string const& name)
{
    auto const local = std::make_shared<LocalGame>();
    local->Game = std::make_shared<Game::GameEvent>();
    local->Game->SetName(name);
    local->HasUnsyncedData = true;
    return local;
}

// A game in play that the server has, on a phone that can start anew at any time.
struct StoreTest {
    static constexpr int64_t User = 7;

    // Declared first because the database takes its path from here. Members are destroyed in
    // reverse order, so the fixture lets go of the database before the folder.
    Testing::TemporaryFolder Folder;
    std::shared_ptr<AppDB> Db = std::make_shared<AppDB>(Folder.Path + "/lark.db");
    std::unique_ptr<AppData> Data;
    std::unique_ptr<GameEventLocalStore> Store;
    LocalGamePtr Local = std::make_shared<LocalGame>();

    StoreTest()
    {
        Local->Game = Json::Read<Game::GameEventPtr>(R"({"Id":1,"Name":"Saturday","IsConfigured":true,
            "Rounds":[{"Id":2}],"Groups":[{"Id":3,"RoundId":2,"Players":[{"UserId":7}]}],"Players":[{"UserId":7}]})")
                          .Value();
        // A round counts as in play only near its start time unless it has scores, so the time is
        // taken from the clock instead of the fixed text.
        Local->Game->Rounds.front()->SetStartTime(Device::Clock::Get().UtcNow());
        Start();
        // Nothing in the game is marked as unsent, so it is stored as a copy.
        Store->Save(Local);
    }

    void Start()
    {
        // The data and the store are built anew over the same database, so whatever they know
        // afterwards has come from its rows.
        Data = std::make_unique<AppData>(
            std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(Db, AppDB::AppData)));
        Store = std::make_unique<GameEventLocalStore>(*Data);
        Store->Open(User, ServerType::Production);
    }

    Game::HoleScorePtr Enter(int hole, int strokes) const
    {
        auto const score = std::make_shared<Game::HoleScore>();
        score->RoundId = 2;
        score->UserId = User;
        score->HoleNumber = hole;
        score->Strokes = strokes;
        Local->Game->TryAddHoleScore(score, /*ignoreEvents=*/true);
        // The score is handed back so that a test can change its strokes or its mark after it was
        // added.
        return score;
    }
    // Saves only what was scored. Tests use it to see whether the game's own row is left
    // untouched.
    void SaveResults() const { Store->Save(Local, GameEventLocalStore::Change::OnlyResults); }

    std::string GameRow() const
    {
        for (auto const& row : Db->GetAll(AppDB::AppData)) {
            // Only the row with the game itself contains its name; the row with the results
            // doesn't. Without a match the result is empty.
            if (row.Data.find("Saturday") != std::string::npos)
                return row.Data;
        }
        return {};
    }
};

}

TEST_CASE_FIXTURE(StoreTest, "Results are stored beside their game, and each start finds the latest")
{
    auto& game = *Local->Game;
    auto const first = Enter(1, 5);
    auto const atFirst = GameRow();
    // Saves the results, compares the game's row with its text before, then opens a second store
    // on the same database and expects the very same game from it. By default the game's row must
    // not change, since writing a whole game for each score is what the separate row avoids.
    auto const check = [&](char const* step, bool isWrittenAgain = false) {
        CAPTURE(step);
        auto const wasWritten = GameRow();
        SaveResults();
        CHECK((GameRow() != wasWritten) == isWrittenAgain);
        AppData data(std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(Db, AppDB::AppData)));
        GameEventLocalStore store(data);
        store.Open(User, ServerType::Production);
        // With marks the game belongs to the unsent ones, otherwise to the copies, so the place to
        // look changes from step to step.
        REQUIRE(store.GetLocalGames().size() == (Local->HasMarks() ? 1 : 0));
        auto const found = Local->HasMarks() ? store.GetLocalGames().front()->Game : store.GetCopies().front()->Game;
        REQUIRE(found);
        CHECK(Json::Write(*found) == Json::Write(game));
    };
    REQUIRE(!atFirst.empty());
    check("entered");
    first->IsDirty = false;
    check("sent");
    Enter(2, 4)->IsDirty = false;
    check("another phone's");
    first->Strokes = 6;
    first->IsDirty = true;
    check("corrected in place");
    game.ContestResults.push_back({.RoundId = 2, .HoleNumber = 3, .PlayerId = User, .Value = 12, .IsDirty = true});
    check("a contest");
    game.ContestResults.clear();
    check("a withdrawn contest");
    // Scores, a correction and a contest that came and went have all passed through the results
    // alone.
    CHECK(GameRow() == atFirst);

    // A full save puts the score, still marked as unsent, into the game's row. The newer results
    // beside it must win when the mark is gone.
    Store->Save(Local);
    first->IsDirty = false;
    check("sent after the game was written with it");
    // This score is part of the game's row since the full save, so its removal has to rewrite that
    // row. The withdrawn contest above had never been in it.
    game.PlayedHoles.erase(game.PlayedHoles.begin());
    check("refused", /*isWrittenAgain=*/true);
    // The holes aren't meant to be real: 150 scores make the results large enough for the store to
    // write them into the game's row again.
    for (int hole = 1; hole <= 150; ++hole)
        Enter(hole, 3);
    check("a whole field", /*isWrittenAgain=*/true);
}

TEST_CASE_FIXTURE(StoreTest, "Damaged results are told, and leave the game")
{
    Enter(1, 5);
    SaveResults();
    for (auto const& row : Db->GetAll(AppDB::AppData)) {
        // Scores without the game's name mark the row with the results. Its text is replaced by
        // broken JSON, while the game's row stays intact.
        if (row.Data.find("Saturday") == std::string::npos && row.Data.find("Strokes") != std::string::npos)
            Db->Set(AppDB::AppData, row.Key, 1, "{damaged");
    }
    int told = 0;
    auto const listening = OnDamage().Add([&] { ++told; });
    Start();
    // Damage is told through the main loop, so the listener hears of it only after the waiting
    // continuations have run.
    MainLoop::RunContinuations();
    CHECK(told == 1);
    REQUIRE(Store->GetCopies().size() == 1);
    // The entered score was only in the damaged row. The game is still found, as a copy without
    // scores.
    CHECK(Store->GetCopies().front()->Game->PlayedHoles.empty());
}

TEST_CASE_FIXTURE(StoreTest, "The copy of a sent game ends with the sign-out, and unsent results outlive it")
{
    bool isUnsent = false;
    SUBCASE("sent") {}
    SUBCASE("unsent") { isUnsent = true; }
    if (isUnsent) {
        Enter(1, 5);
        SaveResults();
    }
    // Closing the store is what a sign-out does to it. A copy can be fetched from the server
    // again, but unsent scores exist only here.
    Store->Close();
    Start();
    CHECK(Store->GetCopies().empty());
    CHECK(Store->GetLocalGames().size() == (isUnsent ? 1 : 0));
}

TEST_CASE_FIXTURE(StoreTest, "A round with scores stays in play on a phone whose clock is days behind")
{
    auto const& round = Local->Game->Rounds.front();
    round->SetStartTime(Device::Clock::Get().UtcNow().AddDays(3));
    // By this clock the round begins in three days, so it isn't in play. A score proves that play
    // has begun, whatever the clock says.
    CHECK(!Store->FindRoundInPlay(*Local->Game));
    Enter(1, 5);
    CHECK(Store->FindRoundInPlay(*Local->Game) == round);
}

TEST_CASE_FIXTURE(StoreTest, "A game that becomes unsent again takes no other's row")
{
    // A completed game without marks needs no place among the unsent ones. Another game is stored
    // next, and then this one gets a new score. If both used the same row, the later save would
    // replace the other game and only one would be found after the start.
    Local->Game->IsCompleted = true;
    Store->Save(Local);
    Store->Save(MakeGame("other"));
    Enter(1, 5);
    SaveResults();
    Start();
    CHECK(Store->GetLocalGames().size() == 2);
}

TEST_CASE("Damage to one unsent game is told, and leaves the others and its own text")
{
    Testing::TemporaryFolder const folder;
    auto const db = std::make_shared<AppDB>(folder.Path + "/lark.db");
    auto const open = [&] {
        return std::make_unique<AppData>(
            std::make_shared<KeyValueStore>(std::make_unique<AppDBBLOBStore>(db, AppDB::AppData)));
    };
    // Opens a fresh store over the given data and lists the unsent games in the order in which the
    // store returns them.
    auto const namesIn = [](AppData& data) {
        GameEventLocalStore store(data);
        store.Open(7, ServerType::Production);
        std::vector<std::string> names;
        for (auto const& local : store.GetLocalGames())
            names.push_back(local->Game->Name());
        return names;
    };
    {
        auto const data = open();
        GameEventLocalStore store(*data);
        store.Open(7, ServerType::Production);
        auto const first = MakeGame("first");
        auto const gone = MakeGame("gone");
        store.Save(first);
        store.Save(gone);
        store.Save(MakeGame("spoilt"));
        store.Save(MakeGame("last"));
        store.Remove(gone);
        // Saving a game again moves it to the end, so the expected order is "spoilt", "last",
        // "first".
        store.Save(first);
    }
    CHECK(namesIn(*open()) == std::vector<std::string>{"spoilt", "last", "first"});

    // This can't be read as a game, and it is easy to find again in the rows.
    std::string const damage(100, 'x');
    for (auto const& row : db->GetAll(AppDB::AppData)) {
        if (row.Data.find("spoilt") != std::string::npos)
            db->Set(AppDB::AppData, row.Key, 1, damage);
    }
    int told = 0;
    auto const listening = OnDamage().Add([&] { ++told; });
    // The second start meets the same damaged row. It must skip it again but not tell of it again,
    // so the count stays at 1.
    for (int start = 0; start < 2; ++start) {
        CHECK(namesIn(*open()) == std::vector<std::string>{"last", "first"});
        MainLoop::RunContinuations();
        CHECK(told == 1);
    }
    // The unreadable text must still be there, once and unchanged, instead of being deleted or
    // overwritten by the other games.
    CHECK(std::ranges::count(db->GetAll(AppDB::AppData), damage, &AppDB::Row::Data) == 1);
}

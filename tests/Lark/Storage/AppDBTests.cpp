/*
 * Checks that the local database keeps its rows through closed programs, lost files, damaged pages
 * and a killed process. Most tests open a database in an inner block, so that it is closed before
 * its file is changed or read by a second one. Set, Begin and Commit give back an error that is
 * empty on success, hence the many negated checks. The test of killed writers starts this same
 * program again as a second process, which reports its progress through a file.
 */
#include <doctest/doctest.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include <fcntl.h>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/wait.h>

#include "Core/MainLoop.h"
#include "Core/IOUtils.h"
#include "Device/SystemInfo.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Storage/AppDB.h"
#include "Lark/Storage/Damage.h"
#include "Core/TemporaryFolder.h"

using namespace Lark;
using namespace Lark::Storage;
using Lark::Testing::TemporaryFolder;

// POSIX leaves this declaration to the program. It passes the variables that setenv has set on to
// the writing process.
extern char** environ;

TEST_CASE("The database keeps bytes and stamps under their keys, each table on its own")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/data/lark.db";
    int64_t const stamp = 1'700'000'000'000'000'000;
    {
        AppDB db(path);
        CHECK(db.Get(AppDB::Users, "a") == "");
        CHECK(db.GetBLOBHeader(AppDB::Users, "a").ModTime == 0);
        CHECK(!db.Set(AppDB::Users, "a", 1, "first"));
        // The length is given because the value starts with a zero byte, where a plain C string
        // would end. One byte and six letters make 7.
        CHECK(!db.Set(AppDB::Users, "a", stamp, std::string_view("\0second", 7)));
        // The quote in this key would end a text in SQL, so the key has to be handled as mere
        // data. The count of two rows shows that the table is still there.
        CHECK(!db.Set(AppDB::Users, "'; DROP TABLE Users; --", 3, ""));
        CHECK(!db.Set(AppDB::Reports, "a", 1, "report"));
        // Touching a missing key is no error and adds no row.
        CHECK(!db.Touch(AppDB::Users, "missing", 5));
        CHECK(db.GetAll(AppDB::Users).size() == 2);
    }
    struct stat info{};
    // If the file weren't there, the mode would stay zero and the check would fail.
    stat(path.c_str(), &info);
    CHECK((info.st_mode & 0777) == 0600); // The access token is in it.

    AppDB db(path);
    CHECK(db.Get(AppDB::Users, "a") == std::string("\0second", 7));
    CHECK(db.GetBLOBHeader(AppDB::Users, "a").Size == 7);
    CHECK(db.GetBLOBHeader(AppDB::Users, "a").ModTime == stamp);
    db.Delete(AppDB::Users, "a");
    CHECK(db.GetAll(AppDB::Users).size() == 1);
    db.DeleteAll(AppDB::Users);
    CHECK(db.GetAll(AppDB::Users).empty());
    CHECK(db.Get(AppDB::Reports, "a") == "report");
    CHECK(db.Get(AppDB::DBKeyType(7), "a") == "");
}

TEST_CASE("A file that is no database is set aside, and the program starts with a new one")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/lark.db";
    // The stream is a temporary and closes at the end of the statement, so the whole text is in
    // the file before the database opens it.
    std::ofstream(path) << std::string(5000, 'x');
    {
        AppDB db(path);
        CHECK(db.Get(AppDB::AppData, "a") == "");
        CHECK(!db.Set(AppDB::AppData, "a", 1, "value"));
    }
    AppDB db(path);
    CHECK(db.Get(AppDB::AppData, "a") == "value");

    // The size shows that the file was set aside whole, and not cut or overwritten.
    auto const countAside = [&] {
        int count = 0;
        for (auto const& entry : std::filesystem::directory_iterator(folder.Path)) {
            if (entry.path().filename().string().starts_with("lark.db.broken-")) {
                ++count;
                CHECK(entry.file_size() == 5000);
            }
        }
        return count;
    };
    // The database was opened a second time in between, and the new file wasn't set aside as well.
    CHECK(countAside() == 1);
    db.DeleteSetAside();
    CHECK(countAside() == 0);
    CHECK(db.Get(AppDB::AppData, "a") == "value");
}

TEST_CASE("A database that has become empty is told, unlike a new one")
{
    TemporaryFolder const folder;
    // Damage is told through the main loop, so each count below is also read after the loop has
    // run.
    MainLoop::RunContinuations(); // What earlier tests have left.
    int told = 0;
    auto const listening = OnDamage().Add([&] { ++told; });
    AppDB(folder.Path + "/new.db");
    MainLoop::RunContinuations();
    CHECK(told == 0);
    // Three files of 0, 1 and 2 bytes. Each is told once, which makes the total size + 1, and each
    // still takes a new value.
    for (int size = 0; size <= 2; ++size) {
        auto const path = folder.Path + "/" + std::to_string(size) + ".db";
        std::ofstream(path) << std::string(std::size_t(size), 'x');
        CHECK(!AppDB(path).Set(AppDB::AppData, "a", 1, "value"));
        MainLoop::RunContinuations();
        CHECK(told == size + 1);
    }
}

TEST_CASE("A database that is removed while it is open comes back with the next change")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/data/lark.db";
    {
        AppDB db(path);
        CHECK(!db.Set(AppDB::AppData, "round", 1, "18 holes"));
        std::filesystem::remove_all(folder.Path + "/data");
        // The folder is gone too, so it has to be made again along with the file.
        CHECK(!db.Set(AppDB::AppData, "score", 1, "4"));
        std::filesystem::remove(path);
        CHECK(!db.Begin());
        // Once a list of writes has begun, the missing file is reported as an error. Commit ends
        // that list, and a single write can then restore the file.
        CHECK(db.Set(AppDB::AppData, "score", 1, "5").get());
        db.Commit(); // The next try works.
        CHECK(!db.Set(AppDB::AppData, "score", 1, "5"));
    }
    AppDB db(path);
    // This row was written before the files were removed and not again since, so the whole content
    // has come back and not just the last change.
    CHECK(db.Get(AppDB::AppData, "round") == "18 holes");
    CHECK(db.Get(AppDB::AppData, "score") == "5");
}

TEST_CASE("Without any file the database lasts as long as the program")
{
    // No folder can be made below /proc, so the values stay in memory.
    AppDB db("/proc/no/such/place.db");
    CHECK(db.Get(AppDB::AppData, "a") == "");
    CHECK(!db.Set(AppDB::AppData, "a", 1, "value"));
    CHECK(db.Get(AppDB::AppData, "a") == "value");

    // With a blank as its path nothing is opened. Reading then throws, while writing gives back an
    // error.
    AppDB closed(" ");
    CHECK_THROWS_WITH(closed.Get(AppDB::AppData, "a"), "AppDB::Get: Called before Init");
    CHECK(closed.Set(AppDB::AppData, "a", 1, "value"));
}

namespace {

constexpr int KeyCount = 3;

// Many pages long, so that a write can be cut in the middle.
std::string MakeValue(int generation)
{
    // The generation alone decides the value, so a mixture of two would be noticed. Generation 8
    // gives 35,000 times the letter i and then "8"; the lengths run from 30,000 to 60,000.
    return std::string(30'000 + std::size_t(generation) % 7 * 5000, char('a' + generation % 26))
        + std::to_string(generation);
}

}

// Run by the next test in a process of its own.
TEST_CASE("Writes until it is killed" * doctest::skip())
{
    // The next test sets these variables, which is why this one is skipped in an ordinary run.
    AppDB db(std::getenv("LARK_TEST_DB"));
    int const report = open(std::getenv("LARK_TEST_REPORT"), O_WRONLY | O_APPEND);
    bool const writesLists = std::getenv("LARK_TEST_LISTS") != nullptr;
    for (int generation = std::atoi(std::getenv("LARK_TEST_START"));; ++generation) {
        auto const store = [&](int key) {
            return db.Set(AppDB::AppData, "key" + std::to_string(key), generation, MakeValue(generation));
        };
        // One by one, a generation goes to a single key in turn: 7 to key 1, 8 to key 2. As a
        // list, it goes to all three keys between Begin and Commit.
        auto error = writesLists ? db.Begin() : store(generation % KeyCount);
        for (int key = 0; writesLists && !error && key < KeyCount; ++key)
            error = store(key);
        if (error || (writesLists && db.Commit()))
            return;
        // Reports after the store, by a direct system call whose byte outlives the process. A kill
        // between the two leaves a generation that is stored but not reported.
        if (write(report, "x", 1) != 1)
            return;
    }
}

TEST_CASE("Whenever the program is killed, every key holds its old or its new value")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/lark.db";
    auto const report = folder.Path + "/report";
    setenv("LARK_TEST_DB", path.c_str(), 1);
    setenv("LARK_TEST_REPORT", report.c_str(), 1);
    // The fixed seed gives the same delays in every run of the test.
    std::minstd_rand random(7);
    bool writesLists = false;
    // The other subcase runs in the same process, and its variable would otherwise still be set.
    SUBCASE("Written one by one") { unsetenv("LARK_TEST_LISTS"); }
    SUBCASE("Written as a list")
    {
        writesLists = true;
        setenv("LARK_TEST_LISTS", "1", 1);
    }

    int written = 0; // Generations that were reported as stored.
    for (int run = 0; run < 10; ++run) {
        setenv("LARK_TEST_START", std::to_string(written).c_str(), 1);
        // The writer opens the report without creating it, so an empty one has to be there first.
        std::ofstream(report, std::ios::trunc).flush();
        std::string program = "/proc/self/exe";
        std::string filter = "--test-case=Writes until it is killed";
        std::string noSkip = "--no-skip";
        char* const arguments[] = {program.data(), filter.data(), noSkip.data(), nullptr};
        pid_t writer = 0;
        REQUIRE(posix_spawn(&writer, std::filesystem::read_symlink("/proc/self/exe").c_str(), nullptr, nullptr,
                    arguments, environ)
            == 0);
        // Waits for the first report, so each of the ten runs adds at least one generation.
        while (std::filesystem::file_size(report) == 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 30'000));
        kill(writer, SIGKILL);
        // Once the writer has ended, neither the report nor the database can change any more.
        waitpid(writer, nullptr, 0);
        written += int(std::filesystem::file_size(report));

        // The write under way may have been done or not.
        AppDB db(path);
        for (int key = 0; key < KeyCount; ++key) {
            auto const name = "key" + std::to_string(key);
            // The writer uses the generation as the stamp.
            auto const generation = int(db.GetBLOBHeader(AppDB::AppData, name).ModTime);
            // The last reported generation of this key. With 8 written one by one, keys 0, 1 and 2
            // got 6, 7 and 5. Adding KeyCount keeps the remainder from being negative.
            int const last = writesLists ? written - 1 : written - 1 - (written - 1 - key + KeyCount) % KeyCount;
            // Nothing was reported for this key yet.
            if (last < 0)
                continue;
            // Generation 8 would go to key 2, so that key may hold 5 or 8, while the others must
            // hold their last one.
            bool const isNext = writesLists || written % KeyCount == key;
            bool const isOldOrNew = generation == last || (generation == written && isNext);
            CHECK(isOldOrNew);
            if (writesLists) // All of it or none.
                CHECK(generation == int(db.GetBLOBHeader(AppDB::AppData, "key0").ModTime));
            // The second pair of parentheses keeps doctest from printing these long values when
            // they differ.
            CHECK((db.Get(AppDB::AppData, name) == MakeValue(generation)));
        }
    }
    CHECK(written >= 10);
}

TEST_CASE("Whichever page is damaged, the database goes on, and keeps the rows of the other pages")
{
    constexpr int PageSize = 4096;
    constexpr std::size_t Rows = 40; // Four to a page.
    TemporaryFolder const folder;
    auto const whole = folder.Path + "/whole.db";
    {
        AppDB db(whole);
        db.Begin();
        for (std::size_t row = 0; row < Rows; ++row)
            db.Set(AppDB::AppData, std::to_string(row), 1, std::string(900, 'x'));
        db.Set(AppDB::Users, "user", 1, "Nora");
        db.Commit();
    }
    int tablesLost = 0;
    // Starts behind page 0, and damages one page in each copy of the file.
    for (int page = 1; page < int(std::filesystem::file_size(whole)) / PageSize; ++page) {
        CAPTURE(page);
        auto const path = folder.Path + "/" + std::to_string(page) + ".db";
        std::filesystem::copy_file(whole, path);
        // Opened for reading and writing, the file keeps its other pages; for writing alone it
        // would be emptied.
        std::fstream(path, std::ios::in | std::ios::out).seekp(page * PageSize) << std::string(PageSize, '\xee');
        std::size_t found = 0;
        {
            AppDB db(path);
            // Counts the rows that can still be read in full.
            for (std::size_t row = 0; row < Rows; ++row)
                found += db.Get(AppDB::AppData, std::to_string(row)).size() == 900;
            CHECK(!db.Set(AppDB::AppData, "session", 2, "token"));
        }
        AppDB db(path);
        CHECK(db.Get(AppDB::AppData, "session") == "token");
        // The rows found before and the new one, so nothing more was lost by writing and opening
        // again.
        CHECK(db.GetAll(AppDB::AppData).size() == found + 1);
        // One lost page may cost four rows. Where more are missing, the damage lies in this table,
        // and the other table must be whole.
        CHECK((found >= Rows - 4 || db.Get(AppDB::Users, "user") == "Nora"));
        tablesLost += found < Rows - 4;
    }
    CHECK(tablesLost == 1); // With its root page.
    MainLoop::RunContinuations(); // Or the application of the next test would tell of the damages.
}

TEST_CASE("The database of an older version takes the place of the new one")
{
    TemporaryFolder const folder;
    Device::StandIn<Device::SimulatedSystemInfo> info;
    info->DataFolder = folder.Path;
    CachingSettings settings;
    {
        // Asks for the path before the old file exists, as the call would otherwise move that file
        // at once.
        AppDB current(settings.DBFile(AppDB::FinishWrites));
        current.Set(AppDB::AppData, "a", 1, "new");
        AppDB old(folder.Path + "/lark.db");
        old.Set(AppDB::AppData, "a", 1, "old");
    }
    // The call moves the old file over the new one before the database is opened.
    CHECK(AppDB(settings.DBFile(AppDB::FinishWrites)).Get(AppDB::AppData, "a") == "old");
    CHECK(!IOUtils::FileExists(folder.Path + "/lark.db"));
    // The second call finds no old file and must leave the moved one alone.
    CHECK(AppDB(settings.DBFile(AppDB::FinishWrites)).Get(AppDB::AppData, "a") == "old");

    // Now the old path and the current one are the same file, which must be neither moved nor
    // removed.
    settings.DataFolder = "."; // Already in its place.
    AppDB(settings.DBFile(AppDB::FinishWrites)).Set(AppDB::AppData, "a", 1, "here");
    CHECK(AppDB(settings.DBFile(AppDB::FinishWrites)).Get(AppDB::AppData, "a") == "here");
}

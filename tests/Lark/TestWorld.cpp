/*
 * Makes a server database that test programs share, and hands out copies of it. CopyTestWorld
 * takes a lock, lets IsFresh judge the kept world, has MakeWorld build a new one if needed, and
 * copies it. The date in s_date goes into the file's name and steers the clock during the build,
 * so a WorldDate must exist before the copy is asked for.
 */
#include "Lark/TestWorld.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "Backend/SteeredClock.h"
#include "Backend/World.h"
#include "Device/Clock.h"
#include "Stage/Resources.h"

namespace Lark::Testing {

namespace {

namespace fs = std::filesystem;

constexpr char const* BuildTable = "CREATE TABLE IF NOT EXISTS MadeBy (Build INTEGER)";

int64_t const Noon = int64_t(Device::SimulatedClock().Now.UnixSeconds()); // For the golfers, who are Swedes.
// Must stay below Noon, as both are set at run time in the order of their lines.
int64_t s_date = Noon;

// Test programs run side by side.
class FileLock {
public:
    explicit FileLock(std::string const& path) : _file(open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600))
    {
        if (_file < 0 || flock(_file, LOCK_EX) != 0)
            throw std::runtime_error("Can't lock " + path);
    }
    // Closing the descriptor releases the lock, while the lock file stays for the next program. A
    // copied object would close it twice, hence no copies.
    ~FileLock() { close(_file); }
    FileLock(FileLock const&) = delete;

private:
    int _file;
};

// Differs from one build to the next. The program's file may be replaced while it runs, so this asks for the running one.
int64_t Build()
{
    static int64_t const time = fs::last_write_time("/proc/self/exe").time_since_epoch().count();
    return time;
}

// A world is fresh if it is newer than the newest packaged file and was made by this very build;
// an equal time counts as old.
bool IsFresh(fs::path const& world)
{
    auto limit = fs::file_time_type::min();
    for (auto const& entry : fs::recursive_directory_iterator(TestWorldFolder()))
        limit = std::max(limit, entry.last_write_time());
    if (!fs::exists(world) || fs::last_write_time(world) <= limit)
        return false;
    Backend::Database database(world);
    database.ExecuteScript(BuildTable);
    return database.SelectInt("SELECT Build FROM MadeBy") == Build();
}

void MakeWorld(std::string const& path)
{
    // Built under another name and renamed when complete, so a run that breaks off leaves no
    // half-made world at the path. Its leftovers, with SQLite's side files, are removed first.
    auto const unfinished = path + ".new";
    for (auto const suffix : {"", "-wal", "-shm"})
        fs::remove(unfinished + suffix);
    Backend::SteerClock([] { return s_date; });
    {
        // The inner block closes the database before the file is renamed.
        Backend::Database database(unfinished);
        Backend::PrepareWorld(database, TestWorldFolder());
        database.ExecuteScript(BuildTable);
        database.Execute("INSERT INTO MadeBy VALUES (?)", Build());
    }
    fs::rename(unfinished, path);
}

}

std::string TestWorldFolder() { return Stage::Resources::Folder() + "/World"; }

// Making a world takes seconds, so it is kept beside the test program for all its runs.
std::string CopyTestWorld(std::string const& folder)
{
    static auto const program = fs::read_symlink("/proc/self/exe").string();
    auto const world = program + "." + std::to_string(s_date) + ".world";
    auto const copy = folder + "/server.db";
    if (!fs::exists(copy)) {
        // Held over the check, the build and the copy, so that no other program replaces the world
        // in between.
        FileLock const lock(world + ".lock");
        if (!IsFresh(world))
            MakeWorld(world);
        fs::create_directories(folder);
        fs::copy_file(world, copy);
    }
    Backend::SteerClock([] { return int64_t(Device::Clock::Get().UtcNow().UnixSeconds()); });
    return copy;
}

WorldDate::WorldDate(int64_t unixTime) { s_date = unixTime; }
WorldDate::~WorldDate()
{
    Backend::SteerClock({});
    s_date = Noon;
}
int64_t WorldDate::Get() { return s_date; }

}

/*
 * Runs the file functions on real files in a temporary folder that each case makes for itself, and
 * checks both what they return and what is left on disk. One case makes the disk fail at each step
 * of a write in turn. Asynchronous calls are driven to their end by MainLoop, which hands back the
 * result or the error. The last cases need no disk: they check how an extension is cut from an
 * address and how a size is put into words.
 */
#include <doctest/doctest.h>

#include <fstream>

#include "Core/DiskFault.h"
#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"

using namespace Lark;
using Lark::Testing::TemporaryFolder;

namespace {

struct Folder : TemporaryFolder {
    std::string File(std::string const& name) const { return Path + "/" + name; }
    // Counts the direct entries only, and a folder is one of them: with "a/b/file" and nothing
    // else the result is 1.
    int CountFiles() const
    {
        return int(std::distance(std::filesystem::directory_iterator(Path), std::filesystem::directory_iterator()));
    }
};

struct History : IBinarySerializable {
    std::string Serialize() const override { return State; }
    // Empty data keeps the state, so reading a file that doesn't exist yet leaves "start" in
    // place.
    void Deserialize(std::string_view data) override
    {
        if (!data.empty())
            State = data;
    }

    std::string State = "start";
};

}

TEST_CASE("Whichever step of a write fails, the file is the old one or the new one and nothing else stays")
{
    Folder const folder;
    auto const path = folder.File("scores");
    auto const source = folder.File("source");
    int diskFullCount = 0;
    auto const subscription = IOUtils::OnDiskFull().Add([&] { ++diskFullCount; });

    for (auto const kind : {"write", "copy", "move", "write asynchronously"}) {
        CAPTURE(kind);
        // Fails the first step, then the second and so on. The loop ends with the first run in
        // which the operation is through before the fault's turn comes, so the number of steps
        // needn't be known here.
        for (int failAt = 1;; ++failAt) {
            IOUtils::FileWrite(path, "old");
            IOUtils::FileWrite(source, "new");
            diskFullCount = 0;

            // Made after the two preparing writes, so that only the operation under test can fail,
            // and gone at the end of each round, so that the next preparation works again.
            DiskFault const fault(failAt);
            bool isDone = false;
            // Compared as a std::string, because two char pointers would be compared by address.
            if (kind == std::string("write"))
                isDone = IOUtils::FileWrite(path, "new");
            else if (kind == std::string("copy"))
                isDone = IOUtils::FileCopy(source, path, true);
            else if (kind == std::string("move"))
                isDone = IOUtils::FileMove(source, path);
            else
                isDone = !MainLoop::RunUntilEnd(IOUtils::FileWriteAsync(path, "new"));

            // Exactly one of the two holds: a fault that struck must be reported, and without one
            // the operation must succeed.
            CHECK(isDone != fault.HasStruck());
            CHECK(IOUtils::FileRead(path) == (isDone ? "new" : "old"));
            CHECK(diskFullCount == (isDone ? 0 : 1));
            // A move that succeeded has taken the source already, the other outcomes leave it.
            // Once it is deleted, one file must remain; a forgotten temporary file would make it
            // two.
            IOUtils::FileDelete(source);
            CHECK(folder.CountFiles() == 1);
            if (!fault.HasStruck())
                break; // Every step has had its turn.
        }
    }
}

TEST_CASE("A write says when it can't be done")
{
    Folder const folder;

    CHECK_FALSE(IOUtils::FileWrite(folder.File("missing/scores"), "new"));
    CHECK(MainLoop::RunUntilEnd(IOUtils::FileWriteAsync(folder.File("missing/scores"), "new")) == Error::IOError());
    CHECK_FALSE(IOUtils::FileMove(folder.File("missing"), folder.File("scores")));
    CHECK_FALSE(IOUtils::FileMove(folder.Path, " "));
    CHECK(folder.CountFiles() == 0);

    IOUtils::FileWrite(folder.File("a"), "a");
    IOUtils::FileWrite(folder.File("b"), "b");
    // The last argument forbids overwriting, so the existing "b" keeps its content.
    CHECK_FALSE(IOUtils::FileCopy(folder.File("a"), folder.File("b"), false));
    CHECK(IOUtils::FileRead(folder.File("b")) == "b");
}

TEST_CASE("What was written is read again, whatever its size and bytes")
{
    Folder const folder;
    auto const path = folder.File("photo.jpg");
    // Zero bytes would end a C string early, and the last byte is no valid UTF-8, so a detour
    // through text would show.
    std::string data(3'000'001, '\0');
    data.back() = '\xFF';

    CHECK(IOUtils::FileWrite(path, data));
    CHECK(IOUtils::FileCopy(path, folder.File("copy"), false));
    CHECK(IOUtils::FileRead(folder.File("copy")) == data);
    CHECK(MainLoop::RunUntilEnd(IOUtils::FileReadAsync(path)) == data);
    CHECK(IOUtils::FileSize(path) == 3'000'001);
    // The photo and its copy, 3,000,001 bytes each.
    CHECK(IOUtils::DirSize(folder.Path) == 6'000'002);
    CHECK(IOUtils::FileRead(folder.File("missing")) == std::nullopt);
    CHECK(IOUtils::FileRead(folder.Path) == std::nullopt);
    CHECK(IOUtils::FileSize(folder.File("missing")) == 0);
}

TEST_CASE("A byte-order mark decides how a text is read")
{
    Folder const folder;
    auto const path = folder.File("text");
    using namespace std::string_literals;
    // In turn no mark, then those of UTF-8, UTF-16 in both byte orders and UTF-32. The last begins
    // with the same FF FE as little-endian UTF-16, so the longer mark has to be tried first. The s
    // suffix keeps the zero bytes in the strings.
    for (auto const& data : {"ä"s, "\xEF\xBB\xBFä"s, "\xFF\xFE\xE4\0"s, "\xFE\xFF\0\xE4"s, "\xFF\xFE\0\0\xE4\0\0\0"s}) {
        IOUtils::FileWrite(path, data);
        CHECK(IOUtils::FileReadText(path) == "ä");
    }
}

TEST_CASE("An object is kept as its bytes, and a missing file leaves it as it is")
{
    Folder const folder;
    auto const path = folder.File("history");
    History history;

    // Reading a missing file succeeds and also creates it, as the check for its existence shows.
    CHECK(IOUtils::FileReadBinary(path, history));
    CHECK(history.State == "start");
    CHECK(IOUtils::FileExists(path));

    history.State = "three routes";
    CHECK(IOUtils::FileWriteBinary(path, history));
    History restored;
    CHECK(IOUtils::FileReadBinary(path, restored));
    CHECK(restored.State == "three routes");
}

TEST_CASE("Clearing a folder deletes the files and keeps the folders")
{
    Folder const folder;
    auto const inner = folder.File("a/b");
    CHECK(IOUtils::DirEnsure(inner));
    // A folder that exists already is a success too.
    CHECK(IOUtils::DirEnsure(inner));
    IOUtils::FileWrite(inner + "/file", "1");
    IOUtils::FileWrite(folder.File("file"), "1");

    IOUtils::DirClear(folder.Path);
    CHECK(std::filesystem::is_directory(inner));
    CHECK(IOUtils::DirSize(folder.Path) == 0);
    // What is left is "a", which still holds the empty "b".
    CHECK(folder.CountFiles() == 1);

    // Without the flag a folder that has something in it stays, even if that is only another
    // folder.
    IOUtils::DirDelete(folder.File("a"), false);
    CHECK(std::filesystem::exists(inner));
    IOUtils::DirDelete(folder.File("a"), true);
    CHECK(folder.CountFiles() == 0);
    CHECK_FALSE(IOUtils::DirEnsure("/proc/lark"));
}

TEST_CASE("Touching a file makes it the latest")
{
    Folder const folder;
    auto const path = folder.File("file");
    IOUtils::FileWrite(path, "1");
    // Set back by two hours, the file shows a clear difference once it is touched; the tolerance
    // covers the time the test itself takes.
    std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now() - std::chrono::hours(2));
    auto const former = IOUtils::GetLastWriteTime(path);

    IOUtils::TouchNow(path);

    CHECK((IOUtils::GetLastWriteTime(path) - former).TotalHours() == doctest::Approx(2).epsilon(0.01));
    CHECK(IOUtils::GetLastWriteTime(folder.File("missing")).IsDefault());
}

TEST_CASE("Free space is measured, or -1")
{
    Folder const folder;
    CHECK(IOUtils::GetAvailableFreeSpace(folder.Path) > 0);
    CHECK(IOUtils::GetAvailableFreeSpace(folder.File("missing")) == -1);
    // An unknown amount doesn't count as low, although -1 is below every limit.
    CHECK_FALSE(IOUtils::CheckForLowDiskSpace(folder.File("missing")));
}

TEST_CASE("The extension is that of the last path segment")
{
    // The query is cut off before the last dot is looked for, otherwise this would give ".5" and
    // the third address ".png".
    CHECK(IOUtils::GetExtension("http://a.b/photo.jpg?size=1.5") == ".jpg");
    CHECK(IOUtils::GetExtension("/x/archive.tar.gz") == ".gz");
    CHECK(IOUtils::GetExtension("http://a.b/photo?name=c.png") == "");
    CHECK(IOUtils::GetExtension("") == "");
}

TEST_CASE("A size is shown in the unit that suits it")
{
    struct Row {
        int64_t Bytes;
        char const* Text;
    };
    // The unit is chosen before rounding: 1,048,575 bytes are still below 1 MB and round to 1024
    // KB. INT64_MIN has no positive counterpart in 64 bits, so its sign can't simply be flipped.
    for (auto const& row : std::initializer_list<Row>{
             {0, "0 B"},
             {1023, "1023 B"},
             {1024, "1 KB"},
             {1536, "1.5 KB"},
             {1'048'575, "1024 KB"},
             {1'048'576, "1 MB"},
             {-2048, "-2 KB"},
             {INT64_MAX, "8 EB"},
             {INT64_MIN, "-8 EB"},
         })
        CHECK(IOUtils::GetBytesReadable(row.Bytes) == row.Text);
}

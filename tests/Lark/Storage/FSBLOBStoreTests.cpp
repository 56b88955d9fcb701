/*
 * Checks a store that keeps each value as a file in one folder, through its direct and its
 * asynchronous calls. Errors come back as pointers, so a negated call means success. The second
 * test feeds it keys that point out of the folder, and then takes the folder away.
 */
#include <doctest/doctest.h>

#include <fstream>

#include "Core/MainLoop.h"
#include "Lark/Storage/FSBLOBStore.h"
#include "Core/TemporaryFolder.h"

using namespace Lark;
using namespace Lark::Storage;

TEST_CASE("Each key is a file, whose folder comes back when it has gone")
{
    Testing::TemporaryFolder const folder;
    FSBLOBStore store(folder.Path + "/images");
    std::string path;

    CHECK(!store.Has("a", path));
    CHECK(!store.Set({{"a", "first"}, {"b", ""}}));
    CHECK(store.Has("a", path));
    CHECK(store.Get("a").Value() == "first");
    // A missing key reads as empty text without an error, just like a stored empty value. Has and
    // GetHeader tell the two apart.
    CHECK(store.Get("missing").Value() == "");
    CHECK(store.GetHeader("a").Value().Size == 5);
    CHECK(store.GetHeader("missing").Error()->Code == 10001);

    CHECK(!store.Clear());
    CHECK(!store.Has("a", path));
    // Clear comes first, so this write also shows that the store can be filled again afterwards.
    CHECK(!MainLoop::RunUntilEnd(store.SetAsync({{"a", "second"}})));
    CHECK(MainLoop::RunUntilEnd(store.GetAsync("a")).Value() == "second");

    int count = 0;
    CHECK(!store.Walk([&count](std::string const& key, BLOBHeader const& header, IBLOB const& blob) {
        ++count;
        CHECK(key == "a");
        CHECK(header.Size == 6);
        CHECK(blob.Data().Value() == "second");
    }));
    CHECK(count == 1);
    store.Remove({"a"});
    CHECK(!store.Has("a", path));
}

TEST_CASE("A key never leaves its folder, and a file that can't be written is reported")
{
    Testing::TemporaryFolder const folder;
    std::ofstream(folder.Path + "/secret") << "secret";
    FSBLOBStore store(folder.Path + "/images");
    std::string path;
    for (auto const key : {"../secret", "/etc/hostname", "..", " "}) {
        CAPTURE(key);
        CHECK(!store.Has(key, path));
        CHECK(store.Get(key).Value() == "");
        CHECK(store.Set({{key, "changed"}}));
    }

    std::filesystem::remove_all(folder.Path + "/images");
    // With a file of that name in the way the folder can't be made again, so both ways of writing
    // have to report an error.
    std::ofstream(folder.Path + "/images") << "a file where the folder should be";
    CHECK(store.Set({{"a", "data"}})->Code == 10002);
    CHECK(MainLoop::RunUntilEnd(store.SetAsync({{"a", "data"}})));
}

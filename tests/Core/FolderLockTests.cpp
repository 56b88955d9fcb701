#include "Core/FolderLock.h"

#include <optional>

#include <doctest/doctest.h>

#include "Core/TemporaryFolder.h"

using namespace Lark;

TEST_CASE("A folder has one program at a time")
{
    Testing::TemporaryFolder const folder;
    std::optional<FolderLock> first(folder.Path);
    CHECK_FALSE(first->IsTaken());
    CHECK(FolderLock(folder.Path).IsTaken());
    CHECK(FolderLock(folder.Path).IsTaken()); // The second one hasn't lifted it.
    first.reset();
    CHECK_FALSE(FolderLock(folder.Path).IsTaken());
    CHECK_FALSE(FolderLock(folder.Path + "/missing").IsTaken()); // A full disk keeps nobody out.
}

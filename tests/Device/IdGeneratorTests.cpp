#include <doctest/doctest.h>

#include "Core/TemporaryFolder.h"
#include "Device/IdGenerator.h"
#include "Device/Preferences.h"

using namespace Lark::Device;

TEST_CASE("Local ids count down and are stored before anybody gets them")
{
    Lark::Testing::TemporaryFolder const folder;
    auto const path = folder.Path + "/preferences.json";
    StandIn<FilePreferences> const preferences(path);

    CHECK(IdGenerator::Next() == -1);
    CHECK(IdGenerator::Next() == -2);
    CHECK(FilePreferences(path).GetInt("GlobalIdGenerator") == -2);
    IdGenerator::Pass(-1);
    IdGenerator::Pass(1000);
    CHECK(IdGenerator::Next() == -3);
    IdGenerator::Pass(-10);
    CHECK(IdGenerator::Next() == -11);
}

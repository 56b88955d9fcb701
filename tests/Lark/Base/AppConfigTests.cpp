/*
 * Runs AppConfig::Apply against a temporary data folder and in-memory preferences, with files
 * written beforehand to see which ones survive. Further down, cover picture addresses are sorted
 * into none, a default one or a custom one.
 */
#include "Lark/Base/AppConfig.h"

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Device/Preferences.h"
#include "Device/SystemInfo.h"

using namespace Lark;

namespace {

struct Phone {
    Phone() { Info->DataFolder = Folder.Path; }

    Testing::TemporaryFolder Folder;
    Device::StandIn<Device::SimulatedSystemInfo> Info;
    Device::StandIn<Device::MemoryPreferences> Preferences;
};

}

TEST_CASE("The first start of a build clears the cache, the second one only what lies outside its folders")
{
    // Stands before the config, so that its paths are asked for with the temporary data folder in
    // place.
    Phone const phone;
    AppConfig config;
    auto const cached = config.CachingSettings.CachePath("images") + "/picture";
    auto const leftByUpload = config.CachingSettings.GetTempFile();
    IOUtils::DirEnsure(config.CachingSettings.CachePath("images"));
    auto const kept = config.CachingSettings.DataPath("localization.csv");
    auto const history = config.RoutingConfig.HistoryFileConfig.FilePath();
    auto const write = [&] {
        for (auto const& path : {cached, kept, history})
            CHECK(IOUtils::FileWrite(path, "content"));
    };

    for (int const build : {1, 2}) {
        // The preferences outlive the round, so build 2 finds what build 1 has left there and
        // still counts as new.
        config.BuildNumber = build;
        write();
        // The 7 bytes of "content" in the cached picture; the localization and history files don't
        // count.
        CHECK(config.CachingSettings.CacheSize() == 7);
        config.Apply();
        CHECK(!IOUtils::FileExists(cached));
        CHECK(!IOUtils::FileExists(history));
        CHECK(IOUtils::FileExists(kept));
        write();
        CHECK(IOUtils::FileWrite(leftByUpload, "content"));
        config.Apply();
        CHECK(!IOUtils::FileExists(leftByUpload));
        CHECK(IOUtils::FileExists(cached));
        CHECK(IOUtils::FileExists(history));
    }
}

TEST_CASE("Cover pictures are told apart by their address")
{
    DefaultProfileSettings const settings;
    CHECK(settings.GetCoverImageType("") == "none");
    // The query is cut off, and the name begins at "defaults/".
    CHECK(settings.GetCoverImageType("http://a/defaults/default_cover_1.jpg?b") == "defaults/default_cover_1.jpg");
    CHECK(settings.GetCoverImageType("http://a/b.jpg") == "custom");
}

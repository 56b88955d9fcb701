/*
 * Saves preferences to files in temporary folders and reads them back through another object, so
 * that only what reached the file counts. Other tests cover a broken file, a path that can't be
 * written, and saves that must leave the file alone.
 */
#include <doctest/doctest.h>

#include <filesystem>
#include <fstream>

#include "Core/TemporaryFolder.h"
#include "Device/Preferences.h"

using namespace Lark::Device;
using Lark::Testing::TemporaryFolder;

TEST_CASE("Saved preferences come back with their types, in a file for the owner only")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/preferences.json";
    {
        FilePreferences preferences(path);
        CHECK(preferences.GetInt("count", 7) == 7);
        preferences.SetInt("count", -3);
        preferences.SetFloat("share", 2);
        preferences.SetString("empty", "");
        // The byte \xff isn't valid UTF-8, which JSON text requires, yet it must come back
        // unchanged.
        preferences.SetString("text", "Søren \"7\"\n\xff");
        preferences.SetInt("gone", 1);
        preferences.DeleteKey("gone");
        CHECK(preferences.Save());
    }
    // Mode 0600, with no bit more for group or others.
    CHECK((std::filesystem::status(path).permissions() & std::filesystem::perms::all)
        == (std::filesystem::perms::owner_read | std::filesystem::perms::owner_write));

    FilePreferences const preferences(path);
    CHECK(preferences.GetInt("count") == -3);
    CHECK(preferences.GetFloat("share") == 2.0f);
    CHECK(preferences.GetString("text") == "Søren \"7\"\n\xff");
    CHECK(preferences.HasKey("empty")); // An empty text isn't a missing one.
    CHECK(preferences.GetString("empty", "default") == "");
    CHECK(!preferences.HasKey("gone"));
    // A number isn't turned into text: a value of another type gives the default, as a missing one
    // does.
    CHECK(preferences.GetString("count", "another type") == "another type");
}

TEST_CASE("A preference file that can't be read is set aside")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/preferences.json";
    // The closing brace is missing.
    std::ofstream(path) << "{\"count\": 3";

    FilePreferences preferences(path);

    CHECK(!preferences.HasKey("count"));
    // The old content keeps a name of its own, so the save below doesn't overwrite it.
    CHECK(std::filesystem::exists(path + ".broken"));
    preferences.SetInt("count", 4);
    CHECK(preferences.Save());
    CHECK(FilePreferences(path).GetInt("count") == 4);
}

TEST_CASE("Preferences that can't be written say so")
{
    FilePreferences preferences("/nowhere/preferences.json");
    preferences.SetInt("count", 4);
    CHECK(!preferences.Save());
    // The value stays in memory although saving failed.
    CHECK(preferences.GetInt("count") == 4);
}

TEST_CASE("Preferences are written only when a value has changed")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/preferences.json";
    FilePreferences preferences(path);
    auto const setAll = [&] {
        preferences.SetInt("count", 0);
        preferences.SetFloat("share", 0.5f);
        preferences.SetString("text", "");
        preferences.DeleteKey("missing");
        preferences.Save();
    };
    setAll();
    // Removing the file makes a needless write visible, as that would bring it back.
    REQUIRE(std::filesystem::remove(path));
    // The same values again, and the deletion of a key that isn't there, are no change.
    setAll();
    CHECK_FALSE(std::filesystem::exists(path));

    preferences.SetFloat("count", 0); // Another type.
    // The number equals the saved 0, but the change from int to float is enough to write again.
    preferences.Save();
    CHECK(std::filesystem::exists(path));
}

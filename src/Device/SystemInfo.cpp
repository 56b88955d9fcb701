/*
 * Describes a Linux desktop from environment variables, the C library and GLib. The data folder is
 * settled once, in the constructor, while the locale is read anew at each call. DeviceId is kept
 * in Preferences, whose own creation asks SystemInfo for the data folder; the constructor must
 * therefore not use Preferences, or the two would create each other without end.
 */
#include "Device/SystemInfo.h"

#include <cstdlib>
#include <filesystem>
#include <random>

#include <glib.h>
#include <unistd.h>

#include "Device/Preferences.h"

namespace Lark::Device {

namespace {

std::string Variable(char const* name)
{
    auto const value = std::getenv(name);
    return value ? value : "";
}

// "da_DK.UTF-8"
std::string Locale()
{
    // In order of precedence: LC_ALL overrides the others, and LANG is the fallback.
    for (auto const name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        if (auto const value = Variable(name); !value.empty())
            return value;
    }
    return {};
}

std::string FindDataFolder()
{
    if (auto const folder = Variable("LARK_DATA"); !folder.empty())
        return folder;
    if (auto const folder = Variable("XDG_DATA_HOME"); !folder.empty())
        return folder + "/lark";
    return Variable("HOME") + "/.local/share/lark";
}

std::string MakeId()
{
    // 32 digits of 4 random bits each make 128 bits.
    std::random_device random;
    std::string id;
    for (int i = 0; i < 32; ++i)
        id += "0123456789abcdef"[random() % 16];
    return id;
}

class DesktopInfo final : public SystemInfo {
public:
    DesktopInfo() : _dataFolder(FindDataFolder())
    {
        // Others on this machine have no business in it.
        std::error_code error;
        // True only if the folder was made just now, so one that existed keeps its permissions.
        // With the error code, a failure doesn't throw.
        if (std::filesystem::create_directories(_dataFolder, error))
            std::filesystem::permissions(_dataFolder, std::filesystem::perms::owner_all, error);
    }

    std::string PlatformName() const override { return "Linux"; }

    std::string Language() const override
    {
        auto const locale = Locale();
        // "da_DK.UTF-8" gives "da". "C", "POSIX" and a three-letter "fil_PH" fail the test and
        // give "en".
        return locale.size() >= 2 && (locale.size() == 2 || locale[2] == '_' || locale[2] == '.') ? locale.substr(0, 2)
                                                                                                  : "en";
    }

    std::string Country() const override
    {
        auto const locale = Locale();
        return locale.size() >= 5 && locale[2] == '_' ? locale.substr(3, 2) : "";
    }

    // Dividing before multiplying keeps the numbers small: 4194304 pages of 4096 bytes become
    // 4096, then 16777216, and finally 16384.
    int MemoryMegabytes() const override { return int(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024); }

    std::string DeviceId() const override
    {
        auto& preferences = Preferences::Get();
        auto id = preferences.GetString("DeviceId");
        if (id.empty()) {
            id = MakeId();
            preferences.SetString("DeviceId", id);
            preferences.Save();
        }
        return id;
    }

    std::string PersistentDataFolder() const override { return _dataFolder; }

    std::string PicturesFolder() const override
    {
        auto const folder = g_get_user_special_dir(G_USER_DIRECTORY_PICTURES);
        return folder && folder != Variable("HOME") ? folder : ""; // Home stands for a folder that was switched off.
    }

private:
    std::string _dataFolder;
};

}

std::unique_ptr<SystemInfo> SystemInfo::Create() { return std::make_unique<DesktopInfo>(); }

}

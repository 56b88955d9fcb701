#include "Device/Preferences.h"

#include <cmath>
#include <cstdio>
#include <fstream>
#include <iterator>

#include <fcntl.h>
#include <unistd.h>

#include <boost/json.hpp>

#include "Core/Log.h"
#include "Device/SystemInfo.h"

namespace Lark::Device {

namespace {

    // Only the owner can read the file: credentials of sign-in providers are among the values.
    bool WriteFile(std::string const& path, std::string_view text)
    {
        auto const newPath = path + ".new";
        int const file = open(newPath.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
        if (file < 0)
            return false;
        while (!text.empty()) {
            auto const written = write(file, text.data(), text.size());
            if (written <= 0)
                break;
            text.remove_prefix(std::size_t(written));
        }
        bool const isComplete = text.empty() && fsync(file) == 0;
        return close(file) == 0 && isComplete && std::rename(newPath.c_str(), path.c_str()) == 0;
    }

}

FilePreferences::FilePreferences(std::string path)
    : _path(std::move(path))
{
    std::ifstream file(_path, std::ios::binary);
    if (!file)
        return;
    std::string const text { std::istreambuf_iterator<char>(file), {} };
    boost::system::error_code error;
    auto const values = boost::json::parse(text, error);
    if (error || !values.is_object()) {
        Log::Error("The preferences can't be read and are set aside: " + _path);
        std::rename(_path.c_str(), (_path + ".broken").c_str());
        return;
    }
    for (auto const& [key, value] : values.get_object()) {
        if (value.is_int64())
            _values.insert_or_assign(std::string(key), int(value.get_int64()));
        else if (value.is_double())
            _values.insert_or_assign(std::string(key), float(value.get_double()));
        else if (value.is_string())
            _values.insert_or_assign(std::string(key), std::string(value.get_string()));
    }
}

FilePreferences::~FilePreferences() { Save(); }

void FilePreferences::SetInt(std::string_view key, int value)
{
    MemoryPreferences::SetInt(key, value);
    _hasChanged = true;
}
void FilePreferences::SetFloat(std::string_view key, float value)
{
    // JSON knows no other numbers.
    MemoryPreferences::SetFloat(key, std::isfinite(value) ? value : 0);
    _hasChanged = true;
}
void FilePreferences::SetString(std::string_view key, std::string_view value)
{
    MemoryPreferences::SetString(key, value);
    _hasChanged = true;
}
void FilePreferences::DeleteKey(std::string_view key)
{
    MemoryPreferences::DeleteKey(key);
    _hasChanged = true;
}
void FilePreferences::DeleteAll()
{
    MemoryPreferences::DeleteAll();
    _hasChanged = true;
}

bool FilePreferences::Save()
{
    if (!_hasChanged)
        return true;
    boost::json::object values;
    for (auto const& [key, value] : _values) {
        if (auto const number = std::get_if<int>(&value))
            values.emplace(key, *number);
        else if (auto const fraction = std::get_if<float>(&value))
            values.emplace(key, double(*fraction)); // Written with an exponent, so that it is read as a fraction again.
        else
            values.emplace(key, std::get<std::string>(value));
    }
    if (!WriteFile(_path, boost::json::serialize(values))) {
        Log::Error("The preferences can't be written: " + _path);
        return false;
    }
    _hasChanged = false;
    return true;
}

std::unique_ptr<Preferences> Preferences::Create()
{
    return std::make_unique<FilePreferences>(SystemInfo::Get().PersistentDataFolder() + "/preferences.json");
}

}

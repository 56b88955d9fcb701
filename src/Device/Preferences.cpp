/*
 * Loads typed values from a JSON file into the inherited map and writes the whole map back. Reads
 * are answered from memory by MemoryPreferences; the setters here only find out first whether
 * anything will differ and note it in _hasChanged. Save does nothing without that note, and the
 * destructor calls it too, so a normal exit keeps changes that nobody saved.
 */
#include "Device/Preferences.h"

#include <cmath>
#include <cstdio>

#include <boost/json.hpp>

#include "Core/IOUtils.h"
#include "Core/Log.h"
#include "Device/SystemInfo.h"

namespace Lark::Device {

namespace {

// True only if the key holds an equal value of this very type. Replacing the int 1 by the float 1
// is therefore a change and gets saved.
template<typename T>
bool Holds(auto const& values, std::string_view key, auto const& value)
{
    auto const found = values.find(key);
    auto const held = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return held && *held == value;
}

}

FilePreferences::FilePreferences(std::string path) : _path(std::move(path))
{
    IOUtils::OnDiskFull(); // What is made before the preferences is still there when they are saved at the end.
    auto const text = IOUtils::FileRead(_path);
    if (!text)
        return;
    boost::system::error_code error;
    auto const values = boost::json::parse(*text, error, {}, {.allow_invalid_utf8 = true});
    if (error || !values.is_object()) {
        Log::Error("The preferences can't be read and are set aside: " + _path);
        // Moved away first, as the next Save would otherwise overwrite the only copy.
        std::rename(_path.c_str(), (_path + ".broken").c_str());
        return;
    }
    for (auto const& [key, value] : values.get_object()) {
        // Entries of other kinds, such as true, null or an array, are skipped and vanish from the
        // file with the next save that writes.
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
    // Compare before storing: afterwards the old and the new value would be equal and no change
    // would be noticed.
    _hasChanged |= !Holds<int>(_values, key, value);
    MemoryPreferences::SetInt(key, value);
}
void FilePreferences::SetFloat(std::string_view key, float value)
{
    auto const number = std::isfinite(value) ? value : 0; // JSON knows no others.
    _hasChanged |= !Holds<float>(_values, key, number);
    MemoryPreferences::SetFloat(key, number);
}
void FilePreferences::SetString(std::string_view key, std::string_view value)
{
    _hasChanged |= !Holds<std::string>(_values, key, value);
    MemoryPreferences::SetString(key, value);
}
void FilePreferences::DeleteKey(std::string_view key)
{
    _hasChanged |= HasKey(key);
    MemoryPreferences::DeleteKey(key);
}
void FilePreferences::DeleteAll()
{
    _hasChanged |= !_values.empty();
    MemoryPreferences::DeleteAll();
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
    // On failure _hasChanged stays set, so a later Save or the destructor tries again.
    if (!IOUtils::FileWrite(_path, boost::json::serialize(values))) {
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

#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "Device/Provided.h"

namespace Lark::Device {

// Small persistent values of the device: switches, counters, choices. Each value is stored with its type; reading it as
// another type returns the default.
class Preferences : public Provided<Preferences> {
public:
    virtual int GetInt(std::string_view key, int defaultValue = 0) const = 0;
    virtual float GetFloat(std::string_view key, float defaultValue = 0) const = 0;
    virtual std::string GetString(std::string_view key, std::string_view defaultValue = {}) const = 0;
    virtual bool HasKey(std::string_view key) const = 0;

    virtual void SetInt(std::string_view key, int value) = 0;
    virtual void SetFloat(std::string_view key, float value) = 0;
    virtual void SetString(std::string_view key, std::string_view value) = 0;
    virtual void DeleteKey(std::string_view key) = 0;
    virtual void DeleteAll() = 0;

    // Writes the changes to disk; until then they are only in memory. False on failure, which keeps the previously
    // saved values.
    virtual bool Save() = 0;

    static std::unique_ptr<Preferences> Create();
};

// Keeps the values in memory only.
class MemoryPreferences : public Preferences {
public:
    int GetInt(std::string_view key, int defaultValue = 0) const override { return Find(key, defaultValue); }
    float GetFloat(std::string_view key, float defaultValue = 0) const override { return Find(key, defaultValue); }
    std::string GetString(std::string_view key, std::string_view defaultValue = {}) const override
    {
        return Find(key, std::string(defaultValue));
    }
    bool HasKey(std::string_view key) const override { return _values.find(key) != _values.end(); }

    void SetInt(std::string_view key, int value) override { _values.insert_or_assign(std::string(key), value); }
    void SetFloat(std::string_view key, float value) override { _values.insert_or_assign(std::string(key), value); }
    void SetString(std::string_view key, std::string_view value) override
    {
        _values.insert_or_assign(std::string(key), std::string(value));
    }
    void DeleteKey(std::string_view key) override
    {
        if (auto const found = _values.find(key); found != _values.end())
            _values.erase(found);
    }
    void DeleteAll() override { _values.clear(); }
    bool Save() override { return true; }

protected:
    using Value = std::variant<int, float, std::string>;

    std::map<std::string, Value, std::less<>> _values;

private:
    template<typename T>
    T Find(std::string_view key, T defaultValue) const
    {
        auto const found = _values.find(key);
        auto const value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : defaultValue;
    }
};

// Keeps the values in one JSON file, which is replaced atomically.
class FilePreferences final : public MemoryPreferences {
public:
    // A file that can't be read is set aside as "PATH.broken", and the store starts empty.
    explicit FilePreferences(std::string path);
    ~FilePreferences() override;

    void SetInt(std::string_view key, int value) override;
    void SetFloat(std::string_view key, float value) override;
    void SetString(std::string_view key, std::string_view value) override;
    void DeleteKey(std::string_view key) override;
    void DeleteAll() override;
    bool Save() override;

private:
    std::string _path;
    bool _hasChanged = false;
};

}

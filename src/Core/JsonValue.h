#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Lark {

struct JsonMember;

// Any JSON value. Objects keep the order of their members.
//
//     auto const body = JsonValue::Object({ { "Type", 1 }, { "TargetId", "7" }, { "Reason", nullptr } });
//     int const level = settings["ShoutOuts"]["Level"].AsInt(3);    // Whatever is missing on the way gives 3.
class JsonValue {
public:
    JsonValue();
    JsonValue(std::nullptr_t);
    JsonValue(bool value);
    JsonValue(int value);
    JsonValue(int64_t value);
    JsonValue(double value);
    JsonValue(char const* value);
    JsonValue(std::string_view value);
    JsonValue(std::string value);
    static JsonValue Object(std::initializer_list<JsonMember> members = {});
    static JsonValue List(std::initializer_list<JsonValue> items = {});

    JsonValue(JsonValue const&);
    JsonValue(JsonValue&&) noexcept;
    JsonValue& operator=(JsonValue const&);
    JsonValue& operator=(JsonValue&&) noexcept;
    ~JsonValue();

    bool IsNull() const { return _content.index() == 0; }
    bool IsInteger() const { return std::holds_alternative<int64_t>(_content); }
    bool IsNumber() const { return IsInteger() || std::holds_alternative<double>(_content); }
    bool IsText() const { return std::holds_alternative<std::string>(_content); }
    bool IsList() const { return std::holds_alternative<std::vector<JsonValue>>(_content); }
    bool IsObject() const { return std::holds_alternative<std::vector<JsonMember>>(_content); }

    // The value as that type, or the given one when it is null or can't be converted. Numbers and bools may come as
    // text.
    bool AsBool(bool otherwise = false) const;
    int AsInt(int otherwise = 0) const;
    int64_t AsInt64(int64_t otherwise = 0) const;
    double AsDouble(double otherwise = 0) const;
    std::string AsText(std::string_view otherwise = {}) const;

    // A member or an item; null when there is none. Of equal keys the last one counts.
    JsonValue const& operator[](std::string_view key) const;
    JsonValue const& operator[](char const* key) const { return (*this)[std::string_view(key)]; }
    JsonValue const& operator[](int index) const;
    bool Has(std::string_view key) const;

    // Empty for everything but lists and objects.
    std::vector<JsonValue> const& Items() const;
    std::vector<JsonMember> const& Members() const;

    // These make a list or an object of a value that isn't one yet. `Set` replaces a member of the same key.
    JsonValue& Add(JsonValue item);
    JsonValue& Set(std::string_view key, JsonValue value);
    void Remove(std::string_view key);

    friend bool operator==(JsonValue const& left, JsonValue const& right);

private:
    friend class JsonReader;
    JsonValue& Append(std::string_view key); // Doesn't check for an existing member with the same key.

    std::variant<std::monostate, bool, int64_t, double, std::string, std::vector<JsonValue>, std::vector<JsonMember>>
        _content;
};

struct JsonMember {
    std::string Key;
    JsonValue Value;

    friend bool operator==(JsonMember const& left, JsonMember const& right);
};

}

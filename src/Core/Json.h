// Records, lists, maps and JsonValue from and to JSON text.
//
//     std::string const text = Json::Write(player);
//     Result<Player> const player = Json::Read<Player>(text);
//
// Reading: keys match ignoring case, unknown ones are skipped, null and what is missing leave the default. An empty
// text counts as null for everything but texts. Numbers and bools may come as text.
#pragma once

#include <string>
#include <string_view>

#include "Core/Result.h"
#include "Core/ValueType.h"

namespace Lark {

struct JsonOptions {
    bool ForRequest = false; // A request body: members marked LocalOnly are left out, properties come before fields.
    bool SkipNulls = false; // Leaves out members without a value.
    bool SkipDefaults = false; // Leaves out members that are 0, false, empty or without a value.
    bool ByName = false; // Uses the members' names instead of their JSON keys.
    bool IsIndented = false;
};

namespace Json {

// Empty if the value can't be written, which only happens with endless nesting.
std::string Write(ValueType const& type, void const* value, JsonOptions const& options = {});

// Null on success. After an error what was read up to there has been stored.
ErrorPtr Read(std::string_view text, ValueType const& type, void* value);

template<typename T>
std::string Write(T const& value, JsonOptions const& options = {})
{
    return Write(*TypeOf<T>, &value, options);
}

// Reads into an existing object; members missing from the JSON keep their values.
template<typename T>
ErrorPtr ReadInto(T& value, std::string_view text)
{
    return Read(text, *TypeOf<T>, &value);
}

template<typename T>
Result<T> Read(std::string_view text)
{
    T value{};
    if (auto const error = ReadInto(value, text))
        return error;
    return value;
}

}

}

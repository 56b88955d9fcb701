/*
 * Reads and changes JSON records without trusting their shape: a missing member or a wrong type
 * ends in a fallback or an empty value, not an exception. Parse is the exception to this.
 */
#include "Backend/Json.h"

#include <cmath>

namespace Lark::Backend {

Json const& Member(JsonObject const& record, std::string_view name)
{
    // Static, so that the reference returned stays valid after the call.
    static Json const none;
    auto const* value = record.if_contains(name);
    return value ? *value : none;
}

Json const& Member(Json const& record, std::string_view name)
{
    static JsonObject const none;
    auto const* object = record.if_object();
    return Member(object ? *object : none, name);
}

std::string ToText(Json const& value, std::string_view fallback)
{
    auto const* text = value.if_string();
    return std::string(text ? std::string_view(*text) : fallback);
}

int64_t ToInteger(Json const& value, int64_t fallback)
{
    if (auto const* number = value.if_int64())
        return *number;
    auto const* real = value.if_double();
    // Cuts off the fraction, 3.9 to 3. The limit keeps the conversion within int64_t, and NaN
    // fails it too.
    return real && std::abs(*real) < 1e15 ? int64_t(*real) : fallback;
}

double ToReal(Json const& value, double fallback)
{
    if (auto const* real = value.if_double())
        return *real;
    auto const* number = value.if_int64();
    return number ? double(*number) : fallback;
}

JsonArray const& ToList(Json const& value)
{
    static JsonArray const none;
    auto const* list = value.if_array();
    return list ? *list : none;
}

JsonArray& EditList(JsonObject& record, std::string_view name)
{
    // Adds the member as null if it is missing.
    Json& value = record[name];
    return value.is_array() ? value.as_array() : value.emplace_array();
}

Json Parse(std::string_view text) { return boost::json::parse(text); }

// Goes one level deep: a nested object is replaced whole, and a null is stored rather than
// removing the member.
void Merge(JsonObject& record, JsonObject const& changes)
{
    for (auto const& [name, value] : changes)
        record[name] = value;
}

}

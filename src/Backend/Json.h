#pragma once

#include <string>
#include <string_view>
#include <type_traits>

#include <boost/json.hpp>

// The server keeps records as the JSON documents that its clients send, members that it doesn't know included.
namespace Lark::Backend {

using Json = boost::json::value;
using JsonObject = boost::json::object;
using JsonArray = boost::json::array;

template<typename T>
concept Record = std::is_same_v<T, Json> || std::is_same_v<T, JsonObject>;

// The member, or null when it is missing or `record` is no object.
Json const& Member(JsonObject const& record, std::string_view name);
Json const& Member(Json const& record, std::string_view name);

// A value in the wanted type. Any other type gives the fallback.
std::string ToText(Json const& value, std::string_view fallback);
int64_t ToInteger(Json const& value, int64_t fallback);
double ToReal(Json const& value, double fallback);
JsonArray const& ToList(Json const& value);

// The member in the wanted type. What is missing or has another type gives the fallback.
template<Record T>
std::string Text(T const& record, std::string_view name, std::string_view fallback = {})
{
    return ToText(Member(record, name), fallback);
}
template<Record T>
int64_t Integer(T const& record, std::string_view name, int64_t fallback = 0)
{
    return ToInteger(Member(record, name), fallback);
}
template<Record T>
double Real(T const& record, std::string_view name, double fallback = 0)
{
    return ToReal(Member(record, name), fallback);
}
template<Record T>
bool Flag(T const& record, std::string_view name)
{
    auto const* flag = Member(record, name).if_bool();
    return flag && *flag;
}
template<Record T>
JsonArray const& List(T const& record, std::string_view name)
{
    return ToList(Member(record, name));
}

// Of a record that nobody holds, these give a copy.
inline Json Member(Json const&& record, std::string_view name) { return Member(record, name); }
inline Json Member(JsonObject const&& record, std::string_view name) { return Member(record, name); }
template<Record T>
JsonArray List(T const&& record, std::string_view name)
{
    return ToList(Member(record, name));
}

// The member as a list that can be changed. Anything else becomes an empty list first.
JsonArray& EditList(JsonObject& record, std::string_view name);

// Throws std::exception for a text that is no JSON.
Json Parse(std::string_view text);

// Every member of `changes` replaces the one in `record`.
void Merge(JsonObject& record, JsonObject const& changes);

}

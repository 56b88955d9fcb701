#include "Device/Http.h"

#include <algorithm>

namespace Lark::Device {

namespace {

char ToLower(char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; }

bool IsSameName(std::string_view left, std::string_view right)
{
    return std::equal(
        left.begin(), left.end(), right.begin(), right.end(), [](char a, char b) { return ToLower(a) == ToLower(b); });
}

}

std::string_view ToString(HTTPMethod method)
{
    switch (method) {
    case HTTPMethod::GET:
        return "GET";
    case HTTPMethod::HEAD:
        return "HEAD";
    case HTTPMethod::POST:
        return "POST";
    case HTTPMethod::PUT:
        return "PUT";
    case HTTPMethod::DELETE:
        return "DELETE";
    case HTTPMethod::PATCH:
        return "PATCH";
    case HTTPMethod::OPTIONS:
        return "OPTIONS";
    }
    return "GET";
}

std::string_view ToString(HttpState state)
{
    switch (state) {
    case HttpState::Finished:
        return "Finished";
    case HttpState::Error:
        return "Error";
    case HttpState::Aborted:
        return "Aborted";
    case HttpState::ConnectionTimedOut:
        return "ConnectionTimedOut";
    case HttpState::TimedOut:
        return "TimedOut";
    }
    return "Unknown";
}

void HttpHeaders::Set(std::string_view name, std::string value)
{
    std::erase_if(_entries, [name](Entry const& entry) { return IsSameName(entry.first, name); });
    _entries.emplace_back(std::string(name), std::move(value));
}

std::string const* HttpHeaders::Find(std::string_view name) const
{
    auto const found = std::find_if(
        _entries.begin(), _entries.end(), [name](Entry const& entry) { return IsSameName(entry.first, name); });
    return found == _entries.end() ? nullptr : &found->second;
}

std::string HttpHeaders::Get(std::string_view name) const
{
    auto const value = Find(name);
    return value ? *value : std::string();
}

}

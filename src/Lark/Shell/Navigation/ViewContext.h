#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Lark::Shell {

// What an opened view gets: the parameters of its route, and how it was reached.
struct ViewContext {
    std::map<std::string, std::string, std::less<>> RouteParams;
    bool IsRefresh = false; // The route was opened again while it was open.
    bool IsGameView = false;
    bool IsGamePlayView = false;
    bool IsRestorable = false;

    std::string GetParamOrDefault(std::string_view key, std::string_view defaultValue = {}) const
    {
        auto const found = RouteParams.find(key);
        return found == RouteParams.end() ? std::string(defaultValue) : found->second;
    }
    // For parameters that the view can't do without.
    std::string const& GetParam(std::string_view key) const;

    std::string ToString() const;
};

// Thrown by a view whose route lacks a parameter; the message is its name.
class RouteParamMissingException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

}

#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "Core/EnumNames.h"
#include "Core/ValueType.h"

namespace Lark::Api {

// The value of a header, query parameter or form field in the server's format: "True", an enumerator's name, a number
// with a decimal point. A missing value isn't sent.
class RequestValue {
public:
    RequestValue(std::nullopt_t) {}
    RequestValue(std::string text) : _text(std::move(text)) {}
    RequestValue(std::string_view text) : _text(text) {}
    RequestValue(char const* text) : _text(text ? text : "") {}
    template<std::same_as<bool> T>
    RequestValue(T value) : _text(value ? "True" : "False")
    {
    }
    template<std::integral T>
        requires(!std::same_as<T, bool>)
    RequestValue(T value) : _text(std::to_string(value))
    {
    }
    template<std::floating_point T>
    RequestValue(T value) : _text(NumberText(value))
    {
    }
    template<typename T>
        requires std::is_enum_v<T>
    RequestValue(T value) : _text(EnumText(value))
    {
    }
    template<typename T>
    RequestValue(std::optional<T> const& value)
        : RequestValue(value ? RequestValue(*value) : RequestValue(std::nullopt))
    {
    }

    std::string const& Text() const { return _text; }

private:
    std::string _text;
};

}

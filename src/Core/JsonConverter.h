#pragma once

#include <functional>

#include "Core/Json.h"

namespace Lark::JsonConverter {

// Empty when the value can't be written: there is nothing to send then.
template<typename T>
std::string To(T const& value)
{
    return Json::Write(value);
}

template<typename T>
Result<T> From(std::string_view text)
{
    return Json::Read<T>(text);
}

// "[a,b]" of texts that are finished JSON values. Those that `convert` has no text for are left out.
template<typename T>
std::string To(std::vector<T> const& options, std::function<std::optional<std::string>(T const&)> const& convert)
{
    std::string text = "[";
    for (auto const& option : options) {
        if (auto const converted = convert(option))
            text += (text.size() > 1 ? "," : "") + *converted;
    }
    return text + "]";
}

}

#include "Core/QueryUtils.h"

#include <charconv>

#include <fmt/format.h>

namespace Lark::QueryUtils {

std::string_view RemoveQuery(std::string_view url) { return url.substr(0, url.find('?')); }

bool CompareUrlWithoutQuery(std::string_view left, std::string_view right)
{
    return RemoveQuery(left) == RemoveQuery(right);
}

std::map<std::string, std::string> ParseQuery(std::string_view text)
{
    std::map<std::string, std::string> values;
    while (!text.empty()) {
        auto const end = text.find_first_of("&?=");
        if (end == std::string_view::npos)
            break;
        auto const name = text.substr(0, end);
        bool const hasValue = text[end] == '=' && !name.empty();
        text.remove_prefix(end + 1);
        if (!hasValue)
            continue;
        auto const value = text.substr(0, text.find_first_of("&?="));
        values.insert_or_assign(std::string(name), std::string(value));
        text.remove_prefix(value.size());
    }
    return values;
}

std::string CreateQuery(std::map<std::string, std::string> const& values)
{
    std::string query;
    for (auto const& [name, value] : values)
        query += fmt::format("{}{}={}", query.empty() ? '?' : '&', UrlEncode(name), UrlEncode(value));
    return query;
}

std::string UrlEncode(std::string_view text, std::string_view alsoPlain)
{
    std::string encoded;
    for (char const character : text) {
        bool const isPlain = (character >= 'A' && character <= 'Z') || (character >= 'a' && character <= 'z')
            || (character >= '0' && character <= '9')
            || std::string_view("-._~").find(character) != std::string_view::npos
            || alsoPlain.find(character) != std::string_view::npos;
        if (isPlain)
            encoded += character;
        else
            encoded += fmt::format("%{:02X}", static_cast<unsigned char>(character));
    }
    return encoded;
}

std::string UrlDecode(std::string_view text)
{
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        auto const digits = text.substr(i + 1, 2);
        auto const end = digits.data() + digits.size();
        if (text[i] == '%' && digits.size() == 2 && std::from_chars(digits.data(), end, byte, 16).ptr == end) {
            decoded += char(byte);
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

}

/*
 * Turns an HTTP request into log text, replacing values by a fixed mask according to the names
 * they stand under. AsStringForLog sends the address through MaskUrl and the body through
 * MaskSecrets, which picks the JSON or the form scanner. Both scanners and the header loop share
 * IsSecret. The functions keep no state and work on copies, so the request itself stays unchanged.
 */
#include "Device/HttpRequestExtensions.h"

#include <algorithm>

namespace Lark::Device::HttpRequestExtensions {

namespace {

constexpr std::string_view Mask = "****";

// "password" and "token" match anywhere, so "refresh_token" counts; the other names must match in
// full. Only ASCII letters are lowered, independent of the locale.
bool IsSecret(std::string_view name)
{
    std::string lower(name);
    std::transform(lower.begin(), lower.end(), lower.begin(),
        [](char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; });
    return lower.find("password") != std::string::npos || lower.find("token") != std::string::npos
        || lower == "authorization" || lower == "code_verifier" || lower == "joincode" || lower == "gamecode"
        || lower == "viewcode";
}

// The position after the text literal that starts at `start`.
std::size_t SkipText(std::string_view json, std::size_t start)
{
    // An escaped character is stepped over, so \" doesn't end the text. Unterminated text runs to
    // the end of the input.
    for (auto i = start + 1; i < json.size(); ++i) {
        if (json[i] == '\\')
            ++i;
        else if (json[i] == '"')
            return i + 1;
    }
    return json.size();
}

// Gives json.size() rather than npos when only blanks remain, so callers can compare and slice
// without a special case.
std::size_t SkipBlanks(std::string_view json, std::size_t start)
{
    return std::min(json.find_first_not_of(" \t\r\n", start), json.size());
}

// Copies the input piece by piece instead of parsing it, so malformed or cut-off JSON still gives
// output and the layout survives: {"token": 12} becomes {"token": ****}.
std::string MaskJson(std::string_view json)
{
    std::string masked;
    for (std::size_t i = 0; i < json.size();) {
        if (json[i] != '"') {
            masked += json[i++];
            continue;
        }
        auto const end = SkipText(json, i);
        auto const colon = SkipBlanks(json, end);
        auto const name = json.substr(i + 1, end - i - 1);
        masked += json.substr(i, end - i);
        i = end;
        // Text without a colon after it is a value, not a name. It is already copied, and scanning
        // goes on right behind it.
        if (colon == json.size() || json[colon] != ':' || !IsSecret(name))
            continue;

        auto const value = SkipBlanks(json, colon + 1);
        masked += json.substr(end, value - end);
        i = value;
        if (value < json.size() && json[value] == '"') {
            masked.append("\"").append(Mask).append("\"");
            i = SkipText(json, value);
        } else if (value < json.size() && json[value] != '{' && json[value] != '[') {
            // Numbers, true, false and null have no closing quote, so they end at the next comma,
            // bracket or blank.
            masked += Mask;
            i = std::min(json.find_first_of(",}] \t\r\n", value), json.size());
        }
    }
    return masked;
}

std::string MaskForm(std::string_view form)
{
    std::string masked;
    while (true) {
        auto const end = std::min(form.find('&'), form.size());
        auto const field = form.substr(0, end);
        auto const equals = field.find('=');
        auto const name = field.substr(0, equals);
        if (equals != std::string_view::npos
            && (IsSecret(name) || name == "code")) // In JSON that is an error's number.
            masked.append(field.substr(0, equals + 1)).append(Mask);
        else
            masked += field;
        // Must come before remove_prefix, since end + 1 would exceed the size of the last field.
        if (end == form.size())
            return masked;
        masked += '&';
        form.remove_prefix(end + 1);
    }
}

}

std::string_view ToName(HTTPMethod method)
{
    switch (method) {
    case HTTPMethod::GET:
        return "Get";
    case HTTPMethod::HEAD:
        return "Head";
    case HTTPMethod::POST:
        return "Post";
    case HTTPMethod::PUT:
        return "Put";
    case HTTPMethod::DELETE:
        return "Delete";
    case HTTPMethod::PATCH:
        return "Patch";
    case HTTPMethod::OPTIONS:
        return "Options";
    }
    return "Get";
}

std::string ToColorizedString(HTTPMethod method)
{
    auto const name = std::string(ToName(method));
    auto const colour = [method] {
        switch (method) {
        case HTTPMethod::GET:
            return "Green";
        case HTTPMethod::POST:
            return "Yellow";
        case HTTPMethod::DELETE:
            return "Red";
        case HTTPMethod::PATCH:
            return "Orange";
        default:
            return "";
        }
    }();
    return *colour ? "<color='" + std::string(colour) + "'>" + name + "</color>" : name;
}

std::string AsStringForLog(HttpRequest const& request)
{
    auto text = "HTTPRequest: " + ToColorizedString(request.Method) + " " + MaskUrl(request.Url) + "\n";
    if (!request.Headers.IsEmpty()) {
        text += "Headers:\n";
        // A secret header loses its whole value, including a scheme such as "Bearer".
        for (auto const& [name, value] : request.Headers)
            text.append("\t").append(name).append(": ").append(IsSecret(name) ? Mask : value).append("\n");
    }
    if (request.Body)
        text.append("Body:\n").append(MaskSecrets(*request.Body)).append("\n");
    return text;
}

std::string MaskUrl(std::string_view url)
{
    constexpr std::string_view BeforeCode = "/code:";
    auto const query = url.find('?');
    std::string masked(url.substr(0, query));
    if (auto const found = masked.find(BeforeCode); found != std::string::npos) {
        auto const start = found + BeforeCode.size();
        // Without a further slash the count is huge, and replace stops at the end of the string:
        // "/code:AB12" becomes "/code:****".
        masked.replace(start, masked.find('/', start) - start, Mask);
    }
    return query == std::string_view::npos ? masked : masked + "?" + MaskForm(url.substr(query + 1));
}

std::string MaskSecrets(std::string_view body)
{
    // The set includes the three bytes of a UTF-8 byte order mark, so a marked JSON body isn't
    // taken for a form.
    auto const start = body.find_first_not_of(" \t\r\n\xef\xbb\xbf");
    bool const isJson =
        start != std::string_view::npos && (body[start] == '{' || body[start] == '[' || body[start] == '"');
    return isJson ? MaskJson(body) : MaskForm(body);
}

}

/*
 * Takes an http or https address apart into scheme, host, path and query. Parse works from left to
 * right and cuts off what it has dealt with. Scheme and host become lower case, while path and
 * query keep theirs and are only encoded. A part that doesn't fit gives nullopt, not a half-filled
 * Uri.
 */
#include "Lark/Api/Uri.h"

#include <algorithm>
#include <charconv>

#include "Core/QueryUtils.h"

namespace Lark::Api {

namespace {

// What may stand in an address stays, encoded characters too.
std::string Encode(std::string_view text) { return QueryUtils::UrlEncode(text, ":/?#[]@!$&'()*+,;=%"); }

std::string ToLower(std::string_view text)
{
    std::string lower(text);
    std::transform(lower.begin(), lower.end(), lower.begin(),
        [](char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; });
    return lower;
}

// Expects lower-case text. An @ isn't accepted, so an address with a user name in it is refused.
bool IsHost(std::string_view host)
{
    return !host.empty() && std::all_of(host.begin(), host.end(), [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-' || c == '.' || c == '_' || c == '['
            || c == ']' || c == ':';
    });
}

}

std::optional<Uri> Uri::Parse(std::string_view text)
{
    Uri uri;
    auto const separator = text.find("://");
    if (separator == std::string_view::npos)
        return {};
    uri.Scheme = ToLower(text.substr(0, separator));
    if (uri.Scheme != "http" && uri.Scheme != "https")
        return {};
    text.remove_prefix(separator + 3);
    text = text.substr(0, text.find('#'));

    // The host may end at a question mark too: host?x=1 has no slash, and gets the path / below.
    auto const hostEnd = std::min(text.find_first_of("/?"), text.size());
    uri.Host = ToLower(text.substr(0, hostEnd));
    auto const colon = uri.Host.rfind(':');
    // A colon inside brackets belongs to an IPv6 address: the last one in [::1] has a bracket
    // after it, the last one in [::1]:8080 hasn't and starts a port.
    if (colon != std::string::npos && uri.Host.find(']', colon) == std::string::npos) {
        int port = 0;
        auto const end = uri.Host.data() + uri.Host.size();
        auto const [stop, error] = std::from_chars(uri.Host.data() + colon + 1, end, port);
        // All of the rest must be a number, so "host:" and "host:80a" are refused.
        if (error != std::errc() || stop != end || port < 0 || port > 65535)
            return {};
        // Under https, host:443 becomes host, but host:80 stays as it is.
        if (port == (uri.Scheme == "http" ? 80 : 443))
            uri.Host.resize(colon);
    }
    if (!IsHost(uri.Host))
        return {};

    auto const rest = text.substr(hostEnd);
    auto const queryStart = std::min(rest.find('?'), rest.size());
    uri.Path = Encode(rest.substr(0, queryStart));
    if (uri.Path.empty())
        uri.Path = "/";
    uri.Query = Encode(rest.substr(queryStart));
    return uri;
}

}

#pragma once

#include <string>
#include <string_view>

#include "Device/Http.h"

// How requests look in the log.
namespace Lark::Device::HttpRequestExtensions {

// The method's name, coloured by a rich-text tag: "<color='Green'>Get</color>".
std::string ToColorizedString(HTTPMethod method);
std::string_view ToName(HTTPMethod method); // "Get"

// Method, address, headers and body on lines of their own. Secrets show as "****".
std::string AsStringForLog(HttpRequest const& request);

// Replaces the values of passwords, tokens and the codes of games in a JSON text or an URL-encoded form.
std::string MaskSecrets(std::string_view body);
std::string MaskUrl(std::string_view url); // The same in its query, and in a segment like "code:AB12".

}

#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Lark::Api {

// A parsed absolute URL. Characters that aren't allowed are percent-encoded.
struct Uri {
    std::string Scheme;
    std::string Host; // With the port, unless it is the scheme's own.
    std::string Path;
    std::string Query; // With its question mark.

    // Nullopt when the text is no http or https address.
    static std::optional<Uri> Parse(std::string_view text);

    std::string WithoutQuery() const { return Scheme + "://" + Host + Path; }
    std::string ToText() const { return WithoutQuery() + Query; }
};

}

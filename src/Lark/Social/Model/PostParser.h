#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Core/Record.h"

namespace Lark::Social {

// Somebody who is named in a text.
struct TaggedUser {
    int64_t UserId = 0;
    std::string TagText;
    int Location = 0; // Its position, in UTF-16 code units.

    static MemberTable const& Members();
};

// Makes the web addresses, hashtags, phone numbers and named golfers of a text into links that can be tapped.
// Everything else in it shows as it was written.
namespace PostParser {

std::string ParseBody(std::string_view body, std::vector<TaggedUser> const& users = {});

}

}

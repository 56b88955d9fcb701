#pragma once

#include <string>
#include <string_view>

namespace Lark::Chat {

class Message;

// A message as one line, with its links.
namespace MessageFormatter {

struct Options {
    bool IncludeFirstName = false; // Of who wrote it.
    bool IncludeType = false;      // A camera before photos and videos.
    std::string_view ConversationType;
};

std::string Format(Message const* message, Options const& options);
std::string FormatSystemMessage(Message const& message, std::string_view conversationType);
std::string FormatStartMessage(std::string_view conversationType);

}

}

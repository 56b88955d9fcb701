#pragma once

#include <string>
#include <string_view>

namespace Lark::Texts {

// Makes text that users or the server wrote (a name, a club, an address) fit for a label or a sentence. Its tags are
// shown literally, its line breaks become spaces, and its direction doesn't affect the words around it.
//
//     Get("ConversationMemberAdd", "{0} added to the group.", Texts::Outside(user.FullName()))
//
// The result is for display only: don't store, compare or send it.
std::string Outside(std::string_view text);

}

#pragma once

namespace Lark {

class EnumNames; // Core/EnumNames.h

}

namespace Lark::Social {

// Where something is written: a feed, the comments on one post, or a conversation.
enum class PostSource { None = 0, RoundFeed = 1, SocialFeed = 2, UserFeed = 3, Post = 4, Chat = 5 };
EnumNames const& NamesOf(PostSource);

}

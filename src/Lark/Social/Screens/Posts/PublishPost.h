#pragma once

#include <optional>
#include <string>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Model/PostSource.h"

namespace Lark::Social {

// Where a post is kept until it is sent (Storage/Drafts.h): by its feed, and by what it comments on there.
std::string DraftOf(PostSource source, std::optional<PostAction> const& action);

// Posts a draft to the current round or to the golfer's own feed, with the screen blocked meanwhile. It
// puts the post where it belongs or shows the error, whatever has become of the caller.
Task<ErrorPtr> PublishPost(
    PostSource source, std::string body, std::optional<PostAction> action, Media::MediaData media, std::string draft);

}

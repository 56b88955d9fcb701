#pragma once

#include <utility>

#include "Lark/Social/Model/Post.h"
#include "Stage/Component.h"

namespace Lark::Social {

// Opens the menu of a post or a comment: share, report, delete.
class FeedActionsButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(PostPtr post) { _post = std::move(post); }

private:
    void OnClick_ShowPostActions();

    PostPtr _post;
};

}

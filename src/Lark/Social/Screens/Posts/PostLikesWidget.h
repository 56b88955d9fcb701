#pragma once

#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Screens/AvatarStack.h"
#include "Stage/Component.h"

namespace Lark::Social {

// Who likes a post, the signed-in user first. Hidden while nobody does.
class PostLikesWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    void Setup(Post const& post);
    void Reset() override { GetNode()->SetActive(false); }

private:
    Handle<AvatarStack> _avatars;
};

}

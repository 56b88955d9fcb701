/*
 * Copies a post's loaded likes, moves the viewer to the front and hands them to the avatar stack
 * with the total count.
 */
#include "Lark/Social/Screens/Posts/PostLikesWidget.h"

#include <algorithm>
#include <vector>

#include "Lark/Api/Model/User.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;

void PostLikesWidget::Setup(Post const& post)
{
    auto const& likes = post.Reactions.Like.Data;
    std::vector<Api::User> users(likes.begin(), likes.end());
    // Stable, so the others keep their order: ids 7, 3, 9 with viewer 9 become 9, 7, 3.
    std::ranges::stable_partition(users, [&](Api::User const& user) { return user.Id == post.Viewer.Id; });
    GetNode()->SetActive(!users.empty());
    _avatars->Show(users, post.LikeCount());
}

MemberTable const& PostLikesWidget::Members()
{
    static auto const table = MemberTable::Of<PostLikesWidget>({
        Field<&PostLikesWidget::_avatars>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<PostLikesWidget>("PostLikesWidget");

}

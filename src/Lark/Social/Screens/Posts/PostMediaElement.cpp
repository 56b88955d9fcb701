/*
 * Shows a post's preview picture with its like and comment counts, and opens the post on a tap.
 * Every call of SetPost sets all parts anew, so a tile can be reused for another post or for none.
 */
#include "Lark/Social/Screens/Posts/PostMediaElement.h"

#include <string>
#include <utility>

#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;

void PostMediaElement::SetPost(PostPtr post)
{
    _post = std::move(post);
    // A post without a valid file clears the picture, or the tile would keep the former one.
    if (_post && _post->File.IsValid())
        _image->SetImage(_post->File.GetImagePreview(), _post->IsVideo());
    else
        _image->Clear();
    // No post counts as zero of both, which hides the counts and their container below.
    int const likes = _post ? _post->LikeCount() : 0;
    int const comments = _post ? _post->CommentCount() : 0;
    _likesTxt->SetText(std::to_string(likes));
    _commentsTxt->SetText(std::to_string(comments));
    _likesObj->SetActive(likes > 0);
    _commentsObj->SetActive(comments > 0);
    _container->SetActive(likes > 0 || comments > 0);
}

void PostMediaElement::MediaClicked()
{
    // A cleared tile ignores taps.
    if (_post)
        PostUtils::OpenPost(_post->Id);
}

MemberTable const& PostMediaElement::Members()
{
    static auto const table = MemberTable::Of<PostMediaElement>({
        Field<&PostMediaElement::_image>(),
        Field<&PostMediaElement::_container>(),
        Field<&PostMediaElement::_likesObj>(),
        Field<&PostMediaElement::_commentsObj>(),
        Field<&PostMediaElement::_likesTxt>(),
        Field<&PostMediaElement::_commentsTxt>(),
        Handler<&PostMediaElement::MediaClicked>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<PostMediaElement>("PostMediaElement");

}

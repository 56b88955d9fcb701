#pragma once

#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Social/Model/Post.h"
#include "Stage/Component.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// A post as a tile of a gallery, with its counts: UI/Social/Posts/MediaTile.
class PostMediaElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetPost(PostPtr post); // Null clears it.

private:
    void MediaClicked();

    Handle<Media::MediaCacheImage> _image;
    Handle<Stage::Node> _container;
    Handle<Stage::Node> _likesObj;
    Handle<Stage::Node> _commentsObj;
    Handle<Stage::Label> _likesTxt;
    Handle<Stage::Label> _commentsTxt;
    PostPtr _post;
};

}

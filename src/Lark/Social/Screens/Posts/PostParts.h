#pragma once

#include <string>

#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Stage/Component.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// The parts that the cards of all kinds of posts are made of. Their templates are in UI/Social/Posts.

// Who has posted what, when and where.
class FeedProfileElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(PostPtr post);

private:
    void OnClick_OpenProfile() { PostUtils::OpenAuthor(*_post); }

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _avatarText;
    Handle<Stage::Label> _dateText;
    PostPtr _post;
};

// The numbers of likes and comments, and the post's link. Hidden when it has none of these.
class FeedLikeElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(PostPtr post, bool isInList);

private:
    void OnClick_Likes() { PostUtils::OpenLikes(*_post); }
    void OnClick_Comments() { PostUtils::OpenPost(_post->Id); }
    void OnClick_RunAction();

    Handle<Stage::Label> _likesText;
    Handle<Stage::Label> _commentsText;
    Handle<Stage::Label> _mediaActionText;
    PostPtr _post;
};

// A photo or the still of a video. It takes its height from the post, so nothing moves when the picture comes.
class FeedMediaElement final : public Stage::Component {
public:
    static constexpr float MaxImageHeight = 1350;
    static constexpr float NegativeAspectRatioPreferredHeight = 1080;

    static MemberTable const& Members();

    void Init(PostPtr post);

private:
    void SetImageElementSize(float aspectRatio);
    void OnClick_OpenMedia();

    Handle<Media::MediaCacheImage> _image;
    Handle<Stage::LayoutElement> _layoutElement;
    float _minAspectRatio = 0.5f;
    float _maxAspectRatio = 5;
    PostPtr _post;
};

// A paragraph that takes no room while it is blank.
class FeedTextContent final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetText(std::string const& richText);

private:
    Handle<Stage::Label> _content;
};

}

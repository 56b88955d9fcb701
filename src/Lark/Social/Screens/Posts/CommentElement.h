#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Layout/CollapsableElement.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Screens/Posts/FeedActionsButton.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Box.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// A comment on the post screen, with its replies below it. A reply is a CommentElement too.
class CommentElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    // `thread` is the comment that this one replies to, or null.
    void SetData(PostPtr comment, PostPtr thread);

private:
    void ShowLikes();
    void SetReplies();
    void SetCommentBG(bool isActive) { _background->SetColor(isActive ? _activeColor : _inactiveColor); }
    Task<> Like();
    void OnClick_Like();
    void OpenKeyboard();
    void OnClick_Replies();
    void OnClick_OpenProfile() { PostUtils::OpenAuthor(*_comment); }
    void OnClick_OpenLikes() { PostUtils::OpenLikes(*_comment); }

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _date;
    Handle<Stage::Label> _text;
    Handle<Stage::Box> _background;
    Handle<Stage::Node> _likes;
    Handle<Stage::Label> _likeCount;
    Handle<Stage::Label> _likeButtonText;
    Handle<Stage::Label> _likeButtonIcon;
    Handle<Stage::Label> _replyCount;
    Handle<Stage::Node> _connectingLine;
    Handle<Stage::Node> _replies;
    Handle<Controls::CollapsableElement> _answers; // The replies, and a way to write one.
    Handle<Media::UserAvatar> _replyAvatar;
    Handle<FeedActionsButton> _feedActionsButton;
    Stage::Color _activeColor;
    Stage::Color _inactiveColor;

    PostPtr _comment;
    PostPtr _thread;
    Stage::LatestLoad _like{this, Stage::LatestLoad::Until::Released};
};

}

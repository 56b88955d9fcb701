#pragma once

#include <memory>

#include "Core/Event.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Social/Model/PostSource.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// The rows of a feed that aren't posts.

// Invites the golfer to write.
class WriteFeedPostElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(PostSource source);
    void SetInteractable(bool isInteractable); // The camera always works.

private:
    void OnEnable() override;
    void OnDisable() override { _userRefresh.End(); }
    void OnClick_OpenWritePostView(bool openMedia);

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Button> _createPostButton;
    Handle<Stage::Label> _createPostText;
    PostSource _source = PostSource::None;
    Subscription _userRefresh;
};

// Stands for a post while its file is on its way.
class UploadIndicator final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(std::shared_ptr<Media::MediaUploader> const& uploader);

private:
    void Redraw();
    void OnClick_Cancel();
    void OnClick_Retry();

    Handle<Stage::Label> _progressText;
    Handle<Stage::Slider> _progressBar;
    Handle<Stage::Node> _uploadingState;
    Handle<Stage::Node> _processingState;
    Handle<Stage::Node> _failedState;
    std::weak_ptr<Media::MediaUploader> _uploader; // A row in the pool mustn't keep its file.
    Subscriptions _events;
};

// A round's feed without posts, worded for a player or for a spectator.
class GameFeedEmptyElement final : public Stage::Component {
public:
    static MemberTable const& Members();

private:
    void OnEnable() override;
    void OnClick_Action();

    Handle<Stage::Node> _ownVersion;
    Handle<Stage::Node> _spectateVersion;
};

}

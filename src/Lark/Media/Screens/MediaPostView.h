#pragma once

#include <string>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Input/UnsentText.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Social/Model/PostSource.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class AspectRatioFitter;
class CanvasGroup;
class InputField;
class RawImage;

}

namespace Lark::Media {

// The preview of a photo or video before it is sent, with a field for a caption. Both are kept until they have been sent
// or the golfer takes them back.
class MediaPostView final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static std::string DraftsFor(std::string const& targetId); // How their places begin.
    // Drops those that have arrived although Lark ended before the answer came.
    static Task<> DropArrived(std::string targetId);

    // The target is the conversation. The medium has a preview, and is in the draft at that place.
    void Open(Social::PostSource source, std::string targetId, MediaData media, std::string draft);
    // If accepted, sends it first, and stays open if that fails.
    Task<> Close(bool mediaAccepted);

    // The back key takes it back, as the cross does. A golfer who follows a link, or leaves while it is being sent,
    // finds it again.
    bool AllowClose() const override;
    void OnBackNavigationRequested() override { OnClick_Close(); }

    void OnClick_Close();
    void OnClick_AcceptMedia();
    void OnClick_PlayVideo();

    static MemberTable const& Members();

private:
    void OnDisable() override { _unsent.Close(); }
    Task<ErrorPtr> Post(); // Shows its error, also when the overlay has been closed.
    Task<ErrorPtr> CreatePost();

    Handle<Stage::InputField> _input;
    Handle<Stage::Node> _postingOverlay; // Takes all touches.
    Handle<Stage::Node> _playButton;
    Handle<Stage::RawImage> _mediaPreview;
    Handle<Stage::AspectRatioFitter> _mediaPreviewFitter;
    Handle<Stage::CanvasGroup> _canvasGroup;
    float _minTimePostingOverlayIsShown = 1;
    float _fadeTime = 0.14f;
    float _fadeDelay = 0.3f;

    Social::PostSource _source = Social::PostSource::None;
    std::string _targetId;
    std::string _page; // The route of the page below.
    MediaData _media;
    Controls::UnsentText _unsent;
    Stage::LatestLoad _posting{this, Stage::LatestLoad::Until::Released};
    Stage::TweenSlot _fade;
};

}

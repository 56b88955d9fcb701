/*
 * Declares an overlay that shows a challenge's terms and calls back if they are accepted; callers
 * go through Open, as Setup is private.
 */
#pragma once

#include <functional>

#include "Lark/Achievements/Model/Challenge.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class ImageToggle;

}

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Button;
class Label;
class ScrollView;

}

namespace Lark::Achievements {

// A challenge's terms, which can be accepted once a box is ticked.
class TourOptInOverlayView final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The challenge is read during the call and not stored, so it need not outlive it.
    static void Open(Challenge const& challenge, std::function<void()> callback); // Called on accepting.

private:
    void Setup(Challenge const& challenge, std::function<void()> callback);
    void Toggled(bool isOn);
    void AcceptOptInClicked();
    void CancelClicked();

    Handle<Controls::ImageToggle> _imageToggle;
    Handle<Stage::Button> _acceptButton;
    Handle<Stage::Label> _contentText;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<Media::MediaCacheImage> _headerBackground;
    Handle<Media::MediaCacheImage> _headerLogo;

    // Holds the caller's function from Setup until acceptance, which empties it.
    std::function<void()> _acceptCallback;
};

}

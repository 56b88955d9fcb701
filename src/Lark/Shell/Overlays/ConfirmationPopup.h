#pragma once

#include <string>

#include "Lark/Shell/Overlays/PopupWindow.h"
#include "Stage/Geometry.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Shell {

class DimmerImage;

// Asks for a yes or a no.
class ConfirmationPopup : public PopupWindow {
public:
    static MemberTable const& Members();

    // Without texts the buttons say Confirm and Cancel.
    static void Open(std::string const& title, std::string const& text, std::string const& confirmText,
        std::string const& cancelText, std::function<void(bool)> onClick, bool isFullscreen = false);

    void Setup(std::string const& title, std::string const& text, std::string const& confirmText,
        std::string const& cancelText, std::function<void(bool)> onClick);
    void Animate(bool animateIn, std::function<void()> onComplete = {});
    void OnClick(bool isConfirmed);

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _content;
    Handle<Stage::Label> _confirmText;
    Handle<Stage::Label> _cancelText;

    // With animations the content slides in from the anchor while the dimmer darkens, and out while it clears.
    bool _useAnimations = false;
    Handle<Stage::Node> _contentOutsideScreenAnchor;
    Handle<Stage::Node> _popupContentParent;
    Handle<DimmerImage> _dimmer;
    Stage::Vec2 _popupOnScreenPosition; // As the template places it; a screen of another size moves it.
    bool _initDefaultValues = false;
};

}

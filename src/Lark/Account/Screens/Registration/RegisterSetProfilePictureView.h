/*
 * Declares a step whose page and buttons change with whether a picture has been chosen, and which
 * can be left without one.
 */
#pragma once

#include "Core/Task.h"
#include "Lark/Account/Screens/SignIn/MainViewController.h"
#include "Stage/Drawing/Texture.h"

namespace Lark::Controls {

class BottomMenuOverlay;

}

namespace Lark::Media {

class FittedTextureImage;

}

namespace Lark::Stage {

class Button;
class Label;

}

namespace Lark::Account {

// The registration step that offers to add a profile picture.
class RegisterSetProfilePictureView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void OnPrevious(MainViewController* host) override;

    static MemberTable const& Members();

private:
    // Must run after a change to the stored picture, or texts and button actions no longer fit it.
    void UpdateContent();
    void OpenProfilePictureMenu();
    void GoOn();
    Task<> PickPicture();
    Task<> TakePicture();
    void OnPictureSet(Stage::TexturePtr const& picture); // Null if the user cancelled.

    // The menu opened last; empty before the first one, and possibly closed already.
    Handle<Controls::BottomMenuOverlay> _menu;
    // Opens the menu, or goes on once there is a picture.
    Handle<Stage::Button> _primaryButton;
    Handle<Stage::Label> _primaryButtonTextPro;
    Handle<Stage::Button> _secondaryButton;
    Handle<Stage::Label> _secondaryButtonTextPro;
    Handle<Stage::Label> _titleTextPro;
    Handle<Stage::Label> _breadTextPro;
    Handle<Media::FittedTextureImage> _profilePicRawImage;
};

}

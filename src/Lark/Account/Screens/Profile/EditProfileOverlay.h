#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Account/Screens/Settings/SaveOnLeaving.h"
#include "Lark/Media/Screens/UserPhotoSelector.h"

namespace Lark::Controls {

class SlideAnimationComponent;

}

namespace Lark::Media {

class MediaCacheImage;
class UserAvatar;

}

namespace Lark::Account {

class CoverChooser;
class SettingsList;

// The panel over the own profile in which the user changes their pictures, name, club and so on. Pictures are saved as
// they are chosen, the rest when it closes.
class EditProfileOverlay final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    enum class Mode { Everything, CoverOnly };

    static MemberTable const& Members();

    void Open(Mode mode);
    bool IsOpen() const;
    Task<> SaveAndClose();
    void OnClick_OpenUserPhotoPanel() { _photoSelector->OnClick_OpenSelector(/*isAvatar=*/true); } // Also while closed.
    void Hide(); // At once; edits wait for the next save.

    bool AllowClose() const override { return !IsOpen(); }
    void OnBackNavigationRequested() override;

private:
    void OnCreate() override;

    void SetupAssets();
    void ShowCoverChooser(bool isShown);
    void OnClick_OpenChangeCoverPhoto() { ShowCoverChooser(true); }
    void OnImageUpdated(Stage::TexturePtr picture, Api::AssetType type);
    void CloseChangeCoverPhoto();
    Task<> OnClick_OpenSettings();

    Handle<Controls::SlideAnimationComponent> _slideComponent;
    Handle<Media::UserPhotoSelector> _photoSelector;
    Handle<Stage::Node> _editProfileElements;
    Handle<Media::UserAvatar> _avatar;
    Handle<Media::MediaCacheImage> _cover;
    Handle<SettingsList> _inputs;
    Handle<CoverChooser> _coverChooser;
    Stage::ControlEvent<> OnClosed;

    Mode _mode{};
    SaveOnLeaving _save;
    Subscription _userRefresh;
};

}

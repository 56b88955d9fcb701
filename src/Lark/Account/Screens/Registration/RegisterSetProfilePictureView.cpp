/*
 * Offers a picture from the gallery or the camera and keeps it in the parent's
 * RegistrationProgress. UpdateContent derives the whole page from whether a picture is there, so
 * it runs on opening and after each new picture. PickPicture and TakePicture both close the
 * progress overlay, wait for a result and hand it to OnPictureSet, which brings the overlay back.
 * GoOn leaves the step with or without a picture.
 */
#include "Lark/Account/Screens/Registration/RegisterSetProfilePictureView.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Registration/RegisterEnableNotificationsView.h"
#include "Lark/Account/Screens/Registration/RegisterGenderView.h"
#include "Lark/Account/Screens/Registration/RegistrationProgressOverlay.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/MediaGalleryButton.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

using namespace Stage;
namespace ButtonListHelper = Controls::ButtonListHelper;
using Api::AssetType;
using Controls::ButtonListType;
using Texts::ScriptLocalization::Get;

namespace {

void PlayHaptic() { Services::Need<Shell::DeviceManager>().SetHaptic(Device::HapticType::Light); }

}

void RegisterSetProfilePictureView::Open(MainViewController* parent, bool previous)
{
    SubView::Open(parent, previous);
    DisplayProgress();
    UpdateContent();
}

// The two buttons swap roles. Without a picture the primary one opens the menu and the secondary
// one skips the step; with a picture the primary one goes on and the secondary one opens the menu.
void RegisterSetProfilePictureView::UpdateContent()
{
    auto const& picture = Parent()->RegistrationProgress.Picture;
    auto const bind = [this](Handle<Button> const& button, Handle<Label> const& label, char const* term, auto action) {
        label->SetTerm(term);
        // The same buttons are bound again on every update. Without the removal, a button that
        // used to open the menu would still do so besides going on.
        button->OnClick.RemoveAll();
        button->OnClick.Add(this, action);
    };
    _titleTextPro->SetTerm(picture ? "RegisterFlow_ProfilePicture_HeyItsMe" : "RegisterFlow_ProfilePicture");
    _breadTextPro->SetTerm(picture ? "RegisterFlow_ProfilePicture_NiceProfile" : "RegisterFlow_ProfilePic_BodyText");
    _profilePicRawImage->SetTexture(picture);
    // Hides the image while there is no texture to show in it.
    _profilePicRawImage->GetNode()->SetActive(picture != nullptr);
    if (picture) {
        bind(_primaryButton, _primaryButtonTextPro, "Done", &RegisterSetProfilePictureView::GoOn);
        bind(_secondaryButton, _secondaryButtonTextPro, "ChangePicture",
            &RegisterSetProfilePictureView::OpenProfilePictureMenu);
    } else {
        bind(_primaryButton, _primaryButtonTextPro, "AddPicture",
            &RegisterSetProfilePictureView::OpenProfilePictureMenu);
        bind(_secondaryButton, _secondaryButtonTextPro, "RegisterFlow_Notifications_NoThanks",
            &RegisterSetProfilePictureView::GoOn);
    }
}

void RegisterSetProfilePictureView::GoOn()
{
    PlayHaptic();
    TrySwitchView<RegisterEnableNotificationsView>();
}

void RegisterSetProfilePictureView::OpenProfilePictureMenu()
{
    PlayHaptic();
    // Affects the title alone; the two entries are the same either way.
    bool const hasPicture = Parent()->RegistrationProgress.Picture != nullptr;
    _menu = Controls::BottomMenuOverlay::Open(
        Get(hasPicture ? "ChangePicture" : "RegisterFlow_ProfilePicture_AddPicture"), /*showCloseButton=*/true,
        {ButtonListHelper::Get(ButtonListType::ChoosePicFromCameraRoll,
             [this](bool) {
                 TaskUtils::Forget(PickPicture());
             }).value(),
            ButtonListHelper::Get(ButtonListType::TakePicture, [this](bool) {
                TaskUtils::Forget(TakePicture());
            }).value()});
}

Task<> RegisterSetProfilePictureView::PickPicture()
{
    // Closed before the gallery opens; OnPictureSet shows it again, also after a cancel.
    RegistrationProgressOverlay::Close();
    auto const media = co_await Media::MediaGalleryButton::OpenMediaGalleryPicker(Media::MediaType::Image);
    // The crop view opens only for a chosen image. A cancelled gallery gives null without it,
    // which OnPictureSet takes as a cancel.
    OnPictureSet(media.Type == Media::MediaType::None
            ? nullptr
            : co_await Media::MediaViewBridge::ShowCropView(media.Texture, AssetType::Avatar));
}

Task<> RegisterSetProfilePictureView::TakePicture()
{
    RegistrationProgressOverlay::Close();
    OnPictureSet(co_await Media::MediaViewBridge::OpenAssetCaptureView(AssetType::Avatar, Media::CameraSide::Front));
}

void RegisterSetProfilePictureView::OnPictureSet(TexturePtr const& picture)
{
    // The user may have left the step while the gallery or camera was open; then neither the
    // overlay nor the progress may be touched.
    if (!IsOpen())
        return;
    DisplayProgress();
    // The overlay is back by now, so a cancel only has to leave the earlier picture as it is.
    if (!picture)
        return;
    Parent()->RegistrationProgress.Picture = picture;
    UpdateContent();
}

void RegisterSetProfilePictureView::OnPrevious(MainViewController* host)
{
    // The handle can outlast a closed menu, so the node's active state tells whether one is
    // showing. Back then closes the menu and stays on the step.
    if (_menu && _menu->GetNode()->IsSelfActive())
        _menu->OnClick_Close();
    else
        host->SwitchView<RegisterGenderView>(/*previous=*/true);
}

MemberTable const& RegisterSetProfilePictureView::Members()
{
    using View = RegisterSetProfilePictureView;
    static auto const table = MemberTable::Of<View, SubView>({
        Field<&View::_primaryButton>(),
        Field<&View::_primaryButtonTextPro>(),
        Field<&View::_secondaryButton>(),
        Field<&View::_secondaryButtonTextPro>(),
        Field<&View::_titleTextPro>(),
        Field<&View::_breadTextPro>(),
        Field<&View::_profilePicRawImage>(),
    });
    return table;
}

static ComponentType const Registered =
    ComponentType::Add<RegisterSetProfilePictureView>("RegisterSetProfilePictureView");

}

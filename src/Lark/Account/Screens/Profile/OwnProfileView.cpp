#include "Core/ViewInterfaces.h"
#include "Lark/Account/Screens/Profile/EditProfileOverlay.h"
#include "Lark/Account/Screens/Profile/ProfileInfoElement.h"
#include "Lark/Account/Screens/VerifyEmailView.h"
#include "Lark/Ads/Services/WebStoreService.h"
#include "Lark/Media/Screens/Qr/UserQRCodeOverlay.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TweenSlot.h"

namespace Lark::Account {

using namespace Stage;

// The user's own profile, from which they edit it.
class OwnProfileView final : public Shell::ViewBase, public IRefreshable {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<OwnProfileView, ViewBase>({
            Field<&OwnProfileView::_editProfileOverlay>(),
            Field<&OwnProfileView::_profileInfo>(),
            Field<&OwnProfileView::_verifyEmail>(),
            Field<&OwnProfileView::_scrollRect>(),
            Field<&OwnProfileView::_coverSpace>(),
            Handler<&OwnProfileView::Refresh>(),
            Handler<&OwnProfileView::OnClick_EditProfile>(),
            Handler<&OwnProfileView::OnClick_EditCoverPhoto>(),
            Handler<&OwnProfileView::OnClick_OpenEditAvatarOverlay>(),
            Handler<&OwnProfileView::OnClick_OpenAvatar>(),
            Handler<&OwnProfileView::OnClick_Share>(),
            Handler<&OwnProfileView::OnClick_Offers>(),
            Handler<&OwnProfileView::OnClick_Previous>(),
        });
        return table;
    }

    void Refresh() override
    {
        auto const showEmail = [this](Api::UserObjectPtr const& user) {
            _verifyEmail->Setup(user, /*isOwnProfile=*/true, [this] { Refresh(); });
        };
        _userRefresh = Services::Need<Shell::CurrentUser>().OnRefresh.Add(showEmail);
        showEmail(Shell::SignedInUser());
        _profileInfo->Refresh();
    }

private:
    static constexpr float CoverHeight = 600;
    static constexpr float TallDeviceExtra = 220;
    static constexpr float AnimationStartOffset = 90;

    void OnOpen(Shell::ViewContext const&, bool isPrevious) override
    {
        if (isPrevious && _editProfileOverlay->IsOpen())
            return;
        _editProfileOverlay->Hide();
        _scrollRect->StopMovement();
        _scrollRect->Content->SetAnchoredY(0);
        Refresh();

        // The card slides up over the cover.
        float const height = CoverHeight + (Shell::DisplayManager::IsTallDevice() ? TallDeviceExtra : 0);
        _slide.Kill();
        _coverSpace->SetPreferredHeight(isPrevious ? height : height + AnimationStartOffset);
        if (isPrevious)
            return;
        _slide = Tweens::Value(height + AnimationStartOffset, height, 0.24f,
            [this](float value) { _coverSpace->SetPreferredHeight(value); })
                     ->SetDelay(0.1f)
                     ->SetEase(Ease::InCubic)
                     ->SetOwner(this);
    }

    void OnClick_EditProfile() { _editProfileOverlay->Open(EditProfileOverlay::Mode::Everything); }
    void OnClick_EditCoverPhoto() { _editProfileOverlay->Open(EditProfileOverlay::Mode::CoverOnly); }
    void OnClick_OpenEditAvatarOverlay() { _editProfileOverlay->OnClick_OpenUserPhotoPanel(); }
    void OnClick_OpenAvatar() { _profileInfo->OnClick_OpenAvatar(); }
    void OnClick_Share() { Media::UserQRCodeOverlay::Show(); }
    void OnClick_Offers()
    {
        Services::Need<Ads::WebStoreService>().OpenOffersWithUser(Shell::SignedInUser(), "OwnProfileView");
    }
    void OnClick_Previous() { Shell::Router::PreviousOrDefault(); }

    Handle<EditProfileOverlay> _editProfileOverlay;
    Handle<ProfileInfoElement> _profileInfo;
    Handle<VerifyEmailWidget> _verifyEmail;
    Handle<ScrollView> _scrollRect;
    Handle<LayoutElement> _coverSpace; // Above the card.

    TweenSlot _slide;
    Subscription _userRefresh;
};

static auto const Registered = ComponentType::Add<OwnProfileView>("OwnProfileView");

}

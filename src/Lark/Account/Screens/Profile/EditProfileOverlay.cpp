#include "Lark/Account/Screens/Profile/EditProfileOverlay.h"

#include "Core/TaskUtils.h"
#include "Lark/Account/Screens/Profile/CoverChooser.h"
#include "Lark/Account/Screens/Profile/ProfileRules.h"
#include "Lark/Account/Screens/Settings/SettingsList.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Settings/UserSettingsConfig.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using Settings::UserSettingsConfig;

void EditProfileOverlay::OnCreate()
{
    _slideComponent->OnClose.Add(this, &EditProfileOverlay::Hide);
    _photoSelector->OnImageUpdated.Add(this, &EditProfileOverlay::OnImageUpdated);
}

void EditProfileOverlay::Open(Mode mode)
{
    if (!Shell::SignedInUser())
        return;
    Analytics::Log("EditProfileOverlay");
    _mode = mode;
    GetNode()->SetActive(true);
    _userRefresh = Services::Need<Shell::CurrentUser>().OnRefresh.Add([this](auto const&) { SetupAssets(); });
    SetupAssets();
    _inputs->Show(*UserSettingsConfig::GetPageConfig(UserSettingsConfig::EditProfileOverlay));
    ShowCoverChooser(mode == Mode::CoverOnly);
    _slideComponent->Open();
}

bool EditProfileOverlay::IsOpen() const { return GetNode()->IsSelfActive() && _slideComponent->IsOpen; }

void EditProfileOverlay::SetupAssets()
{
    auto const user = Shell::SignedInUser();
    _avatar->Setup(user);
    if (auto const url = ProfileRules::CoverUrl(user.get()); url.empty())
        _cover->Clear();
    else
        _cover->SetImage(url);
}

void EditProfileOverlay::ShowCoverChooser(bool isShown)
{
    _editProfileElements->SetActive(!isShown);
    _coverChooser->GetNode()->SetActive(isShown);
    if (isShown)
        _coverChooser->Setup();
}

void EditProfileOverlay::OnImageUpdated(Stage::TexturePtr, Api::AssetType type)
{
    if (type == Api::AssetType::Cover)
        CloseChangeCoverPhoto();
}

void EditProfileOverlay::CloseChangeCoverPhoto()
{
    if (_mode == Mode::CoverOnly)
        TaskUtils::Forget(SaveAndClose());
    else
        ShowCoverChooser(false);
}

void EditProfileOverlay::OnBackNavigationRequested()
{
    if (_coverChooser->GetNode()->IsSelfActive())
        CloseChangeCoverPhoto();
    else
        TaskUtils::Forget(SaveAndClose());
}

Task<> EditProfileOverlay::OnClick_OpenSettings()
{
    bool const mayLeave = co_await Shell::WhilePageIsOpen(_save.MayLeave(*_inputs));
    if (mayLeave && IsOpen())
        Shell::Router::Next("/usersettings/landingpage");
}

Task<> EditProfileOverlay::SaveAndClose()
{
    bool const mayLeave = co_await _save.MayLeave(*_inputs);
    if (!mayLeave || !IsOpen())
        co_return;
    _slideComponent->Close();
    auto const& user = Services::Need<Shell::CurrentUser>();
    user.OnRefresh(user.User()); // The page below shows the changes also while the server doesn't know them.
    OnClosed();
}

void EditProfileOverlay::Hide()
{
    _userRefresh.End();
    _inputs->Clear();
    _slideComponent->IsOpen = false;
    GetNode()->SetActive(false);
}

MemberTable const& EditProfileOverlay::Members()
{
    static auto const table = MemberTable::Of<EditProfileOverlay>({
        Field<&EditProfileOverlay::_slideComponent>(),
        Field<&EditProfileOverlay::_photoSelector>(),
        Field<&EditProfileOverlay::_editProfileElements>(),
        Field<&EditProfileOverlay::_avatar>(),
        Field<&EditProfileOverlay::_cover>(),
        Field<&EditProfileOverlay::_inputs>(),
        Field<&EditProfileOverlay::_coverChooser>(),
        Field<&EditProfileOverlay::OnClosed>(),
        Handler<&EditProfileOverlay::SaveAndClose>(),
        Handler<&EditProfileOverlay::OnClick_OpenSettings>(),
        Handler<&EditProfileOverlay::OnClick_OpenChangeCoverPhoto>(),
        Handler<&EditProfileOverlay::CloseChangeCoverPhoto>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<EditProfileOverlay>("EditProfileOverlay");

}

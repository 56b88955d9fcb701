/*
 * Lets the user pick one of the default cover pictures and saves the choice. Setup fills the cells
 * from the app's configuration and selects the saved cover. CoverSelected then keeps _chosenUrl,
 * the large preview and the marks on the cells in step. Nothing is sent until
 * OnClick_SaveDefaultCoverPhoto, which calls OnDone unless saving fails.
 */
#include "Lark/Account/Screens/Profile/CoverChooser.h"

#include "Lark/Account/Screens/Profile/ProfileRules.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Media/Screens/DefaultCoverElement.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/WhileSignedIn.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

namespace {

// Read anew on each call, so it follows the current user instead of a copy made in Setup.
std::string SavedUrl() { return ProfileRules::CoverUrl(Shell::SignedInUser().get()); }

}

void CoverChooser::Setup()
{
    auto const paths = Services::Need<AppConfig>().DefaultProfileSettings.GetDefaultCoverUrls();
    // The configured paths are relative and need the static server that belongs to the API server
    // in use.
    auto const root = ServerTypeExtensions::ToStaticServer(Api::APIRequest::GetServer());
    for (std::size_t i = 0; i < _defaultCoverElements.size(); ++i) {
        auto const& cell = _defaultCoverElements[i];
        // The number of cells is fixed by the template. With six cells and four paths, the last
        // two are hidden; paths beyond the last cell aren't shown.
        cell->GetNode()->SetActive(i < paths.size());
        if (i < paths.size())
            cell->Setup(
                root + paths[i], [this](auto const& chosen) { CoverSelected(chosen.Url()); }, /*isSelected=*/false);
    }
    // Comes after the loop, because the cells need their pictures before one can be marked as
    // selected.
    CoverSelected(SavedUrl());
}

void CoverChooser::CoverSelected(std::string const& url)
{
    _chosenUrl = url;
    // Without a cover the preview is cleared, or it would keep showing the previous picture.
    if (url.empty())
        _currentChosenCover->Clear();
    else
        _currentChosenCover->SetImage(url);
    for (auto const& cell : _defaultCoverElements)
        cell->ToggleSelected(url);
}

Task<> CoverChooser::OnClick_SaveDefaultCoverPhoto()
{
    // An unchanged choice needs no request and goes straight to OnDone.
    if (_chosenUrl != SavedUrl()) {
        auto const type = Services::Need<AppConfig>().DefaultProfileSettings.GetCoverImageType(_chosenUrl);
        Analytics::Log("OnClick_SaveDefaultCoverPhoto", {{"cover_image_type", type}});
        auto const saved = co_await Shell::WhileSignedIn(
            Api::AssetAPI::PutAsset(Shell::SignedInUserId(), Api::AssetType::Cover, _chosenUrl));
        if (saved.HasError()) {
            Shell::PopupManager::Error(saved.Error());
            // Returns preview and marks to the cover that is still saved. OnDone isn't called, so
            // the user can choose again.
            CoverSelected(SavedUrl());
            co_return;
        }
        // Hands the saved asset to the current user directly, without loading the whole user
        // again.
        Services::Need<Shell::CurrentUser>().TryInjectAsset(Api::AssetType::Cover, saved.Value());
    }
    OnDone();
}

MemberTable const& CoverChooser::Members()
{
    static auto const table = MemberTable::Of<CoverChooser>({
        Field<&CoverChooser::_currentChosenCover>(),
        Field<&CoverChooser::_defaultCoverElements>(),
        Field<&CoverChooser::OnDone>(),
        Handler<&CoverChooser::OnClick_SaveDefaultCoverPhoto>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CoverChooser>("CoverChooser");

}

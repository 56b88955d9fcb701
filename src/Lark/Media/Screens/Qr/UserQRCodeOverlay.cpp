#include "Lark/Media/Screens/Qr/UserQRCodeOverlay.h"

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/ServerTime.h"
#include "Lark/Media/Screens/Qr/QRCodeCaptureView.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Media/Services/Qr/Encoder.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Invites/FriendInviteOverlay.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Media {

using namespace Stage;

namespace {

constexpr int CodeSize = 256; // Pixels.

Task<Result<std::string>> GetProfileLink()
{
    auto const shared =
        co_await SharingService::GetObfuscatedlink("profile/" + std::to_string(Shell::SignedInUserId()));
    if (shared.HasError())
        co_return shared.Error();
    co_return Services::Need<Analytics::AdjustManager>().GenerateLink(
        Analytics::TrackerCode::ProfileQR, "", {{SharingService::DeeplinkPropName, shared.Value().Key}});
}

// Whoever has scanned the code has probably asked by now.
Task<> OfferFriendRequests(DateTime since)
{
    auto const requests = co_await Shell::WhilePageIsOpen(Social::CommunityAPI::OngoingRequests(
        Shell::SignedInUserId(), Social::RequestDirection::Incoming, Social::RequestStatus::Waiting, since));
    if (requests.HasError()) {
        requests.Error()->DebugLog("UserQRCodeOverlay::GetReceivedFriendRequests: ");
        Analytics::LogError(requests.Error());
        co_return;
    }
    Social::FriendInviteOverlay::Open(*requests.Value());
}

}

void UserQRCodeOverlay::Show()
{
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<UserQRCodeOverlay>("UserQRCodeOverlay", /*ignoreStatusBarAndSafeArea=*/true)
        ->Setup();
}

void UserQRCodeOverlay::Setup()
{
    auto const user = Shell::SignedInUser();
    _avatar->SetupForCurrentUser();
    _userName->SetText(user ? Texts::Outside(user->FullName()) : "");
    _offerRequests =
        Shell::WhilePageIsOpen([since = ServerTime::Time()] { TaskUtils::Forget(OfferFriendRequests(since)); });
    _isClosing = false;
    _ownTab->SetIsOn(true);
    OnTabChanged(0);
    TaskUtils::Forget(GenerateQrCode());
    Open();
}

Task<> UserQRCodeOverlay::GenerateQrCode()
{
    _qrCode->GetNode()->SetActive(false);
    _retryButton->SetActive(false);
    _spinner->SetActive(true);
    auto const link = co_await _load.Only(GetProfileLink());
    _spinner->SetActive(false);
    _retryButton->SetActive(link.HasError());
    if (link.HasError()) {
        Shell::PopupManager::Error(link.Error());
        co_return;
    }
    _qrCode->SetTexture(Qr::Encoder::EncodeToTexture(link.Value(), CodeSize, CodeSize, /*margin=*/0));
    _qrCode->GetNode()->SetActive(true);
    Analytics::Log("QRCodeDisplayed");
}

void UserQRCodeOverlay::OnTabChanged(int tab)
{
    bool const isScanner = tab != 0;
    _captureView->GetNode()->SetActive(isScanner);
    if (!isScanner)
        return;
    _captureView->Open([this](std::string const& code) { OnQRCodeScanned(code); });
    Analytics::Log("QRCodeScanInitiated");
}

// A code can hold any text, so it goes the way of every link from outside.
void UserQRCodeOverlay::OnQRCodeScanned(std::string const& code)
{
    bool const isLink = code.find("://") != code.npos; // Else it may be the password of a network.
    Analytics::Log("QRCodeScanned", {{"code", isLink ? Shell::URL::WithoutSecrets(code) : ""}});
    Storage::MemoryCache::Set(LastScannedUserKey, GetTargetId(code));
    _isClosing = true;
    Close();
    Services::Need<Shell::DeeplinkManager>().OnDeeplink(code);
}

int64_t UserQRCodeOverlay::GetTargetId(std::string_view code)
{
    constexpr std::string_view Mark = "uid";
    auto const mark = code.find(Mark);
    if (code.find("profile") == code.npos || mark == code.npos)
        return 0;
    auto const rest = code.substr(mark + Mark.size());
    return StringExtensions::AsLong(rest.substr(0, rest.find(Mark)));
}

Task<> UserQRCodeOverlay::OnClick_ShareProfile()
{
    auto const link = co_await GetProfileLink();
    if (link.HasError())
        Shell::PopupManager::Error(link.Error());
    else
        TaskUtils::Forget(SharingService::Share(link.Value(), "share_profile"));
    Analytics::Log("InviteFriendsShare", {{"Source", "InviteFriendsOverlay"}});
}

void UserQRCodeOverlay::OnClick_Close()
{
    _isClosing = true;
    _captureView->Close();
    Close();
    _offerRequests();
}

MemberTable const& UserQRCodeOverlay::Members()
{
    static auto const table = MemberTable::Of<UserQRCodeOverlay, OverlayBase>({
        Field<&UserQRCodeOverlay::_avatar>(),
        Field<&UserQRCodeOverlay::_userName>(),
        Field<&UserQRCodeOverlay::_qrCode>(),
        Field<&UserQRCodeOverlay::_spinner>(),
        Field<&UserQRCodeOverlay::_retryButton>(),
        Field<&UserQRCodeOverlay::_ownTab>(),
        Field<&UserQRCodeOverlay::_captureView>(),
        Handler<&UserQRCodeOverlay::GenerateQrCode>(),
        Handler<&UserQRCodeOverlay::OnTabChanged>(),
        Handler<&UserQRCodeOverlay::OnClick_ShareProfile>(),
        Handler<&UserQRCodeOverlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<UserQRCodeOverlay>("UserQRCodeOverlay");

}

#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Shell/Overlays/OverlayBase.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {

class Label;
class RawImage;
class Toggle;

}

namespace Lark::Media {

class QRCodeCaptureView;
class UserAvatar;

// Connects two golfers who stand side by side: one shows the code of their profile, the other scans it.
class UserQRCodeOverlay final : public Shell::OverlayBase, public IAndroidBackButtonOverride {
public:
    // In the MemoryCache: the int64_t of the user that the last scanned code names openly, or 0.
    static constexpr char LastScannedUserKey[] = "qrLastScannedUserId";

    static MemberTable const& Members();

    static void Show();
    static int64_t GetTargetId(std::string_view code);

    bool AllowClose() const override { return _isClosing; }
    void OnBackNavigationRequested() override { OnClick_Close(); }

private:
    void Setup();
    Task<> GenerateQrCode();
    void OnTabChanged(int tab);
    void OnQRCodeScanned(std::string const& code);
    Task<> OnClick_ShareProfile();
    void OnClick_Close();

    Handle<UserAvatar> _avatar;
    Handle<Stage::Label> _userName;
    Handle<Stage::RawImage> _qrCode;
    Handle<Stage::Node> _spinner;
    Handle<Stage::Node> _retryButton;
    Handle<Stage::Toggle> _ownTab;
    Handle<QRCodeCaptureView> _captureView;

    std::function<void()> _offerRequests; // Unless a link has opened another page.
    bool _isClosing = false;
    Stage::LatestLoad _load{this};
};

}

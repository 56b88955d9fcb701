/*
 * Shows the camera picture and looks for a QR code, then reports the text to the callback given to
 * Open. Open leads through the permission check in TryStart to SetRecording, which runs source and
 * decoder together, while OnUpdate brings new frames into the preview. Close undoes all of this
 * and also serves as the first step of Open.
 */
#include "Lark/Media/Screens/Qr/QRCodeCaptureView.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;
using Device::Permission;

void QRCodeCaptureView::Open(QRCodeScanned onCodeScanned)
{
    Close();
    _onCodeScanned = std::move(onCodeScanned);
    TaskUtils::Forget(TryStart());
}

void QRCodeCaptureView::Close()
{
    // Ends a permission request that is still pending, so that it can't start the camera after
    // closing.
    _starting.Cancel();
    _focus.End();
    SetRecording(false);
}

Task<> QRCodeCaptureView::TryStart()
{
    if (!co_await _starting.Only(Services::Need<Shell::DeviceManager>().HasPermissions({Permission::Camera}))) {
        co_await Controls::DevicePermissionMissingOverlay::Open(Permission::Camera);
        co_return;
    }
    // Recording pauses while the focus is lost and resumes with it. The subscription comes before
    // the first start, because a failed start calls Close, which must find it to end it.
    _focus = Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) { SetRecording(hasFocus); });
    SetRecording(true);
}

void QRCodeCaptureView::SetRecording(bool isRecording)
{
    if (!isRecording) {
        _decoder.StopDecoding();
        _qrSource.Stop();
        _preview->SetTexture(nullptr);
        _preview->GetNode()->SetActive(false);
        // Shown again until OnUpdate receives the next frame.
        _initializing->SetActive(true);
    } else if (_qrSource.Play()) {
        _decoder.Start();
    } else {
        // Calls back into SetRecording with false, a branch that never calls Close, so the
        // recursion ends there.
        Close();
        auto const error = Error::GeneralCameraError();
        Shell::PopupManager::Error(error);
        Analytics::LogError(error, {{"event_action", "QRCodeCaptureView"}});
    }
}

void QRCodeCaptureView::OnUpdate()
{
    // Without a new frame the preview stays as it is.
    if (!_qrSource.Update())
        return;
    _initializing->SetActive(false);
    _preview->GetNode()->SetActive(true);
    _preview->SetTexture(_qrSource.Texture());
}

void QRCodeCaptureView::OnQRCodeScanned(std::string const& text)
{
    Close();
    // The member is emptied before the call, so the callback can open the view again without its
    // new callback being lost.
    std::exchange(_onCodeScanned, {})(text);
}

MemberTable const& QRCodeCaptureView::Members()
{
    static auto const table = MemberTable::Of<QRCodeCaptureView>({
        Field<&QRCodeCaptureView::_initializing>(),
        Field<&QRCodeCaptureView::_preview>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<QRCodeCaptureView>("QRCodeCaptureView");

}

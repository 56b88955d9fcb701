#pragma once

#include <string>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Media/Services/Qr/Decoder.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Media {

class FittedTextureImage;

// Shows what the camera sees until it has read a code. It closes when its node is switched off.
class QRCodeCaptureView final : public Stage::Component {
public:
    using QRCodeScanned = Qr::Decoder::QrCodeDecoded;

    static MemberTable const& Members();

    void Open(QRCodeScanned onCodeScanned);
    void Close();

protected:
    void OnUpdate() override;
    void OnDisable() override { Close(); }

private:
    Task<> TryStart();
    void SetRecording(bool isRecording);
    void OnQRCodeScanned(std::string const& text);

    Handle<Stage::Node> _initializing; // Shows while there is no picture.
    Handle<FittedTextureImage> _preview;

    QRCodeScanned _onCodeScanned;
    Qr::PhoneCameraSource _qrSource;
    Qr::Decoder _decoder{_qrSource, [this](std::string const& text) { OnQRCodeScanned(text); }};
    Subscription _focus;
    Stage::LatestLoad _starting{this};
};

}

/*
 * Shows the camera's frames and answers with the path of a JPEG file of the photo. TakePhoto opens
 * the camera and the overlay, OnUpdate shows new frames until the button sets _isTaken, and Keep
 * writes the file and answers. OnDisable closes the camera and takes the texture away, from which
 * a Keep that is still writing learns that its overlay has closed.
 */
#include "Lark/Media/CameraOverlay.h"

#include "Core/IOUtils.h"
#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Media/ContentTypes.h"
#include "Lark/Shell/AppCanvas.h"
#include "Lark/Shell/AppConfig.h"
#include "Lark/Shell/PopupManager.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Drawing/Jpeg.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Media {

using namespace Stage;
using Device::CameraSide;

namespace {

constexpr int JpegQuality = 90;

TexturePtr MakeTexture(Device::CameraFrame frame)
{
    return std::make_shared<Texture>(frame.Width, frame.Height, std::move(frame.Pixels), true);
}

}

Task<std::string> CameraOverlay::TakePhoto(CameraSide preferred)
{
    auto const canvas = Shell::AppCanvas::Instance();
    // The canvas is checked first, so that the camera isn't opened without an overlay that would
    // close it again.
    if (!canvas || !Device::Camera::Get().Open(preferred))
        return Task<std::string>::FromValue(std::string());
    auto const overlay = canvas->OpenResourceToView<CameraOverlay>("UI/Overlays/CameraOverlay", true);
    overlay->_side = preferred;
    // An overlay that is used again would otherwise still be frozen from its last photo.
    overlay->_isTaken = false;
    return overlay->Ask();
}

void CameraOverlay::OnUpdate()
{
    if (_isTaken)
        return;
    if (auto const frame = Device::Camera::Get().NextFrame())
        _picture->SetTexture(MakeTexture(*frame));
}

void CameraOverlay::OnDisable()
{
    Device::Camera::Get().Close();
    _picture->SetTexture(nullptr);
    AnswerOverlay::OnDisable();
}

void CameraOverlay::OnClick_Switch()
{
    auto& camera = Device::Camera::Get();
    camera.Close();
    // Default isn't Front, so the first switch from it goes to the front camera.
    _side = _side == CameraSide::Front ? CameraSide::Rear : CameraSide::Front;
    camera.Open(_side);
}

void CameraOverlay::OnClick_TakePhoto()
{
    // The old value comes back, so a second click finds true and takes no other photo.
    if (std::exchange(_isTaken, true))
        return;
    TaskUtils::Forget(Keep(Device::Camera::Get().TakePhoto()));
}

Task<> CameraOverlay::Keep(Device::CameraFrame photo)
{
    auto const texture = MakeTexture(std::move(photo));
    _picture->SetTexture(texture);
    auto const path =
        Services::Get<Shell::AppConfig>()->CachingSettings.GetTempFile() + std::string(MediaExtensions::Jpg);
    auto const error = co_await IOUtils::FileWriteAsync(path, Jpeg::Encode(*texture, JpegQuality));
    // The texture serves as a mark of this opening: OnDisable replaces it with null, and a later
    // opening shows other textures. Nobody would receive the path then, so the file has to be
    // deleted here.
    if (_picture->GetTexture() != texture) { // Closed meanwhile.
        IOUtils::FileDelete(path);
        co_return;
    }
    if (error)
        Shell::PopupManager::Error(error);
    // A failed write answers like a cancelled photo, with an empty path, after the message.
    Answer(error ? "" : path);
}

MemberTable const& CameraOverlay::Members()
{
    static auto const table = MemberTable::Of<CameraOverlay>({
        Field<&CameraOverlay::_picture>("_picture"),
        Handler<&CameraOverlay::OnClick_TakePhoto>("OnClick_TakePhoto"),
        Handler<&CameraOverlay::OnClick_Switch>("OnClick_Switch"),
        Handler<&CameraOverlay::OnClick_Close>("OnClick_Close"),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CameraOverlay>("CameraOverlay");

}

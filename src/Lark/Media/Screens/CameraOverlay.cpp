#include "Lark/Media/Screens/CameraOverlay.h"

#include <algorithm>
#include <cmath>

#include "Core/Format.h"
#include "Core/IOUtils.h"
#include "Core/MemberTable.h"
#include "Core/MotionJpeg.h"
#include "Core/TaskUtils.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Media/Model/ContentTypes.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Drawing/Jpeg.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Media {

using namespace Stage;
using Device::CameraSide;

namespace {

constexpr int PhotoQuality = 90;
constexpr int VideoQuality = 70;

TexturePtr MakeTexture(Device::CameraFrame frame)
{
    return std::make_shared<Texture>(frame.Width, frame.Height, std::move(frame.Pixels), true);
}

}

Task<std::string> CameraOverlay::Open(CameraSide preferred, int videoSeconds)
{
    auto const canvas = Shell::AppCanvas::Instance();
    if (!canvas || !Device::Camera::Get().Open(preferred))
        return Task<std::string>::FromValue(std::string());
    auto const overlay = canvas->OpenResourceToView<CameraOverlay>("UI/Media/CameraOverlay", true);
    overlay->_side = preferred;
    overlay->_videoSeconds = videoSeconds;
    overlay->_isTaken = false;
    overlay->_photoButton->SetActive(videoSeconds == 0);
    overlay->_videoButton->SetActive(videoSeconds > 0);
    overlay->_stopButton->SetActive(false);
    overlay->_switchButton->SetActive(true);
    overlay->_time->SetText("");
    overlay->OnUpdate(); // Nobody sees it without a picture.
    return overlay->Ask();
}

void CameraOverlay::OnUpdate()
{
    if (_isTaken)
        return;
    if (auto const frame = Device::Camera::Get().NextFrame()) {
        _picture->SetTexture(MakeTexture(*frame));
        if (_start > 0)
            Record(*frame);
    }
    if (_start > 0 && MainLoop::Now() - _start >= _videoSeconds)
        StopRecording();
}

void CameraOverlay::OnDisable()
{
    Device::Camera::Get().Close();
    _picture->SetTexture(nullptr);
    _frames.clear();
    _start = 0;
    AnswerOverlay::OnDisable();
}

void CameraOverlay::OnClick_Switch()
{
    if (_isTaken)
        return;
    auto& camera = Device::Camera::Get();
    camera.Close();
    auto const other = _side == CameraSide::Front ? CameraSide::Rear : CameraSide::Front;
    if (camera.Open(other))
        _side = other;
    else // There is only one.
        camera.Open(_side);
}

void CameraOverlay::OnClick_Shutter()
{
    if (_isTaken)
        return;
    if (_start > 0)
        return StopRecording();
    if (_videoSeconds > 0)
        return StartRecording();
    _isTaken = true;
    TaskUtils::Forget(KeepPhoto());
}

// ---- Photos

Task<> CameraOverlay::KeepPhoto()
{
    auto content = co_await _saving.Only(MainLoop::RunInBackground(
        [photo = MakeTexture(Device::Camera::Get().TakePhoto())] { return Jpeg::Encode(*photo, PhotoQuality); }));
    co_await Keep(std::move(content), MediaExtensions::Jpg);
}

Task<> CameraOverlay::Keep(std::string content, std::string_view extension)
{
    auto const path = Services::Need<AppConfig>().CachingSettings.GetTempFile() + std::string(extension);
    auto const writing = IOUtils::FileWriteAsync(path, std::move(content));
    auto const wanted = _saving.Only(writing);
    writing.OnEnd([wanted, path] {
        if (wanted.IsCancelled()) // The camera was closed meanwhile.
            IOUtils::FileDelete(path);
    });
    auto const error = co_await wanted;
    if (error)
        Shell::PopupManager::Error(error);
    Answer(error ? "" : path);
}

// ---- Videos

void CameraOverlay::StartRecording()
{
    _start = MainLoop::Now();
    _videoButton->SetActive(false);
    _stopButton->SetActive(true);
    _switchButton->SetActive(false);
}

void CameraOverlay::Record(Device::CameraFrame const& frame)
{
    auto const now = MainLoop::Now();
    _time->SetText(Format::Text("0:{0:00}", int(now - _start)));
    _size = {frame.Width, frame.Height, {}};
    _frames.push_back(
        {MainLoop::RunInBackground([texture = _picture->GetTexture()] { return Jpeg::Encode(*texture, VideoQuality); }),
            now});
}

void CameraOverlay::StopRecording()
{
    if (_frames.empty())
        return;
    _isTaken = true;
    TaskUtils::Forget(KeepVideo(MainLoop::Now()));
}

Task<> CameraOverlay::KeepVideo(double end)
{
    auto const size = _size;
    auto const frames = std::exchange(_frames, {});
    std::vector<MotionJpeg::Frame> video;
    for (std::size_t i = 0; i < frames.size(); ++i) {
        auto const next = i + 1 < frames.size() ? frames[i + 1].Time : end;
        auto const milliseconds = std::max(1, int(std::lround((next - frames[i].Time) * 1000)));
        video.push_back({co_await _saving.Only(frames[i].Picture), milliseconds});
    }
    co_await Keep(MotionJpeg::Write(size.Width, size.Height, video), MediaExtensions::Mp4);
}

MemberTable const& CameraOverlay::Members()
{
    static auto const table = MemberTable::Of<CameraOverlay>({
        Field<&CameraOverlay::_picture>(),
        Field<&CameraOverlay::_photoButton>(),
        Field<&CameraOverlay::_videoButton>(),
        Field<&CameraOverlay::_stopButton>(),
        Field<&CameraOverlay::_switchButton>(),
        Field<&CameraOverlay::_time>(),
        Handler<&CameraOverlay::OnClick_Shutter>(),
        Handler<&CameraOverlay::OnClick_Switch>(),
        Handler<&CameraOverlay::OnClick_Close>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<CameraOverlay>("CameraOverlay");

}

/*
 * Decodes a video one frame at a time in the background and shows each frame when a clock on the
 * main loop reaches its time. Play starts Run, which queues the sound, waits and shows until no
 * frame comes, then pauses and raises OnEnded. Each wait in Run goes through _playing, which Pause
 * cancels, so a new Play first ends the run before it.
 */
#include "Lark/Media/Screens/Video/VideoPlayer.h"

#include <algorithm>

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Device/Speaker.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Templates/ComponentType.h"
#include "Video/Decoder.h"

namespace Lark::Media {

using namespace Stage;
using MainLoop::RunInBackground;

void VideoPlayer::Play(std::string path, double from)
{
    Pause();
    _isPlaying = true;
    // Must come after Pause, which writes _time itself.
    _time = from;
    TaskUtils::Forget(Run(std::move(path)));
}

void VideoPlayer::Pause()
{
    _playing.Cancel();
    // Has to be read before _start is dropped; afterwards Time would return the old _time.
    _time = Time();
    _start.reset();
    _isPlaying = false;
    // Stops the speaker only if this run has queued sound, so a silent video doesn't cut off
    // somebody else's.
    if (std::exchange(_hasSound, false))
        Device::Speaker::Get().Stop();
}

void VideoPlayer::Stop()
{
    Pause();
    _time = _duration = 0;
    _screen->SetTexture(nullptr);
    _screen->GetNode()->SetActive(false);
}

double VideoPlayer::Time() const { return _start ? MainLoop::Now() - *_start : _time; }

// Each picture is decoded while the one before it shows.
Task<> VideoPlayer::Run(std::string path)
{
    auto const decoder = co_await _playing.Also(
        RunInBackground([path, from = _time] { return std::shared_ptr(Video::Decoder::Open(path, {.From = from})); }));
    _duration = decoder ? decoder->Duration() : 0;

    while (decoder) {
        auto const frame = co_await _playing.Also(RunInBackground([decoder, now = Time()] {
            auto next = decoder->Next(now);
            return next ? std::make_shared<Video::Frame>(std::move(*next)) : nullptr;
        }));
        if (!frame)
            break;
        // The clock starts with the first decoded frame, so the time for opening isn't counted.
        // With _time 12 and the main loop at 100, _start is 88 and Time gives 12.
        if (!_start)
            _start = MainLoop::Now() - _time;
        if (!frame->Sound.empty()) {
            _hasSound = true;
            Device::Speaker::Get().Queue(frame->Sound, {Video::SampleRate, Video::Channels});
        }
        co_await _playing.Also(WaitFor(frame->Time));
        Show(std::move(*frame));
    }

    bool const hasFailed = !decoder || decoder->HasFailed();
    if (!hasFailed)
        co_await _playing.Also(WaitFor(_duration));
    Pause();
    OnEnded(hasFailed ? Error::MediaVideoError() : nullptr);
}

Task<> VideoPlayer::WaitFor(double time)
{
    constexpr double Longest = 3600; // A file may claim any time.
    // A time already reached gives no delay. The cap also keeps the milliseconds within an int:
    // 3600 seconds are 3,600,000.
    auto const seconds = std::min(time - Time(), Longest);
    return seconds > 0 ? MainLoop::Delay(int(seconds * 1000)) : Task<>::Completed();
}

void VideoPlayer::Show(Video::Frame frame)
{
    _screen->GetNode()->SetActive(true);
    _screen->SetTexture(std::make_shared<Texture>(frame.Width, frame.Height, std::move(frame.Pixels)));
    OnFrame();
}

MemberTable const& VideoPlayer::Members()
{
    static auto const table = MemberTable::Of<VideoPlayer>({Field<&VideoPlayer::_screen>()});
    return table;
}

static auto const Registered = ComponentType::Add<VideoPlayer>("VideoPlayer");

}

#include "Lark/Media/Screens/Video/VideoOverlay.h"

#include <algorithm>
#include <cmath>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Media/Screens/Video/VideoPlayer.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Media {

using namespace Stage;

namespace {

constexpr int SeekDelay = 120; // Milliseconds that the knob must rest.

std::string Clock(double seconds)
{
    auto const whole = int(std::lround(std::clamp(seconds, 0.0, 359999.0)));
    return Format::Text("{0}:{1:00}", whole / 60, whole % 60);
}

}

void VideoOverlay::OnCreate()
{
    _subscriptions += _player->OnFrame.Add([this] { ShowState(); });
    _subscriptions += _player->OnEnded.Add([this](ErrorPtr const& error) { OnEnded(error); });
}

Task<> VideoOverlay::Open(std::string pathOrAddress)
{
    _spinner->SetActive(true);
    _controls->SetActive(false);
    _path = pathOrAddress;
    _isFetched = false;
    if (pathOrAddress.starts_with("http")) {
        auto const path = co_await _load.Only(Services::Need<MediaStoreService>().GetVideoPath({.Url = pathOrAddress}));
        if (path.HasError())
            co_return OnEnded(path.Error());
        _path = path.Value();
        _isFetched = true;
    }

    _focus = Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) {
        if (!hasFocus)
            Pause();
    });
    if (Services::Need<Shell::FocusManager>().HasFocus())
        _player->Play(_path);
    else
        ShowState(); // It came too late to be seen.
}

void VideoOverlay::Play(double from)
{
    _player->Play(_path, from);
    ShowState();
}

void VideoOverlay::Pause()
{
    _load.Cancel();
    _player->Pause();
    ShowState();
}

void VideoOverlay::ShowState()
{
    _spinner->SetActive(false);
    _controls->SetActive(true);
    _playIcon->SetActive(!_player->IsPlaying());
    _pauseIcon->SetActive(_player->IsPlaying());
    auto const duration = _player->Duration();
    _position->SetValueWithoutNotify(duration > 0 ? float(_player->Time() / duration) : 0);
    ShowTime(_player->Time());
}

void VideoOverlay::ShowTime(double seconds)
{
    auto const duration = _player->Duration();
    _time->SetText(duration > 0 ? Clock(std::min(seconds, duration)) + " / " + Clock(duration) : Clock(seconds));
}

void VideoOverlay::OnEnded(ErrorPtr const& error)
{
    if (!error)
        return ShowState();
    if (_isFetched)
        Services::Need<MediaStoreService>().Videos.Forget(_path); // The next try fetches it again.
    OnClick_Close();
    Shell::PopupManager::Error(error);
    Analytics::LogError(error);
}

void VideoOverlay::OnClick_PlayOrPause()
{
    constexpr double NearTheEnd = 0.05;
    if (_player->IsPlaying())
        Pause();
    else if (_controls->IsSelfActive())
        Play(_player->Time() + NearTheEnd < _player->Duration() ? _player->Time() : 0);
}

void VideoOverlay::OnValueChanged_Position(float share)
{
    _player->Pause();
    ShowTime(share * _player->Duration());
    TaskUtils::Forget(GoOnAfterSeeking());
}

Task<> VideoOverlay::GoOnAfterSeeking()
{
    co_await _load.Only(TaskUtils::SafeDelay(SeekDelay));
    while (_position->IsPressed())
        co_await _load.Also(TaskUtils::SafeDelay(SeekDelay));
    Play(_position->Value() * _player->Duration());
}

void VideoOverlay::OnClick_Close() { PoolingSystem::Release(this); }

MemberTable const& VideoOverlay::Members()
{
    static auto const table = MemberTable::Of<VideoOverlay>({
        Field<&VideoOverlay::_player>(),
        Field<&VideoOverlay::_spinner>(),
        Field<&VideoOverlay::_controls>(),
        Field<&VideoOverlay::_playIcon>(),
        Field<&VideoOverlay::_pauseIcon>(),
        Field<&VideoOverlay::_position>(),
        Field<&VideoOverlay::_time>(),
        Handler<&VideoOverlay::OnClick_PlayOrPause>(),
        Handler<&VideoOverlay::OnValueChanged_Position>(),
        Handler<&VideoOverlay::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<VideoOverlay>("VideoOverlay");

}

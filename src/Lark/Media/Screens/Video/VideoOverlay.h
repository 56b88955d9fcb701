/*
 * Declares the component that joins a VideoPlayer to its controls: a slider, a time label, a
 * spinner and the two icons. Open takes a path or an address and returns a task; the private
 * handlers take the clicks, the slider's value and the player's end.
 */
#pragma once

#include <string>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {

// Forward declarations are enough here, because the members hold these types only through Handle.
class Label;
class Slider;

}

namespace Lark::Media {

class VideoPlayer;

// A video over the whole screen, with its controls. See MediaViewBridge::OpenVideoPlayer.
class VideoOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> Open(std::string pathOrAddress);

protected:
    void OnCreate() override;
    // Ends the subscription in _focus alone and leaves those in _subscriptions.
    void OnDisable() override { _focus.End(); }

private:
    void Play(double from);
    void Pause();
    Task<> GoOnAfterSeeking();
    void ShowState();
    void ShowTime(double seconds);
    void OnEnded(ErrorPtr const& error);

    void OnClick_PlayOrPause();
    void OnValueChanged_Position(float share);
    void OnClick_Close();

    Handle<VideoPlayer> _player;
    Handle<Stage::Node> _spinner;
    Handle<Stage::Node> _controls;
    Handle<Stage::Node> _playIcon;
    Handle<Stage::Node> _pauseIcon;
    Handle<Stage::Slider> _position;
    Handle<Stage::Label> _time;

    std::string _path;
    bool _isFetched = false;
    Subscriptions _subscriptions;
    Subscription _focus;
    Stage::LatestLoad _load{this};
};

}

#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class LayoutElement;

}

namespace Lark::Play {

// The top bar and the explanation of the mode in which the user chooses whose scores this phone enters.
class EnterScorePlayerSettings final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(bool isOffered);
    bool SettingsMode() const { return _isOn; }
    void SetSettingsMode(bool isOn);

private:
    void Show(float share);

    Handle<Stage::Node> _settingsButton;
    Handle<Stage::CanvasGroup> _holeTopBar;
    Handle<Stage::CanvasGroup> _settingsTopBar;
    Handle<Stage::LayoutElement> _settingsInfoBox;
    float _infoBoxHeight = 200;
    bool _isOn = false;
    Stage::TweenSlot _change;
};

}

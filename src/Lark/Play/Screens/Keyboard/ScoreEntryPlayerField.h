#pragma once

#include <cstdint>

#include "Stage/ControlEvent.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Box;
class Label;

}

namespace Lark::Play {

class RudevIndicators;
struct HoleEntry;

// A player's or a team's row above the score keyboard. In the settings mode a check mark takes the place of the score,
// and says whether this phone enters it.
class ScoreEntryPlayerField final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Without strokes (-1) it shows those that the player receives on the hole.
    void SetData(HoleEntry const& entry, int64_t id, int strokes, bool isSelected);
    void SetSettingsMode(bool isOn);

    Stage::ControlEvent<int64_t> OnTapped;

private:
    void OnDisable() override;
    void OnClick() { OnTapped(_id); }
    void ShowNames(HoleEntry const& entry);
    void ShowLook();

    Handle<Stage::Label> _nameText;
    Handle<Stage::Label> _detailsText;
    Handle<Stage::Label> _scoreText;
    Handle<RudevIndicators> _rudev;
    Handle<Stage::Box> _fieldBackground;
    Handle<Stage::Box> _scoreBackground;
    Handle<Stage::CanvasGroup> _nameGroup;
    Handle<Stage::CanvasGroup> _scoreGroup;
    Handle<Stage::CanvasGroup> _checkmarkGroup;
    Handle<Stage::Node> _checkmark;
    Handle<Stage::Node> _uncheckedRing;

    int64_t _id = 0;
    bool _isSelected = false;
    bool _isOwn = false;
    bool _isEnteredHere = true;
    float _settingsShare = 0; // 1 in the settings mode.
    Stage::TweenSlot _modeChange;
};

}

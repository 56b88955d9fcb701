#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Lark/Game/Model/Formats/GameFormatConfig.h"
#include "Lark/Game/Model/Formats/GameFormatSettingType.h"
#include "Stage/Component.h"

namespace Lark::Game {
class EventRound;
}

namespace Lark::Stage {
class CanvasGroup;
class Label;
}

namespace Lark::Setup {

using GameFormatConfigPtr = std::shared_ptr<Game::GameFormatConfig>;

// A row that edits one setting of a configuration in place: a switch, a picker or a number.
class GameFormatOptionElement : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(Game::GameFormatSettingType type, GameFormatConfigPtr config, std::function<void()> onValueChanged,
        bool isLastElement, bool isLocked);

protected:
    virtual void ShowValue() = 0;
    void ReportChange();

    Game::GameFormatSettingType _type{};
    GameFormatConfigPtr _config;

private:
    Handle<Stage::Label> _title;
    Handle<Stage::Node> _divider;
    Handle<Stage::CanvasGroup> _control;
    float _lockAlpha = 0.5f;
    std::function<void()> _onValueChanged;
};

// Rudev has a number of lives for each length of round. A tournament's template needs both.
enum class LivesFor { NineHoles, EighteenHoles, Both };
LivesFor LivesOf(Game::EventRound const& round);

// The rows of all settings that a format has: UI/Setup/Formats/Options.
class GameFormatOptionList final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(GameFormatConfigPtr config, LivesFor lives, bool isLocked);

private:
    void RefreshOptionsList();

    Handle<Stage::Node> _formatHeader;
    Handle<GameFormatOptionElement> _tieBreak;
    Handle<GameFormatOptionElement> _livesForNine;
    Handle<GameFormatOptionElement> _livesForEighteen;
    Handle<GameFormatOptionElement> _wager;
    Handle<GameFormatOptionElement> _carryOver;
    Handle<GameFormatOptionElement> _points;
    Handle<GameFormatOptionElement> _results;
    Handle<GameFormatOptionElement> _handicaps;
    Handle<GameFormatOptionElement> _playingHandicaps;
    Handle<GameFormatOptionElement> _percentage;
    Handle<GameFormatOptionElement> _matchPlayHandicaps;
    GameFormatConfigPtr _config;
    LivesFor _lives = LivesFor::Both;
    bool _isLocked = false;
};

}

#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Media {

class MediaCacheImage;

}

namespace Lark::Stage {

class Button;
class InputField;
class Label;
class Toggle;

}

// The blocks of the game's set-up. They edit the game, and their screen sets them up again at each change.
namespace Lark::Setup {

class RoundDateComponent;

class EventCourseInfo final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Courses::GameCoursePtr const& course);

private:
    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _courseName;
};

// The game's name and date.
class EventGeneralInfo final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

private:
    void OnGameNameChanged(std::string const& value);
    void ShowName();

    Handle<Stage::InputField> _name;
    Handle<RoundDateComponent> _date;
    Game::GameEventPtr _game;
};

// The card of the primary or the side format: UI/Setup/FormatCard. Tapped, it leads to the others, or says why it can't.
class EventGameFormatComponent final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(int64_t formatId, bool isPrimary, bool changesRequired);

private:
    void OnClick_SelectGameFormat(bool primary);

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _formatName;
    Handle<Stage::Label> _icon;
    Handle<Media::MediaCacheImage> _adIcon;
    Handle<Media::MediaCacheImage> _advertiserLogo;
    Handle<Stage::Node> _changesRequiredElement;
};

// Both formats, which can be swapped and kept as the user's defaults.
class EventGameFormatsWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool isNewGame);
    bool ShouldSaveNewDefaultGameFormats() const;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void ShowFormats();
    void OnToggle_SaveDefaultGameFormats();
    void OnClick_SwapGameFormats();
    void OnClick_OpenGameFormatInfo();
    void MoveCards(float progress); // 1 is where they meet.
    Task<> SwapFormats();

    Handle<EventGameFormatComponent> _primaryGameComponent;
    Handle<EventGameFormatComponent> _sideGameComponent;
    Handle<Stage::Button> _swapButton;
    Handle<Stage::Node> _inputLockLayer; // Covers the formats during a competition.
    Handle<Stage::Node> _naviButtonChangesIndicator;
    Handle<Stage::Node> _defaultGameFormatsElement;
    Handle<Stage::Toggle> _defaultGameFormatsToggle;
    Game::GameEventPtr _game;
    Game::EventRoundPtr _round;
    bool _isNewGame = false;
    bool _swapAnimationInProgress = false;
    bool _swapSyncInProgress = false;
};

// The way to the side contests, with their number.
class EventContestsButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::EventRound const& round);

private:
    void OnClick_OpenContests();

    Handle<Stage::Label> _count;
};

}

#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class SelectionIndicator;

}

namespace Lark::Stage {

class Button;
class Label;
class Toggle;

}

// The pieces of the screens on which a round gets its course, for single rounds and tournaments.
namespace Lark::Setup {

// A course with its distance: UI/Setup/CourseHeader.
class CourseSetupHeader final : public Stage::Component, public Maps::ILocation {
public:
    static MemberTable const& Members();

    void Setup(Courses::CoursePtr const& course, bool skipLocationEvents);
    void StopFollowingLocation(); // Until the next Setup. It also stops when it is deactivated.
    Courses::CoursePtr const& Course() const { return _course; }
    void SetXPosition(float x);
    void AnimateTo(float x);

private:
    void OnDisable() override { StopFollowingLocation(); }
    void UpdateDistance();
    void OnClick_OpenMap();
    void OnClick_OpenCourseView();

    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _clubName;
    Handle<Stage::Label> _location;
    Handle<Stage::Label> _distance;
    Handle<Stage::Button> _openMapButton;
    Courses::CoursePtr _course;
    Subscription _locationChanged;
};

// A course of nine holes has only a front nine. On the next full course the golfer plays what they chose on the last one,
// or all eighteen.
class HolesOnCourse {
public:
    void Fit(Game::GameEvent const& game, Game::EventRoundPtr const& round);

private:
    Game::HolesType _choice = Game::HolesType::Full18;
    bool _hasNoChoice = false;
};

// Eighteen holes, or one of the nines: UI/Setup/Holes.
class CourseSetupHoles final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
    void ForgetChoice() { _holesOnCourse = {}; }
    Task<> OnClick_PickHoleFormat(int holes); // A HolesType.
    void FitToCourse();

private:
    Handle<Stage::Toggle> _full18;
    Handle<Stage::Toggle> _front9;
    Handle<Stage::Toggle> _back9;
    Game::GameEventPtr _game;
    Game::EventRoundPtr _round;
    HolesOnCourse _holesOnCourse;
};

// The tees that the current round gives to men and to women: UI/Setup/Teeboxes.
class CourseSetupTeeboxes final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);
    void Reset() { Setup(nullptr, nullptr); }

private:
    void OnClick_OpenInfo();
    void OnClick_PickTeeboxMen();
    void OnClick_PickTeeboxWomen();

    Handle<Stage::Label> _teeboxMen;
    Handle<Stage::Label> _teeboxWomen;
    bool _sendsChanges = true; // At once, if the game is configured.
};

// Opens the course picker, unless the course of the current round has to stay.
class SelectCourseButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void OnClick_TryOpenSelectCourseView();

private:
    bool _checkForPermissions = true;
    bool _checkForIsEditingFlag = true;
};

// Chooses the holes of the current round in a sheet. A start hole that fits the choice stays.
class SelectHolesTypeOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(Game::EventRoundPtr const& round, bool ignoreGameSync);

private:
    Task<> OnClick_Confirm();
    void OnClick_Cancel();

    Handle<Stage::Toggle> _full18;
    Handle<Stage::Toggle> _front9;
    Handle<Stage::Toggle> _back9;
    bool _ignoreGameSync = false;
};

}

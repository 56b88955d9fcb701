#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Courses/Model/Course.h"
#include "Lark/Maps/Services/LocationListener.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Maps {

class MeasuredShotLine;
class MeasureShotTip;

enum class MeasureShotState { Open = 0, Measure = 1, SaveResult = 2, Close = 3 };

// Measures a shot on the map of the current hole: the golfer marks where it was played from, walks to the ball or drags
// a marker there, and saves or shares a picture of it. It moves the map's camera while it is open.
class MeasureShot final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    void Setup(std::function<void(bool mediaSaved)> onViewClose);
    void Reset(); // Closes it at once, without the callback.
    bool IsInterrupted() const; // Reset has ended a measurement on the current hole.
    void GoOn(std::function<void(bool mediaSaved)> onViewClose); // With that one.
    void ForgetInterrupted() { _interrupted.reset(); }
    bool IsOpen() const { return GetNode()->IsSelfActive(); }

    bool AllowClose() const override { return _viewState == MeasureShotState::Close; }
    void OnBackNavigationRequested() override { OnClick_Back(); }

protected:
    void OnCreate() override;

private:
    enum class Destination { Gallery, Feed };

    void SwitchState(MeasureShotState state);
    void SlidePanels();
    bool AddEndMarker(); // False if neither the golfer nor the green has a position.
    void OnLocationChanged();
    std::optional<Stage::Vec2> TrackedFix() const;
    void SetTexts();
    void ShowGpsState();
    void UpdateDistance();
    void OnClubPicked(int index);
    Task<> CaptureScreen(Destination destination);

    void OnClick_StartMeasuring();
    void OnClick_SelectClub();
    void OnClick_ToggleGPSState();
    void OnClick_SaveResult();
    void OnClick_Back();
    void OnClick_Close() { SwitchState(MeasureShotState::Close); }
    Task<> OnClick_ShareResult() { return CaptureScreen(Destination::Feed); }
    Task<> OnClick_SaveImage() { return CaptureScreen(Destination::Gallery); }

    struct Interrupted {
        int Hole = 0;
        Stage::Vec2 Start;
        std::optional<Stage::Vec2> End; // None follows the golfer.
        int Club = 0;
    };

    using Labels = std::vector<Handle<Stage::Label>>;
    Handle<MeasuredShotLine> _shot;
    std::vector<Handle<Stage::Node>> _panels; // One for each state but Close. They slide in from below.
    Handle<Stage::Node> _title;
    Handle<Stage::Node> _backButton; // Over the result.
    Handle<Stage::Node> _shareElements; // What becomes the picture.
    Handle<MeasureShotTip> _measureShotTip;
    Labels _holeTexts;
    Labels _distanceTexts;
    Labels _unitTexts;
    Labels _clubTexts;
    Handle<Stage::Label> _measureClubText; // Its short name.
    Handle<Stage::Label> _courseText;
    Handle<Stage::Label> _gpsLocationToggleText;
    Handle<Stage::Label> _measuringText;

    MeasureShotState _viewState = MeasureShotState::Close;
    std::function<void(bool)> _onViewClose;
    Courses::GameCoursePtr _course;
    Courses::CourseHole _currentHole;
    std::string _draft; // Of what is shared, with its text (Storage/Drafts.h).
    int _selectedClub = -1; // None.
    std::optional<bool> _formerGps; // Given back on closing, unless the golfer has chosen here.
    bool _played = false; // The golfer has finished the hole, and stands elsewhere.
    bool _capturingShot = false;
    bool _notifyMediaSaved = false;
    std::optional<Interrupted> _interrupted;
    std::optional<LocationListener> _locations;
    Subscriptions _shotEvents;
    Stage::TweenSlot _slide;
    Stage::LatestLoad _capture{this};
};

}

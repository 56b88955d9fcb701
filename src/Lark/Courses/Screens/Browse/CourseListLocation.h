#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Controls/Layout/CollapsableElement.h"
#include "Lark/Courses/Screens/Browse/GpsHint.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Courses {

// Whether course lists begin with the nearest: asks for the position, and drives the button and the hint that say so.
// It stands beside the view's component.
class CourseListLocation final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open(bool isPrevious); // Only a return respects that the golfer has switched it off.
    void Close();
    void Hide(); // In place of Open, for a list that has no use for the position.

    Stage::ControlEvent<> OnChanged; // The lists are to be sorted again.

private:
    void OnCreate() override;
    void ShowHint();
    void AskForLocation(bool explainsRefusal);
    Task<> RefreshLocationServices(bool hasPermission);
    Task<> OnClick_RequestLocationPermission();

    Handle<Stage::Node> _locationPermissionButton;
    Handle<Stage::Label> _locationPermissionIcon;
    Handle<GpsHint> _gpsHint;
    Handle<Controls::CollapsableElement> _searchBar; // The hint gives way to it.
    bool _isOpen = false;
    bool _gpsHintActive = false;
    bool _checkLocationPermissionOnFocus = false; // It may have been granted in the device's settings.
    Subscription _focus;
    Subscription _searchBarChanges;
    Stage::LatestLoad _locationWait{this};
};

}

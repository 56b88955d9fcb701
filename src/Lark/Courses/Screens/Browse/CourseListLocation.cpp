#include "Lark/Courses/Screens/Browse/CourseListLocation.h"

#include "Core/TaskUtils.h"
#include "Lark/Controls/Overlays/DevicePermissionMissingOverlay.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Courses {

using Maps::LocationService;
using Texts::ScriptLocalization::Get;

void CourseListLocation::OnCreate()
{
    _searchBarChanges = _searchBar->OnStateChanged.Add([this](bool) { ShowHint(); });
}

void CourseListLocation::Open(bool isPrevious)
{
    if (!isPrevious)
        Hide();
    _isOpen = true;
    _locationPermissionButton->SetActive(true);
    _focus = Services::Need<Shell::FocusManager>().OnFocus.Add([this](bool hasFocus) {
        if (hasFocus && std::exchange(_checkLocationPermissionOnFocus, false))
            AskForLocation(/*explainsRefusal=*/false);
    });
    if (!isPrevious || CourseAPI::UseGpsForCourseListing())
        AskForLocation(/*explainsRefusal=*/false);
}

void CourseListLocation::Close()
{
    _isOpen = _checkLocationPermissionOnFocus = false;
    _focus.End();
}

void CourseListLocation::Hide()
{
    _locationPermissionButton->SetActive(false);
    _gpsHintActive = false;
    _gpsHint->Collapse();
}

void CourseListLocation::ShowHint() { _gpsHint->Toggle(_gpsHintActive && !_searchBar->GetNode()->IsSelfActive()); }

void CourseListLocation::AskForLocation(bool explainsRefusal)
{
    auto const answer = [self = Handle(this), explainsRefusal](bool isGranted) {
        if (!self || !self->_isOpen)
            return;
        if (explainsRefusal && !Services::Need<LocationService>().IsEnabledByUser) {
            self->_checkLocationPermissionOnFocus = true;
            if (isGranted)
                Shell::PopupManager::Show("GPSDisabled");
            else
                TaskUtils::Forget(Controls::DevicePermissionMissingOverlay::Open(Device::Permission::Location));
        }
        TaskUtils::Forget(self->RefreshLocationServices(isGranted));
    };
    Services::Need<LocationService>().EnsurePermissions([=] { answer(true); }, [=] { answer(false); });
}

Task<> CourseListLocation::RefreshLocationServices(bool hasPermission)
{
    auto& location = Services::Need<LocationService>();
    _locationWait.Cancel();
    if (hasPermission)
        co_await _locationWait.Only(Maps::WaitForLocationOrTime(&location, TimeSpan::FromSeconds(3)).Wait());
    bool const isLocated = hasPermission && location.HasLocation();
    CourseAPI::SetUseGpsForCourseListing(isLocated);
    _gpsHintActive = !isLocated;
    ShowHint();
    _locationPermissionIcon->SetColor(Shell::ColorManager::GetColor(isLocated ? "CVGREEN" : "LISTITEM_SELECTED"));
    OnChanged();
}

Task<> CourseListLocation::OnClick_RequestLocationPermission()
{
    if (!CourseAPI::UseGpsForCourseListing()) {
        AskForLocation(/*explainsRefusal=*/true);
    } else if (co_await Shell::PopupManager::Confirm(
                   Get("Popup_DisableGPSCourseList_Headline"), Get("Popup_DisableGPSCourseList_Content"))) {
        co_await RefreshLocationServices(/*hasPermission=*/false);
    }
}

MemberTable const& CourseListLocation::Members()
{
    static auto const table = MemberTable::Of<CourseListLocation>({
        Field<&CourseListLocation::_locationPermissionButton>(),
        Field<&CourseListLocation::_locationPermissionIcon>(),
        Field<&CourseListLocation::_gpsHint>(),
        Field<&CourseListLocation::_searchBar>(),
        Field<&CourseListLocation::OnChanged>(),
        Handler<&CourseListLocation::OnClick_RequestLocationPermission>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<CourseListLocation>("CourseListLocation");

}

/*
 * Colours the strip behind the system's status bar, and shows or hides that bar and picks its
 * icons. What was last asked of the system is kept in static fields that all strips share, so that
 * the device is called only for a change.
 */
#include "Lark/Shell/Display/StatusBar.h"

#include "Device/ScreenArea.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

void StatusBar::Init(ViewBase::StatusBarSettings const& settings)
{
    Init(settings.Show, settings.Color, settings.WhiteStatusBarIcons);
}

void StatusBar::Init(bool isVisible, Color const& color, bool useWhiteIcons)
{
    // A strip that isn't visible is merely transparent: the system's bar stays on, with the icons
    // asked for.
    SetStatusBarColor(isVisible ? color : Color::Clear());
    ForceToggleNativeStatusBar(/*isShown=*/true, useWhiteIcons);
}

Color StatusBar::StatusBarColor() const { return _backgroundImage ? _backgroundImage->Color() : Color::Clear(); }

void StatusBar::SetStatusBarColor(Color const& left, Color const& right)
{
    if (!_backgroundImage)
        return;
    _backgroundImage->SetColor(left);
    _backgroundImage->SetGradient(right, /*degrees=*/0);
}

void StatusBar::SetSortingOverride(bool overridesSorting)
{
    if (auto const canvas = GetComponent<Canvas>())
        canvas->SetOverrideSorting(overridesSorting);
}

void StatusBar::ForceToggleNativeStatusBar(bool isShown, bool useWhiteIcons)
{
    // Has to come before the icons, which are passed on only while this flag is set.
    if (std::exchange(_isShown, isShown) != isShown)
        Device::ScreenArea::Get().ShowSystemBars(isShown);
    UpdateStatusBarColor(useWhiteIcons);
}

void StatusBar::UpdateStatusBarColor(bool useWhiteIcons)
{
    // While the bar is hidden, the exchange isn't reached, so the wish for white icons isn't
    // remembered either. It has to be given again when the bar is shown.
    if (_isShown && std::exchange(_hasWhiteIcons, useWhiteIcons) != useWhiteIcons)
        Device::ScreenArea::Get().UseWhiteIcons(useWhiteIcons);
}

MemberTable const& StatusBar::Members()
{
    static auto const table = MemberTable::Of<StatusBar>({Field<&StatusBar::_backgroundImage>().Optional()});
    return table;
}

static ComponentType const Registered = ComponentType::Add<StatusBar>("StatusBar");

}

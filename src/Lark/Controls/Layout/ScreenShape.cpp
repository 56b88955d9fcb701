/*
 * Sets heights and positions from what DisplayManager reports about the screen.
 * AutoMinHeightFromSafeAreaType follows changes of the safe area while it is enabled. The others
 * choose a value at fixed moments: AspectRatioPositioner and LerpHeightWithAspectRatio on being
 * enabled, the latter also when Refresh is called, and BottomButtonAspectRatioFitter at its start.
 */
#include "Lark/Controls/Layout/ScreenShape.h"

#include <algorithm>

#include "Lark/Shell/Display/DisplayManager.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::DisplayManager;

// ---- AutoMinHeightFromSafeAreaType

void AutoMinHeightFromSafeAreaType::OnEnable()
{
    _safeAreaChange = DisplayManager::OnSafeAreaChanged.Add([this](Rect const&) { Update(); });
    // The subscription ends in OnDisable, so a change made while this was disabled is caught up
    // with here.
    Update();
}

void AutoMinHeightFromSafeAreaType::Update()
{
    auto const covered = DisplayManager::GetSafeAreaOffset();
    if (!_layoutElement)
        return;
    // The larger value wins: an inset of 34 with a _minHeight of 50 gives 50, an inset of 60 gives
    // 60. A type other than Bottom or Top leaves the element as it is.
    if (_safeAreaType == Shell::SafeAreaPanel::Type::Bottom)
        _layoutElement->SetMinHeight(std::max(covered.Bottom, _minHeight));
    else if (_safeAreaType == Shell::SafeAreaPanel::Type::Top)
        _layoutElement->SetMinHeight(std::max(covered.Top, _minHeight));
}

MemberTable const& AutoMinHeightFromSafeAreaType::Members()
{
    static auto const table = MemberTable::Of<AutoMinHeightFromSafeAreaType>({
        Field<&AutoMinHeightFromSafeAreaType::_layoutElement>(),
        Field<&AutoMinHeightFromSafeAreaType::_safeAreaType>(),
        Field<&AutoMinHeightFromSafeAreaType::_minHeight>(),
    });
    return table;
}

// ---- AspectRatioPositioner

void AspectRatioPositioner::OnEnable()
{
    auto const rect = _rect ? _rect.Get() : GetNode();
    // Asked first, so that the extra tall position takes precedence over the other two. With the
    // setting off, such a device gets whichever of them IsTallDevice selects.
    if (_utilizeExtraTallSetting && DisplayManager::IsExtraTallDevice())
        rect->SetAnchoredY(_extraTallDeviceLocalY);
    else
        rect->SetAnchoredY(DisplayManager::IsTallDevice() ? _tallDeviceLocalY : _shortDeviceLocalY);
}

MemberTable const& AspectRatioPositioner::Members()
{
    static auto const table = MemberTable::Of<AspectRatioPositioner>({
        Field<&AspectRatioPositioner::_shortDeviceLocalY>(),
        Field<&AspectRatioPositioner::_tallDeviceLocalY>(),
        Field<&AspectRatioPositioner::_extraTallDeviceLocalY>(),
        Field<&AspectRatioPositioner::_utilizeExtraTallSetting>(),
        Field<&AspectRatioPositioner::_rect>().Optional(),
    });
    return table;
}

// ---- LerpHeightWithAspectRatio

void LerpHeightWithAspectRatio::Refresh()
{
    // Height over width, so a taller screen gives a larger number. The casts keep the fraction
    // that a division of integers would drop.
    auto const ratio = float(DisplayManager::Height()) / float(DisplayManager::Width());
    auto const range = _maxAspectRatio - _minAspectRatio;
    // With the default range of 1.77 to 2.165, a ratio of 2 gives a share of about 0.58, and
    // heights of 100 to 200 then give about 158. Ratios outside the range are held at its ends; an
    // empty range gives _minHeight instead of dividing by zero.
    auto const share = range == 0 ? 0 : std::clamp((ratio - _minAspectRatio) / range, 0.f, 1.f);
    auto const height = Lerp(_minHeight, _maxHeight, share);
    GetNode()->SetSizeDelta({GetNode()->SizeDelta().X, height});
    // Axis 1 is the vertical one. A layout element on the same node is told the height too, so
    // that layout and node agree on it.
    if (auto const element = GetNode()->GetComponent<LayoutElement>())
        element->SetGiven(1, height);
}

MemberTable const& LerpHeightWithAspectRatio::Members()
{
    static auto const table = MemberTable::Of<LerpHeightWithAspectRatio>({
        Field<&LerpHeightWithAspectRatio::_minAspectRatio>(),
        Field<&LerpHeightWithAspectRatio::_maxAspectRatio>(),
        Field<&LerpHeightWithAspectRatio::_minHeight>(),
        Field<&LerpHeightWithAspectRatio::_maxHeight>(),
    });
    return table;
}

// ---- BottomButtonAspectRatioFitter

void BottomButtonAspectRatioFitter::OnStart()
{
    // A ratio equal to the limit still counts as lower. The text position and the button height
    // both depend on this one choice, so they change together.
    bool const isLower = DisplayManager::GetAspectRatio() <= _aspectRatio;
    if (_textRect)
        _textRect->SetAnchoredPosition(isLower ? _lowerAspectRatioTextPosition : _higherAspectRatioTextPosition);
    auto const height = isLower ? _lowerAspectRatioButtonHeight : _higherAspectRatioButtonHeight;
    // The layout element takes precedence, and _buttonRect is then left alone. Its height is set
    // directly just where no layout element is given.
    if (_buttonLayoutElement)
        _buttonLayoutElement->SetMinHeight(height);
    else if (_buttonRect)
        _buttonRect->SetHeight(height);
}

MemberTable const& BottomButtonAspectRatioFitter::Members()
{
    using Fitter = BottomButtonAspectRatioFitter;
    static auto const table = MemberTable::Of<Fitter>({
        Field<&Fitter::_aspectRatio>(),
        Field<&Fitter::_buttonRect>(),
        Field<&Fitter::_buttonLayoutElement>(),
        Field<&Fitter::_textRect>(),
        Field<&Fitter::_higherAspectRatioTextPosition>(),
        Field<&Fitter::_higherAspectRatioButtonHeight>(),
        Field<&Fitter::_lowerAspectRatioTextPosition>(),
        Field<&Fitter::_lowerAspectRatioButtonHeight>(),
    });
    return table;
}

// Runs during static initialization and makes each component known under its name.
static ComponentType const Registered[] = {
    ComponentType::Add<AutoMinHeightFromSafeAreaType>("AutoMinHeightFromSafeAreaType"),
    ComponentType::Add<AspectRatioPositioner>("AspectRatioPositioner"),
    ComponentType::Add<LerpHeightWithAspectRatio>("LerpHeightWithAspectRatio"),
    ComponentType::Add<BottomButtonAspectRatioFitter>("BottomButtonAspectRatioFitter"),
};

}

#include "Lark/Controls/Layout/ViewPlacement.h"

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Device/SystemInfo.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Controls/Control.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/TransformExtensions.h"
#include "Stage/TweenHelpers.h"

namespace Lark::Controls {

using namespace Stage;
using Shell::AppCanvas;
using Shell::DisplayManager;

// ---- ParentToView

void ParentToView::OnEnable()
{
    auto const own = GetNode()->GetComponentInParent<Shell::ViewBase>(); // Not the open one yet while it is being made.
    auto const view = own ? own : Shell::RouteViewController::CurrentView();
    if (!view || GetNode()->Parent() == view->GetNode())
        return;
    _originalParent = GetNode()->Parent();
    if (_originalParent)
        _parentHidden = _originalParent->GetOrAddComponent<ParentToViewAnchor>()->OnDisabled.Add(
            [this] { TaskUtils::Forget(DelaySetParent()); });
    GetNode()->SetParent(view->GetNode(), /*keepsWorldPosition=*/true);
    GetNode()->SetLocalScale(1);
    if (_setAsFirstSibling)
        GetNode()->SetAsFirstSibling();
}

// Not at once: the tree may not change while it is being hidden.
Task<> ParentToView::DelaySetParent()
{
    GetNode()->SetActive(false);
    co_await TaskUtils::SafeDelay(1);
    if (AppCanvas::IsApplicationQuitting)
        co_return;
    if (_parentBackIfOriginalParentIsDisabled && _originalParent)
        GetNode()->SetParent(_originalParent.Get(), /*keepsWorldPosition=*/true);
    GetNode()->SetActive(true);
    GetNode()->SetLocalScale(1);
}

// ---- InvisibleProxyButtonSpawner

void InvisibleProxyButtonSpawner::Refresh()
{
    if (!_originalButtonsContainer || !_buttonTemplate)
        return;
    PoolingSystem::ReleaseChildren(GetNode());
    for (auto const& child : _originalButtonsContainer->Children()) {
        auto const proxy = PoolingSystem::Get(_buttonTemplate);
        proxy->SetActive(true);
        proxy->SetParent(GetNode(), /*keepsWorldPosition=*/true);
        auto const button = proxy->GetComponent<Button>();
        if (!button)
            continue;
        button->OnClick.RemoveAll();
        button->OnClick.Add(this, [original = Handle<Node>(child.get())] {
            if (auto const target = original ? original->GetComponent<Button>() : nullptr)
                target->Click();
        });
    }
    TransformExtensions::ForceRebuildContent(GetNode());
}

// ---- MobileKeyboardPanelAdjuster

float MobileKeyboardPanelAdjuster::BottomBarHeight() const
{
    auto const canvas = AppCanvas::Instance();
    auto const bar = canvas ? canvas->CurrentBottomBar() : nullptr;
    return bar ? bar->Height() : 0;
}

void MobileKeyboardPanelAdjuster::OnEnable()
{
    _keyboardChange = DisplayManager::OnKeyboardChanged.Add([this] { Lift(); });
}

void MobileKeyboardPanelAdjuster::OnStart()
{
    if (!_panel || !_inputField) {
        Log::Error("MobileKeyboardPanelAdjuster: the panel or its field is missing at " + GetNode()->Path());
        Analytics::LogError(Error::InvalidParameters(), {{"type", "editor_reference_invalid"}});
        return;
    }
    _inputField->OnSelectionChanged.Add(this, &MobileKeyboardPanelAdjuster::Lift);
    _origOffset = _panel->OffsetMin() - Vec2{0, BottomBarHeight()};
    _panel->SetOffsetMin(_origOffset);
    _initialized = true;
    Move(_inputField->IsSelected());
}

void MobileKeyboardPanelAdjuster::Lift()
{
    if (_initialized && _inputField->IsSelected())
        Move(/*isUp=*/true);
}

// A press on a button of the panel ends the editing. It stays until the finger has gone, so that the tap isn't lost.
void MobileKeyboardPanelAdjuster::OnUpdate()
{
    if (_isUp && !_inputField->IsSelected() && !GetScene().GetInput().IsHeld())
        Move(/*isUp=*/false);
}

void MobileKeyboardPanelAdjuster::Move(bool isUp)
{
    _isUp = isUp;
    auto target = _origOffset.Y;
    auto const ratio = DisplayManager::GetKeyboardHeightRatio();
    // A phone tells the height of its keyboard late. At a desk there usually is none.
    if (isUp && (ratio > 0 || Device::SystemInfo::Get().PlatformName() != "Linux")) {
        _lastKbRatio = ratio > 0 ? ratio : _lastKbRatio;
        auto const canvas = AppCanvas::Instance();
        target = _lastKbRatio * (canvas ? canvas->GetNode()->Height() : 0) - BottomBarHeight();
        if (_isInsideSafeArea)
            target -= DisplayManager::GetSafeAreaOffset().Bottom;
    }
    // A panel that is up already follows the keyboard at once.
    auto const start = _panel->OffsetMin().Y;
    bool const follows = isUp && start != _origOffset.Y;
    TweenHelpers::To(
        start, target, follows ? 0 : _tweenTime, 0,
        [this](float offset, bool) {
            if (_panel)
                _panel->SetOffsetMin({_origOffset.X, offset});
        },
        _panel.Get(), isUp ? Ease::InQuad : Ease::OutQuad,
        [this, isUp] { SceneNodeExtensions::SetActiveIfNeeded(_objectsToSetWithPanel, isUp); });
    if (!isUp)
        InvokeOutCallback();
}

void MobileKeyboardPanelAdjuster::InvokeOutCallback()
{
    if (auto const callback = _outCallback)
        callback();
}

MemberTable const& ParentToView::Members()
{
    static auto const table = MemberTable::Of<ParentToView>({
        Field<&ParentToView::_setAsFirstSibling>(),
        Field<&ParentToView::_parentBackIfOriginalParentIsDisabled>(),
    });
    return table;
}

MemberTable const& InvisibleProxyButtonSpawner::Members()
{
    static auto const table = MemberTable::Of<InvisibleProxyButtonSpawner>({
        Field<&InvisibleProxyButtonSpawner::_originalButtonsContainer>(),
        Field<&InvisibleProxyButtonSpawner::_buttonTemplate>(),
    });
    return table;
}

MemberTable const& MobileKeyboardPanelAdjuster::Members()
{
    static auto const table = MemberTable::Of<MobileKeyboardPanelAdjuster>({
        Field<&MobileKeyboardPanelAdjuster::_panel>(),
        Field<&MobileKeyboardPanelAdjuster::_inputField>(),
        Field<&MobileKeyboardPanelAdjuster::_isInsideSafeArea>(),
        Field<&MobileKeyboardPanelAdjuster::_objectsToSetWithPanel>(),
        Field<&MobileKeyboardPanelAdjuster::_tweenTime>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ParentToView>("ParentToView"),
    ComponentType::Add<InvisibleProxyButtonSpawner>("InvisibleProxyButtonSpawner"),
    ComponentType::Add<MobileKeyboardPanelAdjuster>("MobileKeyboardPanelAdjuster"),
};

}

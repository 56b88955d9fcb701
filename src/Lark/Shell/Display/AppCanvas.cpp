/*
 * Arranges the open view, its status bar, safe area panel and bottom bar on one canvas.
 * SetupForView adopts a view, chooses its bars and puts them in front of it; SetupViewOffsets fits
 * the view between them, and so needs the bottom bar to be chosen first. A change of the safe area
 * repeats the placing but not the choice. Overlays come from the pool and are placed by the same
 * helper as views. Lifecycle events go to the crash report as breadcrumbs.
 */
#include "Lark/Shell/Display/AppCanvas.h"

#include <algorithm>

#include "Core/Log.h"
#include "Device/Lifecycle.h"
#include "Lark/Analytics/CrashReport.h"
#include "Lark/Shell/Display/DisplayManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Stage/Input/Input.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Shell {

using namespace Stage;

namespace {

void LogBreadcrumb(std::string_view message)
{
    // Without a crash report service the message is dropped.
    if (auto const crashReport = Services::Get<Analytics::CrashReport>())
        crashReport->LogBreadcrumb(message);
}

// As wide as a phone, in the middle, from `bottom` units above the lower edge to `top` units above the upper one.
void Place(Node* node, float bottom, float top)
{
    // The anchors tie the lower and upper edges to those of the parent, so the height follows the
    // canvas, while the width stays at 1080: from -540 to 540 around the middle. A negative `top`
    // leaves room above the node.
    node->SetPivot({0.5f, 0.5f});
    node->SetAnchors({0.5f, 0}, {0.5f, 1});
    node->SetOffsetMin({-AppCanvas::RefResolution.X / 2, bottom});
    node->SetOffsetMax({AppCanvas::RefResolution.X / 2, top});
}

}

void AppCanvas::OnCreate()
{
    _instance = this;
    IsApplicationQuitting = false;
    // No bar may show before a view has asked for it through SetBottomBarState.
    for (auto const& bar : _bottomBars) {
        if (bar.Object)
            bar.Object->Close();
    }
    _subscriptions += DisplayManager::OnSafeAreaChanged.Add([this](Rect) {
        // Those at the edges come first, whoever listened first.
        for (auto const panel : GetNode()->GetComponentsInChildren<SafeAreaPanel>()) {
            if (panel->IsActiveAndEnabled())
                panel->SetupSafeAreaPanel();
        }
        // Reads the size of the safe area panel, so it has to follow the loop that sets the panels
        // up.
        PlaceBottomBar();
        SetupViewOffsets(RouteViewController::CurrentView());
    });
    auto& lifecycle = Device::Lifecycle::Get();
    _subscriptions += lifecycle.OnQuit.Add([] {
        IsApplicationQuitting = true;
        LogBreadcrumb("Application is quitting");
    });
    _subscriptions += lifecycle.OnFocus.Add(
        [](bool hasFocus) { LogBreadcrumb(hasFocus ? "Application resumed" : "Application paused"); });
    _subscriptions += lifecycle.OnLowMemory.Add([this] { LogLowMemory(); });
}

void AppCanvas::LogLowMemory()
{
    // Counted up first, so the first warning is reported as 1.
    auto const count = std::to_string(++_lowMemoryWarningCount);
    LogBreadcrumb("Application lowMemory count: " + count);
    if (auto const crashReport = Services::Get<Analytics::CrashReport>())
        crashReport->Set(Analytics::CrashReport::LowMemoryWarningCount, count);
}

void AppCanvas::SetupForView(ViewBase* view, ViewContext const& context, std::string const& uri)
{
    // With no view the current bottom bar is closed, and the status bar and safe area are switched
    // off.
    if (!view) {
        SetBottomBarState(BottomBarType::None, {}, {});
        _statusBar->Init(/*isVisible=*/false, Color::Clear(), /*useWhiteIcons=*/false);
        _safeArea->SetEnabled(false);
        return;
    }
    if (view->GetNode()->Parent() != GetNode())
        view->GetNode()->SetParent(GetNode());
    auto const& safeArea = view->SafeArea;
    // A clear colour counts as not set, and the panel then takes the colour of the status bar.
    _safeArea->SetColor(safeArea.Color == Color::Clear() ? view->StatusBar.Color : safeArea.Color);
    _safeArea->SetEnabled(view->Properties.BottomBarType != BottomBarType::None || safeArea.ForceShow);
    SetBottomBarState(view->Properties.BottomBarType, uri, context);
    _statusBar->Init(view->StatusBar);
    GetScene().GetInput().MarkAsOpened(view->GetNode());
    // Comes last, because a newly adopted view or a newly opened bar may have changed what is in
    // front.
    UpdateHierarchy();
}

void AppCanvas::SetupViewOffsets(ViewBase* view) const
{
    if (!view)
        return;
    auto const inset = DisplayManager::GetSafeAreaOffset().Bottom;
    // In canvas units, like the bar's height. With a bar of 150 and an inset of 60 the view ends
    // 210 above the lower edge; without a bar it ends at 60 if the safe area is forced, and
    // otherwise at 0.
    auto const bottom = _currentBottomBar ? _currentBottomBar->Height() + inset : view->SafeArea.ForceShow ? inset : 0;
    Place(view->GetNode(), bottom, view->StatusBar.Show ? -_statusBar->Height() : 0);
}

void AppCanvas::SetBottomBarState(BottomBarType type, std::string const& viewUri, ViewContext const& context)
{
    // A bar of the same type stays open, and is only opened again below with the new view's
    // address.
    if (_currentBottomBar && _currentBottomBar->Type() != type) {
        _currentBottomBar->Close();
        _currentBottomBar = nullptr;
    }
    if (type == BottomBarType::None || context.GetParamOrDefault("nobottombar") == "true")
        return;
    for (auto const& bar : _bottomBars) {
        if (bar.Type != type || !bar.Object)
            continue;
        _currentBottomBar = bar.Object;
        bar.Object->Open(viewUri, context);
    }
}

void AppCanvas::UpdateHierarchy()
{
    // Each call moves its node to the very front, so the order of the calls decides: the bottom
    // bar ends up before the safe area, and that before the status bar.
    _statusBar->GetNode()->SetAsLastSibling();
    _safeArea->GetNode()->SetAsLastSibling();
    if (_currentBottomBar)
        _currentBottomBar->GetNode()->SetAsLastSibling();
    PlaceBottomBar();
}

void AppCanvas::PlaceBottomBar()
{
    // The bar stands on top of the safe area panel. A negative size counts as 0, so that the bar
    // doesn't sink below the edge.
    if (_currentBottomBar)
        _currentBottomBar->GetNode()->SetAnchoredPosition({0, std::max(0.0f, _safeArea->Size())});
}

void AppCanvas::MoveBarsBehind(Node const* child)
{
    // The child's index is read anew for each bar, since moving one bar behind the child can shift
    // the child itself. Bars that are already behind it stay where they are.
    for (auto const bar : std::initializer_list<Component*>{_statusBar.Get(), _safeArea.Get(), CurrentBottomBar()}) {
        if (bar && bar->GetNode()->SiblingIndex() > child->SiblingIndex())
            bar->GetNode()->SetSiblingIndex(child->SiblingIndex());
    }
}

void AppCanvas::ToggleBottomSafeArea(bool isEnabled) { _safeArea->GetNode()->SetActive(isEnabled); }

Node* AppCanvas::OpenResourceToView(std::string_view path, bool ignoreStatusBarAndSafeArea)
{
    if (path.empty())
        return nullptr;
    auto const node = PoolingSystem::Get(path);
    if (!node) {
        Log::Error("No prefab found for path " + std::string(path));
        return nullptr;
    }
    // The node gets its parent and place before it is activated, so it doesn't start out at the
    // place it had in the pool.
    InjectRectToView(node, ignoreStatusBarAndSafeArea);
    node->SetActive(true);
    GetScene().GetInput().MarkAsOpened(node);
    return node;
}

void AppCanvas::InjectRectToView(Node* rect, bool ignoreStatusBarAndSafeArea)
{
    rect->SetParent(GetNode());
    auto const view = RouteViewController::CurrentView();
    bool const isBelowStatusBar = view && view->StatusBar.Show && !ignoreStatusBarAndSafeArea;
    // Overlays reach down to the lower edge, over the place of a bottom bar. Only the status bar
    // is spared, and only if the current view shows one.
    Place(rect, 0, isBelowStatusBar ? -_statusBar->Height() : 0);
}

MemberTable const& AppCanvas::AppBottomBar::Members()
{
    static auto const table = MemberTable::Of<AppBottomBar>({
        Field<&AppBottomBar::Type>(),
        Field<&AppBottomBar::Object>(),
    });
    return table;
}

MemberTable const& AppCanvas::Members()
{
    // These members are assigned nowhere else in the class, so the template has to supply them.
    // The status bar and the safe area are used without a check for null.
    static auto const table = MemberTable::Of<AppCanvas>({
        Field<&AppCanvas::_statusBar>(),
        Field<&AppCanvas::_safeArea>(),
        Field<&AppCanvas::_bottomBars>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<AppCanvas>("AppCanvas");

}

/*
 * Finds, closes and sets aside what lies on the canvas over the open view. FindOpen takes a
 * snapshot of handles, and the functions that go through it check each one again, since closing
 * one overlay may take others with it. An overlay may refuse to close through
 * IAndroidBackButtonOverride, which is then told of the request instead; CloseAtSignOut doesn't
 * ask.
 */
#include "Lark/Shell/Navigation/Overlays.h"

#include <algorithm>

#include "Core/ViewInterfaces.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Navigation/KeptOverlay.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/PopupWindow.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/Prompts/UpdateOverlay.h"
#include "Stage/PoolingSystem.h"

namespace Lark::Shell::Overlays {

using namespace Stage;

namespace {

// Closing one overlay may have closed others.
bool IsOpen(Handle<Node> const& overlay) { return overlay && overlay->IsActiveInHierarchy(); }

// Looks at the root of the overlay only, whereas AskToClose searches everything below it too.
bool DecidesItself(Node* overlay)
{
    auto const override = overlay->GetComponent<IAndroidBackButtonOverride>();
    return override && !override->AllowClose();
}

}

std::vector<Handle<Node>> FindOpen()
{
    std::vector<Handle<Node>> overlays;
    if (auto const canvas = AppCanvas::Instance()) {
        // Views are children of the same canvas and are told apart by their tag alone.
        for (auto const& child : canvas->GetNode()->Children()) {
            if (child->Tag() != RouteViewController::ViewTag && child->IsSelfActive())
                overlays.emplace_back(child.get());
        }
    }
    return overlays;
}

bool IsPageCovered() { return !FindOpen().empty() || PopupManager::IsOpen() || PopupWindow::CurrentPopup(); }

bool Close(Node* overlay)
{
    if (DecidesItself(overlay)) {
        overlay->GetComponent<IAndroidBackButtonOverride>()->OnBackNavigationRequested();
        return false;
    }
    PoolingSystem::Release(overlay);
    return true;
}

bool AskToClose(Node const& screen)
{
    auto const parts = screen.GetComponentsInChildren<IAndroidBackButtonOverride>();
    // Searched from the end, so that of several parts that refuse to close, the last in the tree
    // gets the request.
    auto const part = std::find_if(parts.rbegin(), parts.rend(), [](auto each) { return !each->AllowClose(); });
    if (part == parts.rend())
        return false;
    (*part)->OnBackNavigationRequested();
    return true;
}

bool CloseNewest()
{
    auto const overlays = FindOpen();
    if (overlays.empty())
        return false;
    if (!AskToClose(*overlays.back()))
        PoolingSystem::Release(overlays.back());
    return true;
}

void CloseMenus()
{
    for (auto const& overlay : FindOpen()) {
        if (IsOpen(overlay) && overlay->Tag() == MenuTag)
            Close(overlay.Get());
    }
}

void CloseAtSignOut()
{
    for (auto const& overlay : FindOpen()) {
        if (IsOpen(overlay) && !overlay->GetComponent<UpdateOverlay>())
            PoolingSystem::Release(overlay);
    }
    PopupManager::Hide();
}

bool LeaveFor(std::string const& route)
{
    // Checked before anything is closed, so that a link without a route leaves the screen as it
    // was and the caller can try something else.
    if (!Router::IsValidRoute(Router::FormatUri(route)))
        return false;
    PopupManager::Hide(); // Whoever has asked hears of it while the former page's game is still open.
    // The overlays, the route and the depth are all taken before Next. An overlay that the new
    // view opens is thus not closed, and a kept one remembers the page it belongs to.
    auto const former = FindOpen();
    auto const page = Router::History().GetLatestEntry().Uri;
    int const depth = Router::History().Count();
    if (!Router::Next(route))
        return false;
    for (auto const& overlay : former) {
        if (!IsOpen(overlay))
            continue;
        // When the link leads to the page that is already open, there is no other page to come
        // back from, so a kept overlay closes too.
        if (auto const kept = overlay->GetComponent<KeptOverlay>(); kept && route != page)
            kept->SetAside(page, depth);
        else
            Close(overlay.Get());
    }
    return true;
}

}

/*
 * Opens a pooled menu from its template, fills its rows and slides it in. A chosen row, the close
 * button or the back key tells the callbacks and starts the closing slide, whose OnClose event
 * releases the menu. A drag closes it without that animation. Setup resets what an earlier use
 * left behind, so it has to run on each opening.
 */
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"

#include "Core/Hub.h"
#include "Lark/Controls/Motion/SlideAnimationComponent.h"
#include "Lark/Controls/Overlays/DraggablePanel.h"
#include "Lark/Controls/Overlays/Menus/ButtonListComponent.h"
#include "Lark/Controls/Overlays/OverlayStatusMessage.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

using namespace Stage;

namespace {

// Gives null when there is no canvas, and both opening functions pass that on to their callers.
BottomMenuOverlay* OpenTemplate()
{
    auto const canvas = Shell::AppCanvas::Instance();
    return canvas ? canvas->OpenResourceToView<BottomMenuOverlay>(
                        "UI/Overlays/BottomMenuOverlay", /*ignoreStatusBarAndSafeArea=*/true)
                  : nullptr;
}

}

BottomMenuOverlay* BottomMenuOverlay::Open(
    std::string_view title, bool showCloseButton, std::vector<ButtonListButtonConfig> const& menuButtons)
{
    auto const menu = OpenTemplate();
    if (menu)
        menu->Setup(menuButtons, title, showCloseButton, {}, /*useTransparentBackground=*/false);
    return menu;
}

BottomMenuOverlay* BottomMenuOverlay::OpenChatEditMenu(
    std::function<void()> onCloseCallback, std::vector<ButtonListButtonConfig> const& menuButtons)
{
    auto const menu = OpenTemplate();
    if (menu)
        menu->Setup(
            menuButtons, {}, /*showCloseButton=*/false, std::move(onCloseCallback), /*useTransparentBackground=*/true);
    return menu;
}

void BottomMenuOverlay::Setup(std::vector<ButtonListButtonConfig> const& rows, std::string_view title,
    bool showCloseButton, std::function<void()> onCloseCallback, bool useTransparentBackground)
{
    // A reused menu still has this set from its last closing, and OnClick_Close would then return
    // at once.
    _isClosing = false;
    _onCloseCallbacks.clear();
    AddOnCloseCallback(std::move(onCloseCallback));
    RefreshButtons(title, showCloseButton, rows);
    if (_draggablePanel)
        _draggablePanel->Setup([this] { CloseAndSkipAnimation(); }, nullptr, useTransparentBackground);
    _slideComponent->Open(/*skipAnimation=*/false);
    // Handlers of an earlier use are dropped first, or Release would be registered once more with
    // each opening.
    _slideComponent->OnClose.RemoveAll();
    _slideComponent->OnClose.Add(this, &BottomMenuOverlay::Release);
}

void BottomMenuOverlay::RefreshButtons(
    std::string_view title, bool showCloseButton, std::vector<ButtonListButtonConfig> const& menuButtons)
{
    auto const close = [this] { OnClick_Close(); };
    // The same action serves the rows and the close button; null in the last place hides that
    // button.
    _menuComponent->Setup(menuButtons, close, title, showCloseButton ? std::function<void()>(close) : nullptr);
}

void BottomMenuOverlay::AddOnCloseCallback(std::function<void()> action)
{
    // Calling an empty std::function would throw, so none gets into the list.
    if (action)
        _onCloseCallbacks.push_back(std::move(action));
}

void BottomMenuOverlay::TellClosed()
{
    // The list is emptied before the first call, so a callback that adds another or closes the
    // menu again can't disturb this loop or be told twice.
    for (auto const& callback : std::exchange(_onCloseCallbacks, {}))
        callback();
}

void BottomMenuOverlay::OnClick_Close()
{
    // A second press while the menu slides out finds the flag already true and does nothing.
    if (std::exchange(_isClosing, true))
        return;
    TellClosed();
    _slideComponent->CloseAndHide();
}

void BottomMenuOverlay::CloseAndSkipAnimation()
{
    _isClosing = true;
    TellClosed();
    _slideComponent->Close(/*skipAnimation=*/true);
    Release();
}

void BottomMenuOverlay::Release() { PoolingSystem::Release(this); }

void BottomMenuOverlay::OnEnable() { Hub::Publish(OverlayStatusMessage{this, true}); }

void BottomMenuOverlay::OnDisable() { Hub::Publish(OverlayStatusMessage{this, false}); }

MemberTable const& BottomMenuOverlay::Members()
{
    static auto const table = MemberTable::Of<BottomMenuOverlay>({
        Field<&BottomMenuOverlay::_slideComponent>(),
        Field<&BottomMenuOverlay::_draggablePanel>().Optional(),
        Field<&BottomMenuOverlay::_menuComponent>(),
        Handler<&BottomMenuOverlay::OnClick_Close>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<BottomMenuOverlay>("BottomMenuOverlay");

}

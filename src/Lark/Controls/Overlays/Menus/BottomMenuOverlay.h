#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class ButtonListComponent;
class DraggablePanel;
class SlideAnimationComponent;

// The menu that slides up from the lower edge. A chosen row closes it, and so does a drag.
//
//     BottomMenuOverlay::Open("Photo", true, {{.Term = "Menu_TakePicture", .Sprite = "photo_camera", .OnClickCallback = ...}});
class BottomMenuOverlay : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    static BottomMenuOverlay* Open(
        std::string_view title, bool showCloseButton, std::vector<ButtonListButtonConfig> const& menuButtons);
    // Without a title, and nothing behind it gets darker.
    static BottomMenuOverlay* OpenChatEditMenu(
        std::function<void()> onCloseCallback, std::vector<ButtonListButtonConfig> const& menuButtons);

    void Setup(std::vector<ButtonListButtonConfig> const& rows, std::string_view title, bool showCloseButton,
        std::function<void()> onCloseCallback, bool useTransparentBackground);
    void RefreshButtons(
        std::string_view title, bool showCloseButton, std::vector<ButtonListButtonConfig> const& menuButtons);
    void AddOnCloseCallback(std::function<void()> action); // Called once, however it closes.

    void OnClick_Close();
    void CloseAndSkipAnimation();
    bool AllowClose() const override { return false; } // The back key calls OnBackNavigationRequested instead.
    void OnBackNavigationRequested() override { OnClick_Close(); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Release();
    void TellClosed();

    Handle<SlideAnimationComponent> _slideComponent;
    Handle<DraggablePanel> _draggablePanel;
    Handle<ButtonListComponent> _menuComponent;
    std::vector<std::function<void()>> _onCloseCallbacks;
    bool _isClosing = false;
};

}

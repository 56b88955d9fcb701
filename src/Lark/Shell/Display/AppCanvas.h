#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Lark/Shell/Display/BottomBarBase.h"
#include "Lark/Shell/Display/SafeAreaPanel.h"
#include "Lark/Shell/Display/StatusBar.h"

namespace Lark::Shell {

// The canvas that everything is shown on: the open view, its bars and the overlays. See resources/UI/Shell/AppCanvas.xml.
class AppCanvas : public Stage::Component {
public:
    static constexpr Stage::Vec2 RefResolution{1080, 1920}; // Views are as wide, and as high as the screen.

    static AppCanvas* Instance() { return _instance.Get(); }
    static inline bool IsApplicationQuitting = false;

    BottomBarBase* CurrentBottomBar() const { return _currentBottomBar.Get(); }
    StatusBar* GetStatusBar() const { return _statusBar.Get(); }

    void SetupForView(ViewBase* view, ViewContext const& context, std::string const& uri);
    void SetupViewOffsets(ViewBase* view) const;
    void SetBottomBarState(BottomBarType type, std::string const& viewUri, ViewContext const& context);
    void UpdateHierarchy();
    void MoveBarsBehind(Stage::Node const* child); // Those that are in front of it.
    void ToggleBottomSafeArea(bool isEnabled);

    // Opens an overlay from the pool above the open view, below its status bar. Null when there is no such template.
    Stage::Node* OpenResourceToView(std::string_view path, bool ignoreStatusBarAndSafeArea = false);
    template<typename T>
    T* OpenResourceToView(std::string_view path, bool ignoreStatusBarAndSafeArea = false)
    {
        auto const node = OpenResourceToView(path, ignoreStatusBarAndSafeArea);
        return node ? node->GetComponent<T>() : nullptr;
    }
    void InjectRectToView(Stage::Node* rect, bool ignoreStatusBarAndSafeArea = false);

    struct AppBottomBar {
        BottomBarType Type{};
        Handle<BottomBarBase> Object;

        static MemberTable const& Members();
    };
    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnDestroy() override { _subscriptions.Clear(); }

private:
    void LogLowMemory();
    void PlaceBottomBar();

    Handle<StatusBar> _statusBar;
    Handle<SafeAreaPanel> _safeArea;
    std::vector<AppBottomBar> _bottomBars;
    Handle<BottomBarBase> _currentBottomBar;
    int _lowMemoryWarningCount = 0;
    Subscriptions _subscriptions;

    static inline Handle<AppCanvas> _instance;
};

}

#pragma once

#include <string>
#include <vector>

#include "Lark/Shell/Display/BottomBarBase.h"

namespace Lark::Controls {

// The way to home, feed, challenges and menu. It marks the place that the open view belongs to.
class MainBottomBar : public Shell::BottomBarBase {
public:
    static MemberTable const& Members();

    // A place and the routes that belong to it: those that contain its own.
    struct Tab {
        std::string Route;
        Handle<Stage::Node> Button; // Its looks show whether the place is open.

        static MemberTable const& Members();
    };

    void Open(std::string const& viewUri, Shell::ViewContext const& context) override;
    void Close() override;
    Shell::BottomBarType Type() const override { return Shell::BottomBarType::Social; }

    void UpdateButtons();
    void OnClick_Show(std::string const& route);

private:
    std::vector<Tab> _tabs;
    std::vector<Handle<Stage::Component>>
        _refreshables; // What has news each time that the bar is opened; IRefreshable.
    std::string _currentUri;
};

}

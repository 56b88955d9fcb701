#pragma once

#include <string>
#include <vector>

#include "Lark/Shell/Display/BottomBarBase.h"

namespace Lark::Controls {

// The navigation bar for home, feed, challenges and menu. It highlights the tab that the open view belongs to.
class MainBottomBar : public Shell::BottomBarBase {
public:
    static MemberTable const& Members();

    // A tab. It is highlighted for every route that contains its own.
    struct Tab {
        std::string Route;
        Handle<Stage::Node> Button; // Shows whether the tab is selected.

        static MemberTable const& Members();
    };

    void Open(std::string const& viewUri, Shell::ViewContext const& context) override;
    void Close() override;
    Shell::BottomBarType Type() const override { return Shell::BottomBarType::Social; }

    void UpdateButtons();
    void OnClick_Show(std::string const& route);

private:
    std::vector<Tab> _tabs;
    std::vector<Handle<Stage::Node>> _refreshables; // Their IRefreshables are refreshed each time the bar opens.
    std::string _currentUri;
};

}

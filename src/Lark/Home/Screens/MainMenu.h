#pragma once

#include <vector>

#include "Core/Task.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Ads {

class AdElement;

}

namespace Lark::Stage {

class ScrollView;

}

namespace Lark::Home {

// The menu with everything that isn't in the bottom bar, and with signing out.
class MainMenu : public Shell::ViewBase {
public:
    static MemberTable const& Members();

    Task<> OnClick_Logout();
    void OnClick_OpenSupport();
    void OnClick_Rules();
    void OnClick_InviteFriends();

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

private:
    void ArrangeRows();

    Handle<Stage::ScrollView> _scrollRect;
    std::vector<Handle<Stage::Node>> _cards;
    Handle<Ads::AdElement> _adButton;
};

}

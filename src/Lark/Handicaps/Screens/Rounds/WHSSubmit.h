#pragma once

#include <string>

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// Tells that the federation has the card. Its only button ends the round.
class WHSSubmit final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    static void Open(std::string const& fromRoute);
    // Leaves the current game, for the summary if it has one.
    static Task<> EndGame();
    // The round no longer counts for the handicap. False after an error, which is shown.
    static Task<bool> EndWithoutHandicap();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override {}

private:
    Task<> OnClick_End();

    Handle<Stage::Label> _text;
    std::string _fromRoute;
};

}

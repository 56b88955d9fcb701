#pragma once

#include <string_view>

#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Setup {

// The head of the set-up's screens, with sharing and saving: UI/Setup/TopBar.
class GameSetupTopBar final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(bool showBackButton, bool showSaveButton);

    // To the home page, or back while a finished round is being corrected. The prefix is for the log.
    static void SaveAndLeave(std::string logPrefix);
    static void ShareGameCodes();

private:
    void OnClick_Back();
    void OnClick_SaveAndLeave() { SaveAndLeave("GameSetupTopBar:OnClick_SaveAndLeave: "); }
    void OnClick_ShareGameCodes() { ShareGameCodes(); }

    Handle<Stage::Node> _backButton;
    Handle<Stage::Label> _title;
    Handle<Stage::Node> _saveButton;
};

}

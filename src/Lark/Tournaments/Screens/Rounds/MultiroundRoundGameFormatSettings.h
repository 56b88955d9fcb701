#pragma once

#include "Lark/Game/Model/EventRound.h"
#include "Lark/Setup/Screens/Formats/GameFormatOptionElements.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class ExpandableTextFieldComponent;
}

namespace Lark::Setup {
class GameFormatIcon;
}

namespace Lark::Stage {
class ScrollView;
}

namespace Lark::Tournaments {

// The page that edits a copy of one format's settings: UI/Tournaments/Rounds/SettingsPage.
class MultiroundRoundGameFormatSettings final : public Stage::Component {
public:
    static MemberTable const& Members();

    // A format that the round doesn't have in that slot starts with its defaults.
    void Setup(Game::EventRound const& round, bool isPrimary, int64_t formatId, bool canEdit);
    Game::GameFormatConfig const& Config() const { return *_formatConfig; }

private:
    void Describe(bool isPrimary, int64_t formatId);

    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Node> _details;
    Handle<Setup::GameFormatIcon> _icon;
    Handle<Stage::Label> _type;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subtitle;
    Handle<Controls::ExpandableTextFieldComponent> _description;
    Handle<Setup::GameFormatOptionList> _options;
    bool _describesToEditors = false; // Those who only read always get the description.
    Setup::GameFormatConfigPtr const _formatConfig = std::make_shared<Game::GameFormatConfig>();
};

}

#pragma once

#include <cstdint>

#include "Lark/Setup/Screens/Formats/GameFormatOptionElements.h"
#include "Stage/Component.h"

namespace Lark::Controls {
class ExpandableTextFieldComponent;
}

namespace Lark::Media {
class MediaCacheImage;
}

namespace Lark::Stage {
class ScrollView;
}

namespace Lark::Setup {

class GameFormatIcon;

// A page that explains a format and edits a copy of its settings: UI/Setup/Formats/SettingsPage.
class GameFormatPage final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Describe(int64_t formatId);
    // The copy is that of `stored` if this is of the described format, and else has the defaults.
    void Edit(Game::GameFormatConfig const& stored, LivesFor lives, bool isLocked);
    Game::GameFormatConfig const& Config() const { return *_formatConfig; }

private:
    Handle<Stage::Label> _headerText;
    Handle<Stage::Label> _gameFormatTitle;
    Handle<Stage::Label> _gameFormatSubTitle;
    Handle<Stage::Label> _gameFormatPlayers;
    Handle<Stage::Label> _playersIcon;
    Handle<Controls::ExpandableTextFieldComponent> _gameFormatDescription;
    Handle<GameFormatIcon> _formatIcon;
    Handle<Media::MediaCacheImage> _adImage;
    Handle<GameFormatOptionList> _options;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Node> _selectButton;
    Handle<Stage::Node> _doneButton;
    GameFormatConfigPtr const _formatConfig = std::make_shared<Game::GameFormatConfig>();
};

}

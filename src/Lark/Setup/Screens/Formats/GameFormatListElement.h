#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Media {
class MediaCacheImage;
}

namespace Lark::Stage {
class Box;
class Label;
}

namespace Lark::Setup {

// The picture of a format's sponsor at a placement such as "GameFormatList_{0}_Icon"; empty without one.
std::string GetSponsorUrl(std::string_view placement, int64_t formatId);
void ShowOrHide(Media::MediaCacheImage& image, std::string const& url); // Hidden without a URL.

// The tile with a format's icon, or its sponsor's: UI/Setup/Formats/Icon.
class GameFormatIcon final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(int64_t formatId, bool isSelected, std::string const& sponsorUrl = {});

private:
    Handle<Stage::Box> _plate;
    Handle<Stage::Label> _formatIcon;
    Handle<Media::MediaCacheImage> _adIcon;
};

// A format in a list: UI/Setup/Formats/Row.
class GameFormatListElement final : public Stage::Component {
public:
    static MemberTable const& Members();
    void PopulateWithGameFormat(Game::GameEventPtr const& game, int64_t gameFormatId, bool primary, bool isSelected,
        std::string const& badgeUrl);

    std::function<void()> OnSelect; // For a row that leads to no route.

private:
    void OnClick_SelectFormat();
    void OnClick_Settings();
    Task<> OnClick_SetNoSideFormat();

    Handle<GameFormatIcon> _icon;
    Handle<Media::MediaCacheImage> _advertiserLogo;
    Handle<Media::MediaCacheImage> _badge;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    Handle<Stage::Node> _settingsButton;
    Handle<Stage::Node> _selectedBorder;
    Handle<Stage::Node> _selectedMark;
    bool _isForTemplate = false; // Leads to the settings for a whole tournament.
    bool _hasTournamentTitles = false; // "Singles" for match play.
    Game::GameEventPtr _game;
    int64_t _gameFormatId = 0;
    bool _isPrimary = true;
};

}

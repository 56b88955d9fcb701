#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Media {
class MediaCacheImage;
}

namespace Lark::Stage {
class CanvasGroup;
class Label;
}

namespace Lark::Setup {

class GameFormatIcon;

// A format of a tournament's round with a summary of its settings: UI/Setup/Formats/DetailsCard.
class GameFormatDetailsElement final : public Stage::Component {
public:
    using OnGameFormatAdjust = std::function<void(bool isPrimary, int64_t gameFormatId)>;

    struct Options {
        bool IsTemplate = false; // Of all rounds. Only there can the format be replaced, or a side game added.
        bool IsLocked = false;
        bool IsViewOnly = false; // The settings can still be opened, to be read.
        OnGameFormatAdjust OnEditGameFormat;
        OnGameFormatAdjust OnChangeGameFormat;
    };

    static MemberTable const& Members();
    void Setup(bool isPrimary, Game::EventRound const* round, Options options);

private:
    void OnClick_EditGameFormat();
    void OnClick_ChangeGameFormat();

    Handle<Stage::Label> _heading;
    Handle<GameFormatIcon> _icon;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subTitle;
    Handle<Stage::Label> _settings;
    Handle<Stage::Node> _formatDetails;
    Handle<Stage::CanvasGroup> _editButton;
    Handle<Stage::CanvasGroup> _changeButton;
    Handle<Stage::CanvasGroup> _noSideGame;
    Handle<Stage::Label> _noSideGameText;
    Handle<Stage::Node> _plusIcon;
    Options _options;
    int64_t _gameFormatId = 0;
    bool _isPrimary = true;
};

// Explains a format: UI/Elements/GameFormatDetailsOverlay.
class GameFormatDetailsOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(int64_t gameFormatId, std::string const& adUrl);

private:
    void OnClick_Close();

    Handle<Media::MediaCacheImage> _adImage;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _description;
};

}

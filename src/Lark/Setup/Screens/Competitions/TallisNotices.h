#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Core/Task.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Api {
struct UserEvent;
}

namespace Lark::Controls {
class PageState;
}

namespace Lark::Media {
class MediaCacheImage;
}

namespace Lark::Results {
struct LegacyRoundObject;
}

namespace Lark::Stage {
class Button;
class Label;
}

namespace Lark::Setup {

// Tells a player how an organiser's round stands: without a start list, with their tee time, or without them.
class TallisGameStateNotification final : public Stage::Component {
public:
    using AnalyticsCallback = std::function<void(Game::GameEventPtr const&, Game::EventRoundPtr const&)>;

    static MemberTable const& Members();
    static void Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, AnalyticsCallback onOpenGame);
    static void Open(Results::LegacyRoundObject const& listedRound);

private:
    struct Request {
        int64_t EventId = 0;
        int64_t RoundId = 0;
        std::string Name;
        std::string CoverUrl;
        bool IsListed = false; // Among the user's rounds, where those of one tournament look alike.
        AnalyticsCallback OnOpenGame;
    };

    static void Open(Request request);
    Task<> Load();
    void Show(Game::EventRound const& round);
    void ShowStartList(Game::RoundGroupPtr const& group, Courses::GameCourse const* course);
    Task<> OnClick_OpenGame();
    void OnClick_OpenSite();
    void OnClick_Close();

    Handle<Controls::PageState> _state;
    Handle<Media::MediaCacheImage> _cover;
    Handle<Stage::Label> _tournamentName;
    Handle<Stage::Label> _courseName;
    Handle<Stage::Node> _startListAvailableElements;
    Handle<Stage::Label> _teeDate;
    Handle<Stage::Label> _teeTime;
    Handle<Stage::Label> _startHole;
    std::vector<Handle<Stage::Label>> _playerNames;
    std::vector<Handle<Stage::Label>> _teeNames;
    Handle<Stage::Node> _infoElements;
    Handle<Stage::Label> _date;
    Handle<Stage::Node> _noStartListElements;
    Handle<Stage::Label> _noStartListText;
    Handle<Stage::Node> _scoringDisabled;
    Handle<Stage::Node> _viewSite;
    Handle<Stage::Button> _button;
    Handle<Stage::Label> _buttonText;
    Request _request;
    Game::GameEventPtr _game; // As fetched for this notice.
    bool _isWatching = false;
    Stage::LatestLoad _load{this};
};

// The card of an organiser's event: UI/Elements/TallisGameInfo.
class TallisGameInfo final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Setup(Api::UserEvent const& event, std::string const& details);

private:
    Handle<Media::MediaCacheImage> _cover;
    Handle<Media::MediaCacheImage> _logo;
    Handle<Stage::Label> _tournamentName;
    Handle<Stage::Label> _details;
};

}

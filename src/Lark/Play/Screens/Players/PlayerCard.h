#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/SuperGameEvent.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace Lark::Media {
class MediaCacheImage;
class UserAvatar;
}

namespace Lark::Stage {
class Button;
class Label;
}

namespace Lark::Play {

class PlayerCardCommunityButton;

// The screen that a card is opened from. It decides what an edit changes.
enum class PlayerCardType { None = 0, Multiround = 1, GroupSetup = 2, RvB = 3, RvbRound = 4 };

struct PlayerCardOptions {
    PlayerCardType Type = PlayerCardType::None;
    std::shared_ptr<Game::EventBase> Event; // A game, or for RvB the parent event.
    Game::EventRoundPtr Round; // With the group: the card shows the player's handicap and tee in that round.
    Game::RoundGroupPtr Group;
    Game::PlayerPtr Player;
    // Called after the card has removed the player. In GroupSetup the removing is left to it.
    std::function<void(Game::PlayerPtr const&)> OnRemove;
    bool IsTeamPlayer = false; // The card is a part of a page, and can't be closed.
    bool SetsTournamentHandicap = false;
};

// One player of a game: who they are, their handicap and their tee. Whoever may edit the game changes these here, or
// removes the player. Each edit counts at once.
class PlayerCard final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open(PlayerCardOptions options);
    void Setup(PlayerCardOptions options);

private:
    void OnDisable() override;

    Game::GameEventPtr AsGame() const { return std::dynamic_pointer_cast<Game::GameEvent>(_card.Event); }
    Game::SuperGameEventPtr AsParent() const { return std::dynamic_pointer_cast<Game::SuperGameEvent>(_card.Event); }
    Game::PlayerRef GroupEntry() const;
    std::string Source() const;
    bool IsLocked() const;

    Task<> LoadOrganizer();
    Task<> LoadProfile();
    void OnEventChanged(std::shared_ptr<Game::EventBase> const& event, Game::EventRoundPtr const& round);
    void Report(ErrorPtr const& error) const;
    void HandleErrorAndClose(ErrorPtr const& error);

    void SetCardData(Api::UserObjectPtr const& profile);
    void UpdateUI();
    void UpdateGameHcpTexts();
    void UpdateTeeboxText();
    void UpdateGameLockedElement();
    void SetBadgeState();

    void OnClick_SelectTeebox();
    void OnClick_EditGameHCP();
    void OnKeyboardClosed();
    Task<> ChangeTournamentHandicap(std::string typed);
    std::string RemovalQuestion() const;
    Task<> OnClick_RemovePlayer();
    void OnClick_Close();

    Handle<Stage::Node> _backgroundDimmer;
    Handle<Media::MediaCacheImage> _userCoverImage;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _userName;
    Handle<Stage::Node> _favoriteUserStarIcon;
    Handle<Stage::Label> _userDetailsText;
    Handle<Stage::Label> _badge;
    Handle<PlayerCardCommunityButton> _communityButton;
    Handle<Stage::Button> _teeboxButton;
    Handle<Stage::Label> _teeboxName;
    Handle<Stage::Button> _handicapButton;
    Handle<Stage::Label> _handicapTitle;
    Handle<Stage::Label> _handicapIndexValue;
    Handle<Stage::Label> _primaryHandicap;
    Handle<Stage::Label> _sideHandicap;
    Handle<Stage::Node> _hcpSelectBorder;
    Handle<Stage::Label> _gameLockedText;
    Handle<Stage::Node> _removePlayerButton;
    Handle<Stage::Node> _closeButton;
    Handle<Stage::Label> _closeButtonText;

    PlayerCardOptions _card; // Kept up to date with the event.
    std::optional<std::string> _typedHandicap; // From the first key until the keypad closes.
    Subscription _changes;
    Subscription _navigation;
    Stage::LatestLoad _load{this};
};

}

#pragma once

#include "Lark/Tournaments/Screens/RoundPages/RoundGroupingsButton.h"
#include "Lark/Tournaments/Screens/RoundPages/RoundStatus.h"
#include "Stage/Component.h"

namespace Lark::GameSession {
class ShareEventMenu;
}

namespace Lark::Stage {
class Button;
class Label;
class LayoutElement;
class ScrollView;
}

namespace Lark::Tournaments {

class GroupCard;

// The current round as a player sees it before and after playing, in a tournament and in a Red-vs-Blue event alike. See
// resources/UI/Tournaments/RoundPages/Status.xml.
class RoundStatusPage final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Options {
        bool CanEdit = false;
        RoundGroupings Groupings; // For who can edit.
        bool HasMatches = false; // The groups are matches between two sides.
    };

    void Open();
    void Close(); // Until the next opening, a skeleton covers the page.
    // Also makes the user's group current, at its first hole without a score.
    void Show(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Options const& options);
    void OfferViewing(); // In place of joining.

    UserRoundStatus const& Status() const { return _status; }

private:
    void PopulateRoundInfo(Game::GameEvent const& game, Game::EventRoundPtr const& round);
    void PopulateGroupInfo(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool hasMatches);
    void SetOpenGameButtonState(bool canEdit);
    void OnClick_Share();

    Handle<Stage::Node> _loading;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Label> _roundStatus;
    Handle<Stage::Label> _tournamentName;
    Handle<Stage::Label> _courseAndClubName;
    Handle<Stage::Label> _dateText;
    Handle<Stage::Label> _gameFormatName;
    Handle<Stage::Node> _editButton;
    Handle<Stage::Node> _shareButton;
    Handle<Stage::Node> _viewTournamentButton;
    Handle<Stage::Node> _viewAllButton;
    Handle<RoundGroupingsButton> _groupingsButton;
    Handle<Stage::Node> _noGroupElements;
    Handle<Stage::Node> _groupElements;
    Handle<Stage::LayoutElement> _cardHolder; // Of the user's group, in one of these three forms.
    Handle<GroupCard> _playersCard;
    Handle<GroupCard> _teamsCard;
    Handle<GroupCard> _matchesCard;
    Handle<Stage::Button> _bottomButton;
    Handle<Stage::Label> _bottomButtonText;
    Handle<GameSession::ShareEventMenu> _shareEventMenu;

    UserRoundStatus _status;
    bool _hasPlayers = false; // In the round's groups.
};

}

#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/ViewInterfaces.h"
#include "Lark/Tournaments/Screens/Landing/LandingPageRoundElement.h"
#include "Stage/Component.h"

namespace Lark::Chat {

class GameConversationButton;

}

namespace Lark::Controls {
class ExpandableTextFieldComponent;
}

namespace Lark::Game {
class EventBase;
}

namespace Lark::Results {
class PlayerAvatarsComponent;
}

namespace Lark::Stage {
class Button;
class Label;
class ScrollView;
}

namespace Lark::Tournaments {

class EventActionMenu;
class EventNameField;
class EventOrganizerElement;

// All that the landing pages of a tournament and of a Red-vs-Blue event have in common. See
// resources/UI/Tournaments/Landing/Page.xml.
class EventLandingPage final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    struct Progress {
        bool IsFinished = false;
        bool IsLive = false;
        bool IsOpen = false;
        int DaysLeft = 0;
    };

    static MemberTable const& Members();

    void Open(Game::EventBase const& event); // Once for each opening of the view, before Show.
    void Show(std::shared_ptr<Game::EventBase> const& event, bool canEdit, Progress const& progress,
        std::vector<RoundSummary> rounds);
    void Close(); // Until the next opening, a skeleton covers the page.

    // The back key is the button in the top bar. The usual way back inside a round ends at a leaderboard, which leads
    // here again.
    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override;

private:
    void SetHeader(Progress const& progress);
    void SetPlayers(Game::EventBase const& event);
    void SetDescription(std::string const& description, bool canEdit);
    void PopulateRounds(std::vector<RoundSummary> rounds, bool canEdit);
    void OnClick_Previous();
    void OnClick_Leave();
    void OnClick_PlayerActions();

    Handle<Stage::Node> _loading;
    Handle<Stage::ScrollView> _scrollRect;
    Handle<Stage::Node> _backButton;
    Handle<Stage::Node> _leaveButton;
    Handle<Stage::Node> _playerActionsButton;
    Handle<EventActionMenu> _landingPageActionMenu;
    Handle<Stage::Label> _status;
    Handle<Stage::Node> _liveMark;
    Handle<Stage::Node> _privateGameBadge;
    Handle<EventNameField> _name;
    Handle<EventOrganizerElement> _organizer;
    Handle<Chat::GameConversationButton> _conversationButton;
    Handle<Stage::Node> _descriptionBlock;
    Handle<Controls::ExpandableTextFieldComponent> _description;
    Handle<Stage::Node> _descriptionPlaceholderButton;
    Handle<Stage::Node> _editDescriptionButton;
    Handle<Stage::Label> _playerCount;
    Handle<Stage::Node> _addPlayersButton;
    Handle<Results::PlayerAvatarsComponent> _playerAvatarsComponent;
    Handle<Stage::Node> _roundCard;
    Handle<Stage::Node> _roundContentRoot;
    Handle<LandingPageRoundElement> _roundElement;
    Handle<Stage::Button> _addRoundButton;

    std::vector<Handle<LandingPageRoundElement>> _instantiated;
};

}

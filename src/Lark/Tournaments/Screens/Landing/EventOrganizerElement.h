#pragma once

#include <cstdint>
#include <string>

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Game {
class EventBase;
}

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Stage {
class Button;
class Label;
}

namespace Lark::Tournaments {

// Who has made an event, with a button to befriend them.
class EventOrganizerElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::EventBase const& event);

private:
    Task<> FetchOrganizer();
    void UpdateAddFriendButton();
    Task<> OnClick_AddFriend();

    Handle<Media::UserAvatar> _organizerAvatar;
    Handle<Stage::Label> _organizer;
    Handle<Stage::Button> _addFriendButton;
    Handle<Stage::Label> _addFriendButtonText;
    std::string _source; // Of a friend request, for analytics.

    int64_t _creatorId = 0;
    Stage::LatestLoad _load{this};
};

}

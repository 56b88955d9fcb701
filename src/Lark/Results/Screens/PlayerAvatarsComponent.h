#pragma once

#include <string>
#include <vector>

#include "Lark/Media/Screens/UserAvatar.h"
#include "Stage/Component.h"

namespace Lark::Game {

class EventBase;

}

namespace Lark::Results {

struct LegacyRoundObject;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

// The players of a game as a row of pictures, and how many more there are. See resources/Controls/PlayerAvatars.xml.
class PlayerAvatarsComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::EventBase const* game);
    void Setup(Results::LegacyRoundObject const& round); // The signed-in user comes first.
    // Players, participants of a round: whatever an avatar can show.
    template<typename Person>
    void SetAvatars(std::vector<Person> const& people)
    {
        for (std::size_t i = 0; i < _avatars.size(); ++i) {
            if (i < people.size())
                _avatars[i]->Setup(people[i]);
            _avatars[i]->GetNode()->SetActive(i < people.size());
        }
        SetMorePlayers(int(people.size()), int(_avatars.size()));
    }
    void SetMorePlayers(int playerCount, int avatarCount);
    void ResetAvatars();

private:
    std::vector<Handle<Media::UserAvatar>> _avatars;
    Handle<Stage::Node> _morePlayers;
    Handle<Stage::Label> _morePlayersAmount;
    std::string _morePlayersText; // A term; "+2" without one.
};

}

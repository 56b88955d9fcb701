#pragma once

#include "Lark/GameSession/Model/Leaderboard.h"
#include "Stage/Component.h"

#include <array>
#include <functional>

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// A ranking among friends.
struct FriendsRanking {
    char const* Type; // Of the server's leaderboard.
    char const* Term;
};

inline constexpr std::array<FriendsRanking, 5> FriendsRankings{{
    {"strokes", "Scores"},
    {"girs", "GreenHits"},
    {"putts", "Putts"},
    {"fairwaycenters", "Fairways"},
    {"mostrounds", "FriendsWidget_RoundsTogether"},
}};
inline constexpr size_t RoundsTogether = 4;

// Offers the rankings by their index. A choice counts only while the owner lives.
void OpenRankingMenu(Stage::Component* owner, size_t current, std::function<void(size_t)> const& choose);

// A golfer's place in such a ranking.
class FriendStatRow final : public Stage::Component {
public:
    static MemberTable const& Members();

    static bool IsOwn(GameSession::Leaderboard::Entry const& entry);

    void Setup(GameSession::Leaderboard::Entry const& entry); // Position 0 is for a golfer who isn't ranked.
    bool ShowsOwn() const { return _showsOwn; }

private:
    Handle<Stage::Label> _position;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _value;
    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Node> _ownMark;
    bool _showsOwn = false;
};

}

#pragma once

#include "Core/Event.h"
#include "Lark/Account/Screens/Profile/ProfileHead.h"
#include "Stage/LatestLoad.h"

namespace Lark::Account {

// The head of the user's own profile, with their counts. It follows the user's record.
class ProfileInfoElement final : public ProfileHead {
public:
    static MemberTable const& Members();

    void Refresh(); // Shows what is cached, and fetches it again.

private:
    void Populate();
    Task<> FetchCounts();

    void OnClick_OpenRoundsList() { OpenList("/profile/{0}/playedrounds/all"); }
    void OnClick_OpenFriendsList() { OpenList("/profile/{0}/community/full/friends"); }
    void OnClick_OpenFollowersList() { OpenList("/profile/{0}/community/full/followers"); }
    void OpenList(char const* route) const;

    Handle<Stage::Label> _roundCount;
    Handle<Stage::Label> _friendCount;
    Handle<Stage::Label> _followerCount;
    Handle<Stage::Node> _followersElement;

    Subscription _userRefresh;
    Stage::LatestLoad _counts{this};
};

}

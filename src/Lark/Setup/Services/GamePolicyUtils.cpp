/*
 * Decides whether a player may be put into a game, and tells the golfer in a popup if not. The
 * answer comes at once: the popups and the friend request run on as forgotten tasks, so a request
 * sent from here doesn't change the false already returned.
 */
#include "Lark/Setup/Services/GamePolicyUtils.h"

#include "Core/TaskUtils.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Texts/OutsideText.h"

namespace Lark::Setup::GamePolicyUtils {

using Shell::PopupManager;
namespace CommunityAPI = Social::CommunityAPI;

namespace {

// Holds the name by value, since the caller has returned by the time the popup is answered.
Task<> OfferFriendRequest(int64_t userId, std::string name)
{
    auto const popup = PopupManager::Show("FriendsRequestNeeded", {name});
    auto const answer = co_await popup;
    if (answer == "OK")
        (void)co_await Social::Relationships::Change(Social::RelationshipAction::Request, userId, "ManagePlayersView");
}

}

bool IsAllowedToAddPlayerToGame(Game::Player const& player)
{
    if (player.UserId == Shell::SignedInUserId()
        || player.AddToGameAudiencePolicy != Game::AddToGameAudiencePolicy::friends
        || CommunityAPI::IsFriend(player.UserId))
        return true;
    auto const name = Texts::Outside(player.FirstName);
    if (CommunityAPI::HasFriendRequest(player.UserId))
        TaskUtils::Forget(PopupManager::Show("FriendsRequestPending", {name}));
    else
        TaskUtils::Forget(OfferFriendRequest(player.UserId, name));
    return false;
}

}

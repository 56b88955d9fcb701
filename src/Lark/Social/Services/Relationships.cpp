/*
 * Sends changes of a relationship to CommunityAPI, and prepares what the lists of golfers show.
 * Both Change functions wait for the answer, report its error and still return it, so a caller can
 * react but need not show the error again.
 */
#include "Lark/Social/Services/Relationships.h"

#include <algorithm>

#include "Core/Text.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/OutsideText.h"

namespace Lark::Social {

using Shell::PopupManager;
using Shell::SignedInUserId;

// Both Change functions call this without looking at the answer first, so a null error is passed
// on after a success.
static void ShowError(ErrorPtr const& error)
{
    PopupManager::Error(error);
    Analytics::LogError(error);
}

Task<Result<Relationship>> Relationships::Change(
    RelationshipAction action, Api::UserObjectPtr user, std::string source, Announcement announcement)
{
    auto const answer = co_await CommunityAPI::ChangeRelationship(
        action, SignedInUserId(), user, /*viaQR=*/false, /*silent=*/announcement == Announcement::None, source);
    ShowError(answer.Error());
    co_return answer;
}

// With only an id there is no choice of announcement: this change is never silent.
Task<Result<Relationship>> Relationships::Change(RelationshipAction action, int64_t userId, std::string source)
{
    auto const answer = co_await CommunityAPI::ChangeRelationship(
        action, SignedInUserId(), userId, /*viaQr=*/false, /*silent=*/false, source);
    ShowError(answer.Error());
    co_return answer;
}

std::vector<Api::UserObjectPtr> Relationships::Requesters()
{
    std::vector<Api::UserObjectPtr> users;
    // Without a known community the list is empty, which looks the same as nobody having asked.
    if (auto const community = CommunityAPI::SessionUserCommunity())
        std::ranges::copy_if(*community, std::back_inserter(users), &Api::UserObject::HasRequestedMyFriendship);
    return users;
}

std::string Relationships::HandicapAndClub(double handicap, std::string const& club)
{
    auto const text = "HCP " + Handicaps::Handicap::HcpToUserString(float(handicap), "N1");
    // A blank club also drops the separator, so the line never ends in " | ".
    return Text::IsBlank(club) ? text : text + " | " + Texts::Outside(club);
}

std::string Relationships::HandicapAndClub(Api::UserObject const& user)
{
    return HandicapAndClub(user.Hcp, Api::UserObjectExtensions::GetHomeClubName(user));
}

}

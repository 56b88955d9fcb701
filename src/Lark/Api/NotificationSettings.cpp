/*
 * Lists the fields of NotificationSettings in one table, each member pointer paired with a text
 * name, so that general code can go through the settings without naming them itself. Two entries
 * get a JSON name that isn't the member's: FourPutt is "fourPutts" there and QuadrupleBogey is
 * "quadBogey".
 */
#include "Lark/Api/NotificationSettings.h"

#include "Core/MemberTable.h"

namespace Lark::Api {

// The table is a local static, built by the first call and shared by the later ones. It lasts
// until the program ends, so the reference may be kept, and C++ makes threads that come during the
// first call wait for it.
MemberTable const& NotificationSettings::Members()
{
    // The member pointers are checked by the compiler, the strings beside them aren't: renaming a
    // member breaks the build here, while changing a string silently changes the name that the
    // field goes by. A new member needs a line of its own, as nothing adds it to the table by
    // itself.
    static auto const table = MemberTable::Of<NotificationSettings>({
        Field<&NotificationSettings::AcceptedFriendRequest>("AcceptedFriendRequest"),
        Field<&NotificationSettings::AddedToGroup>("AddedToGroup"),
        Field<&NotificationSettings::AdminRightsGained>("AdminRightsGained"),
        Field<&NotificationSettings::AdminRightsRemoved>("AdminRightsRemoved"),
        Field<&NotificationSettings::Birdie>("Birdie"),
        Field<&NotificationSettings::ChallengeFriendJoined>("ChallengeFriendJoined"),
        Field<&NotificationSettings::Comment>("Comment"),
        Field<&NotificationSettings::CommentSame>("CommentSame"),
        Field<&NotificationSettings::ConversationDeleted>("ConversationDeleted"),
        Field<&NotificationSettings::EagleOrBetter>("EagleOrBetter"),
        Field<&NotificationSettings::FriendOnCorvel>("FriendOnCorvel"),
        Field<&NotificationSettings::FriendRequest>("FriendRequest"),
        Field<&NotificationSettings::GroupDeleted>("GroupDeleted"),
        Field<&NotificationSettings::GroupIconChanged>("GroupIconChanged"),
        Field<&NotificationSettings::GroupNameChanged>("GroupNameChanged"),
        Field<&NotificationSettings::HoleInOne>("HoleInOne"),
        Field<&NotificationSettings::LeftGroup>("LeftGroup"),
        Field<&NotificationSettings::Like>("Like"),
        Field<&NotificationSettings::NewFollower>("NewFollower"),
        Field<&NotificationSettings::NewMember>("NewMember"),
        Field<&NotificationSettings::RemovedFromGroup>("RemovedFromGroup"),
        Field<&NotificationSettings::RoundEnd>("RoundEnd"),
        Field<&NotificationSettings::RoundStart>("RoundStart"),
        Field<&NotificationSettings::TaggedPost>("TaggedPost"),
        Field<&NotificationSettings::ConversationMessageReceived>("ConversationMessageReceived"),
        Field<&NotificationSettings::ConversationAddedToGroup>("ConversationAddedToGroup"),
        Field<&NotificationSettings::ConversationMessagingRequestReceived>("ConversationMessagingRequestReceived"),
        Field<&NotificationSettings::SocialScorecardReaction>("SocialScorecardReaction"),
        Field<&NotificationSettings::FourPutt>("FourPutt").Json("fourPutts"),
        Field<&NotificationSettings::TripleBogey>("TripleBogey"),
        Field<&NotificationSettings::QuadrupleBogey>("QuadrupleBogey").Json("quadBogey"),
        Field<&NotificationSettings::UnderPar>("UnderPar"),
        Field<&NotificationSettings::Breaking80>("Breaking80"),
        Field<&NotificationSettings::Breaking90>("Breaking90"),
        Field<&NotificationSettings::Breaking100>("Breaking100"),
    });
    return table;
}

}

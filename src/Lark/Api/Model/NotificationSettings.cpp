/*
 * Lists the notification settings for the code that reads and writes records by their member
 * tables. The table is built on the first call and then shared, and it follows the order of the
 * struct. There is no logic here beyond the binding of members to names.
 */
#include "Lark/Api/Model/NotificationSettings.h"

#include "Core/MemberTable.h"

namespace Lark::Api {

// The reference stays valid for the rest of the program, since the table is a local static. C++
// also guarantees that it is built only once, even if several threads ask at the same time.
MemberTable const& NotificationSettings::Members()
{
    // A setting added to the struct needs an entry here as well, or the table won't know it. Two
    // entries carry a JSON name that differs from their member's: FourPutt is "fourPutts" and
    // QuadrupleBogey is "quadBogey". Keep these when renaming members.
    static auto const table = MemberTable::Of<NotificationSettings>({
        Field<&NotificationSettings::AcceptedFriendRequest>(),
        Field<&NotificationSettings::AddedToGroup>(),
        Field<&NotificationSettings::AdminRightsGained>(),
        Field<&NotificationSettings::AdminRightsRemoved>(),
        Field<&NotificationSettings::Birdie>(),
        Field<&NotificationSettings::ChallengeFriendJoined>(),
        Field<&NotificationSettings::Comment>(),
        Field<&NotificationSettings::CommentSame>(),
        Field<&NotificationSettings::ConversationDeleted>(),
        Field<&NotificationSettings::EagleOrBetter>(),
        Field<&NotificationSettings::FriendOnCorvel>(),
        Field<&NotificationSettings::FriendRequest>(),
        Field<&NotificationSettings::GroupDeleted>(),
        Field<&NotificationSettings::GroupIconChanged>(),
        Field<&NotificationSettings::GroupNameChanged>(),
        Field<&NotificationSettings::HoleInOne>(),
        Field<&NotificationSettings::LeftGroup>(),
        Field<&NotificationSettings::Like>(),
        Field<&NotificationSettings::NewFollower>(),
        Field<&NotificationSettings::NewMember>(),
        Field<&NotificationSettings::RemovedFromGroup>(),
        Field<&NotificationSettings::RoundEnd>(),
        Field<&NotificationSettings::RoundStart>(),
        Field<&NotificationSettings::TaggedPost>(),
        Field<&NotificationSettings::ConversationMessageReceived>(),
        Field<&NotificationSettings::ConversationAddedToGroup>(),
        Field<&NotificationSettings::ConversationMessagingRequestReceived>(),
        Field<&NotificationSettings::SocialScorecardReaction>(),
        Field<&NotificationSettings::FourPutt>().Json("fourPutts"),
        Field<&NotificationSettings::TripleBogey>(),
        Field<&NotificationSettings::QuadrupleBogey>().Json("quadBogey"),
        Field<&NotificationSettings::UnderPar>(),
        Field<&NotificationSettings::Breaking80>(),
        Field<&NotificationSettings::Breaking90>(),
        Field<&NotificationSettings::Breaking100>(),
    });
    return table;
}

}

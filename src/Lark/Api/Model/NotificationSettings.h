/*
 * Holds one level for each kind of event, from friend requests and group changes to scores on the
 * course. It is plain data: the members are independent of each other, and the member table binds
 * them to their outside names.
 */
#pragma once

#include "Core/Record.h"

namespace Lark::Api {

// The user's notification level for each kind of event. The settings screens define the levels.
struct NotificationSettings {
    int AcceptedFriendRequest = 0;
    int AddedToGroup = 0;
    int AdminRightsGained = 0;
    int AdminRightsRemoved = 0;
    int Birdie = 0;
    int ChallengeFriendJoined = 0;
    int Comment = 0;
    int CommentSame = 0;
    int ConversationDeleted = 0;
    int EagleOrBetter = 0;
    int FriendOnCorvel = 0;
    int FriendRequest = 0;
    int GroupDeleted = 0;
    int GroupIconChanged = 0;
    int GroupNameChanged = 0;
    int HoleInOne = 0;
    int LeftGroup = 0;
    int Like = 0;
    int NewFollower = 0;
    int NewMember = 0;
    int RemovedFromGroup = 0;
    int RoundEnd = 0;
    int RoundStart = 0;
    int TaggedPost = 0;
    int ConversationMessageReceived = 0;
    int ConversationAddedToGroup = 0;
    int ConversationMessagingRequestReceived = 0;
    int SocialScorecardReaction = 0;
    // In JSON this is the plural "fourPutts".
    int FourPutt = 0;
    int TripleBogey = 0;
    // In JSON this is the shorter "quadBogey".
    int QuadrupleBogey = 0;
    int UnderPar = 0;
    int Breaking80 = 0;
    int Breaking90 = 0;
    int Breaking100 = 0;

    // Has an entry for each level above, so extend both together.
    static MemberTable const& Members();
};

}

/*
 * Collects the feature objects that other files define into one ordered list, so that the server
 * can go through them without knowing each.
 */
#include "Backend/World.h"

namespace Lark::Backend {

// A const object is private to its file unless it is declared extern, so the definitions say
// extern too. A new feature needs a declaration here and an entry in the list below; with the
// declaration alone it would compile and be left out.
extern Feature const Accounts;
extern Feature const Achievements;
extern Feature const Activity;
extern Feature const Ads;
extern Feature const BucketLists;
extern Feature const Challenges;
extern Feature const Community;
extern Feature const CommunityLeaderboards;
extern Feature const Competitions;
extern Feature const Conversations;
extern Feature const Courses;
extern Feature const FederationLogins;
extern Feature const Federations;
extern Feature const Games;
extern Feature const Goals;
extern Feature const GolfStatistics;
extern Feature const HandicapRounds;
extern Feature const HoleNotes;
extern Feature const Leaving;
extern Feature const MeasuredShots;
extern Feature const Media;
extern Feature const Notifications;
extern Feature const PlayedRounds;
extern Feature const Posts;
extern Feature const Reactions;
extern Feature const RedsVsBlue;
extern Feature const Reviews;
extern Feature const RoundNews;
extern Feature const Rounds;
extern Feature const Settings;
extern Feature const Sharing;
extern Feature const Support;
extern Feature const Tiles;
extern Feature const Tournaments;
extern Feature const UserSearch;
extern Feature const Users;

// The array is static because the span only points at it. It holds addresses, so it doesn't matter
// whether the features have been constructed yet. Achievements and Challenges, for example, stand
// below PlayedRounds because their worlds read finished rounds.
std::span<Feature const* const> AllFeatures()
{
    // In this order: the world of a feature may use what those above it have made.
    static Feature const* const features[] = {
        &Settings,
        &Media,
        &Courses,
        &Users,
        &Community,
        &UserSearch,
        &Accounts,
        &Games,
        &Leaving,
        &PlayedRounds,
        &Rounds,
        &Federations,
        &FederationLogins,
        &HandicapRounds,
        &GolfStatistics,
        &Goals,
        &RedsVsBlue,
        &Tournaments,
        &Notifications,
        &Competitions,
        &CommunityLeaderboards,
        &HoleNotes,
        &MeasuredShots,
        &Tiles,
        &Support,
        &Conversations,
        &Sharing,
        &Achievements,
        &Challenges,
        &Reviews,
        &BucketLists,
        &Ads,
        &Activity,
        &Posts,
        &Reactions,
        &RoundNews,
    };
    return features;
}

}

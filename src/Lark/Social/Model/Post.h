#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/DateTime.h"
#include "Core/Record.h"
#include "Lark/Ads/Model/AdSpot.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Media/Model/MediaFile.h"
#include "Lark/Social/Model/PostParser.h"

namespace Lark::Social {

namespace PostTypes {

constexpr char Ad[] = "ad";
constexpr char Text[] = "text";
constexpr char Image[] = "image";
constexpr char Video[] = "video";
constexpr char Link[] = "link";
constexpr char Comment[] = "comment";
constexpr char Highlight[] = "highlight";
constexpr char SponsorElement[] = "sponsor_element";
constexpr char StarsSuggestion[] = "stars_suggestion"; // Made by the feed, never by the server.

}

namespace PostActionTypes {

constexpr char UploadImage[] = "uploadImage";
constexpr char UploadVideo[] = "uploadVideo";
constexpr char PostLink[] = "postLink";
constexpr char UpdateAvatar[] = "updateAvatar";
constexpr char UpdateCover[] = "updateCover";
constexpr char ReceiveHighlight[] = "receiveHighlight";
constexpr char CommentToImage[] = "commentToImage";
constexpr char CommentToVideo[] = "commentToVideo";
constexpr char CommentToUserRound[] = "commentToUserRound";
constexpr char ShareAchievement[] = "shareAchievement";

}

// What a post is about, or answers.
struct PostAction {
    int64_t Target = 0; // The user or team whose round is commented on.
    std::string Type;
    std::optional<Api::User> TargetUser;
    std::string CustomTarget; // Shown instead of the target's name.

    bool IsValid() const { return !Type.empty() && (Type != PostActionTypes::CommentToUserRound || Target > 0); }

    static MemberTable const& Members();
};

// What the signed-in user has done to a post, and may do.
struct PostViewer {
    int64_t Id = 0;
    std::vector<std::string> Reactions;
    bool CanDelete = false;

    bool HasReaction(std::string_view type) const;
    void SetReaction(std::string const& type, bool add);

    static MemberTable const& Members();
};

struct PostReaction : Api::User {
    DateTime CreatedAt;

    static MemberTable const& Members();
};

struct PostReactionPage {
    std::vector<PostReaction> Data; // May be only the first of them.
    int TotalCount = 0;

    static MemberTable const& Members();
};

// Only likes are kept: any other type is always empty.
struct PostReactions {
    PostReactionPage Like;

    std::vector<PostReaction> Get(std::string_view type) const;
    int GetTotal(std::string_view type) const;
    void Set(std::string_view type, bool add, Api::User const& user); // Doing the same twice counts once.

    static MemberTable const& Members();
};

struct PostRoundCourse {
    std::string Name;

    static MemberTable const& Members();
};

struct PostRound {
    int64_t Id = 0;
    std::string Name;
    PostRoundCourse Course;
    DateTime Date;

    bool IsValid() const { return Id > 0; }

    static MemberTable const& Members();
};

struct ChallengeUnit {
    std::string Name;

    static MemberTable const& Members();
};

struct PostChallenge {
    int64_t Id = 0;
    std::string Subtitle;
    int TargetScore = 0;
    std::optional<ChallengeUnit> Unit;

    bool IsValid() const { return Id > 0; }
    std::string TargetDescription() const { return std::to_string(TargetScore) + (Unit ? " " + Unit->Name : ""); }

    static MemberTable const& Members();
};

struct Post;
// Feeds and screens share one object, so all of them see a like or a new comment.
using PostPtr = std::shared_ptr<Post>;

struct PostPage {
    std::vector<PostPtr> Data;
    int TotalCount = 0;

    static MemberTable const& Members();
};

// Anything that stands in a feed or a gallery, and a comment on it.
struct Post {
    std::string Id;
    std::string Type; // PostTypes
    std::string Title; // Of highlights and links.
    std::string Body;
    std::string ExtraHeader;
    std::string Deeplink; // Opened by the post's button, whose caption is the term.
    std::string DeeplinkTerm;
    std::vector<TaggedUser> TaggedUsers;
    std::optional<Api::User> Creator;
    DateTime CreatedAt;
    PostPtr Parent; // Of a comment.
    Media::MediaFile File;
    Media::MediaFile Icon; // Of a highlight.
    Ads::AdFile AdFile;
    std::optional<PostAction> Action;
    PostRound Round;
    PostChallenge Challenge;
    PostPage Comments; // The first of them.
    PostPage Media; // Of a post that stands for a round in a gallery.
    PostViewer Viewer;
    PostReactions Reactions;

    bool IsLiked() const;
    int LikeCount() const { return Reactions.Like.TotalCount; }
    int CommentCount() const { return Comments.TotalCount; }
    bool IsVideo() const { return Type == PostTypes::Video; }
    bool IsAdOrPromotion() const { return Type == PostTypes::Ad || Type == PostTypes::SponsorElement; }
    bool CanDelete() const { return Viewer.CanDelete; }
    bool IsCreatorAndViewerSame() const { return Creator && Creator->Id == Viewer.Id; }
    std::string const& GetParsedBody() const; // Rich text, made once.

    // The signed-in user's reaction, on this device only. Without the user, the counts stay.
    void SetReaction(std::string const& type, bool add, Api::User const* user);

    static MemberTable const& Members();

private:
    mutable std::optional<std::string> _parsedBody;
};

}

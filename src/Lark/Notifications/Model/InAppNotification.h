#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "Core/Record.h"
#include "Lark/Api/Model/UserObject.h"

namespace Lark::Notifications {

// What a notification points to. The server knows more of them; those are followed by their link only.
namespace InAppNotificationTargetType {

inline constexpr char Friends[] = "friends";
inline constexpr char ConversationGroup[] = "conversationgroup";
inline constexpr char ConversationScreen[] = "conversationscreen";
inline constexpr char Round[] = "round";
inline constexpr char RoundFeed[] = "roundfeed";
inline constexpr char Profile[] = "profile";
inline constexpr char Post[] = "post";
inline constexpr char Challenge[] = "challenge";
inline constexpr char Cancellation[] = "cancellation"; // Somebody no longer plays in the user's game.
inline constexpr char HeaderEarly[] = "headerearly"; // Section headers in the list, not notifications.
inline constexpr char HeaderSevenDays[] = "headersevendays";
inline constexpr char Advertisement[] = "ad";

}

struct InAppNotificationRound {
    int64_t Id = 0; // 0: it's about no round.
    std::string Name;
    int64_t CourseId = 0;
    std::string CourseName;

    bool IsValid() const { return Id != 0; }

    static MemberTable const& Members();
};

// Something that another golfer has done.
struct InAppNotification {
    std::string InAppNotificationId;
    int64_t Timestamp = 0; // Unix seconds.
    bool IsNew = false;
    std::string Reaction; // The name of its picture, or empty.
    Api::UserObjectPtr Sender;
    InAppNotificationRound Round;
    std::string Body; // Marked-up text that follows the sender's name.
    std::string ShoutOutIcon; // Addresses of pictures, or empty.
    std::string Preview;
    std::string Deeplink;
    std::string TargetType;

    bool HasContent() const { return !Body.empty() && Timestamp != 0; } // False for section headers.

    static MemberTable const& Members();
};
using InAppNotificationPtr = std::shared_ptr<InAppNotification>;

struct InAppNotificationCounts {
    int Unread = 0;

    static MemberTable const& Members();
};

}

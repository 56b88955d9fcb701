#pragma once

#include <string>

#include "Backend/Api.h"

namespace Lark::Backend {

// Whether a notification goes into the golfer's list.
enum class Listed {
    Always,
    IfSwitchedOn, // News about others, of which there is a lot.
    Never, // A chat message, which has a count of its own.
};

struct NotificationDetails {
    std::string Setting; // The golfer's switch for it. When that is off their devices aren't told.
    int64_t RoundId = 0;
    std::string Reaction;
    Backend::Listed Listed = Listed::Always;
};

// Tells a golfer, on their devices too, that the caller has done something: the text follows the caller's name. `target`
// is what a tap on it opens: "friends", "profile" and so on. The caller, and whoever has blocked them, hears nothing.
void Notify(Request& request, int64_t userId, std::string const& text, std::string const& target,
    std::string const& deeplink, NotificationDetails const& details);

// Removes what one golfer has told another with this text, with one link or any: it is no longer so.
void TakeBack(Database& database, int64_t senderId, int64_t userId, std::string const& text,
    std::string const& onlyDeeplink = "");

// Removes the golfer's news that lead to what they can't open any more.
void ForgetNews(Database& database, int64_t userId, std::string const& deeplink);
void ForgetInvitations(Database& database, int64_t userId); // To rounds in which the golfer has no place any more.

// What one golfer has told another with this text is no news any more: it has been answered elsewhere.
void SeeNotification(Database& database, int64_t senderId, int64_t userId, std::string const& text);

// Tells the golfer's open applications, without a notification, that the caller has changed something that they may be
// showing. The names are those of the application's Happening.
void ReportHappening(Request& request, int64_t userId, std::string const& happening);

}

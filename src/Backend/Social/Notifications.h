#pragma once

#include <string>

#include "Backend/Api.h"

namespace Lark::Backend {

struct NotificationDetails {
    std::string Setting; // The golfer's switch for it. When that is off it is listed, but their devices aren't told.
    int64_t RoundId = 0;
    std::string Reaction;
};

// Tells a golfer, on their devices too, that the caller has done something: the text follows the caller's name. `target`
// is what a tap on it opens: "friends", "profile" and so on. Whoever has blocked the caller hears nothing.
void Notify(Request& request, int64_t userId, std::string const& text, std::string const& target,
    std::string const& deeplink, NotificationDetails const& details);

}

#pragma once

#include <functional>
#include <vector>

#include "Core/EnumNames.h"
#include "Core/Event.h"

namespace Lark {

// What golfers do that puts something else out of date. Whoever hears from the server that it has happened, on this
// phone or another, reports it and knows of nobody who depends on it. A Cache names its happenings in
// CacheOptions::OutdatedBy, and a page in ViewBase::ReloadAfter.
enum class Happening {
    Round, // Added, scored, ended, corrected or removed. Sent late, too.
    Relationship, // With another golfer: a friend, a follower, a block.
    Goal,
    Challenge, // Joined or left.
    Achievement,
};
EnumNames const& NamesOf(Happening);

namespace Happenings {

void Report(Happening happening);

// The callback runs at once, so it only notes what is out of date.
Subscription Listen(std::vector<Happening> happenings, std::function<void()> callback);

}

}

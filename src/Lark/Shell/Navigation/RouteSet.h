#pragma once

#include "Core/Record.h"

namespace Lark::Shell {

// One route: "/profile/:userid/media" and the view that it shows.
struct RouteObject {
    std::string Path;
    std::string Template; // "UI/Profile/Profile"
    bool IsGameView = false; // Belongs to an open game.
    bool IsGamePlayView = false; // Shown while playing. The history never has two of one round in a row.
    bool IsRestorable = false; // May be the first screen after a restart.

    static MemberTable const& Members();
};

struct RouteSet {
    std::string DefaultRoute;
    std::vector<RouteObject> Routes; // Of several that fit, the first is taken.

    static RouteSet Load(); // From resources/Routes.json.

    static MemberTable const& Members();
};

}

#pragma once

#include "Lark/Api/Model/UserObject.h"

namespace Lark {

class IRefreshable;

}

namespace Lark::Controls {

struct ShownProfile {
    Api::UserObjectPtr User; // Null while nothing is known of the golfer.
    Api::UserExtraProperties Extras;
    bool IsPublic = false; // The signed-in user may see the golfer's rounds, statistics and posts.
    IRefreshable* Page = nullptr; // Outlives its widgets.
};

// A section of a golfer's profile. One line in resources/UI/Profile/Profile.xml adds it; it shows and hides itself.
class IProfileWidget {
public:
    virtual ~IProfileWidget() = default;

    // Called with what is cached as soon as the page opens, and again when the server has answered.
    virtual void ShowProfile(ShownProfile const& profile) = 0;
};

}

#pragma once

#include <cstdint>

#include "Lark/Api/Model/UserObject.h"

namespace Lark::Home {

// A part of the home page, or something without looks that wants to know of it, a prompt for example. One line in
// resources/UI/Home/LandingPage.xml adds it; the page tells all of them.
class IHomeWidget {
public:
    virtual ~IHomeWidget() = default;

    struct Visit {
        bool IsPrevious = false; // By going back.
        bool IsRefresh = false;  // Home was chosen again while it shows. Then nothing is loaded.
        bool IsRecentlyReloaded = false;
        bool HasLoaded = false; // False for the first visit after a sign-in.
    };
    virtual void OnHomeOpened(Visit const& /*visit*/) {}
    virtual void Load(int64_t /*userId*/, bool /*forceRefresh*/) {}
    virtual void Setup(Api::UserObjectPtr const& /*user*/) {} // The signed-in user is known or has changed.
    virtual void SetExtraData(Api::UserExtraProperties const& /*props*/) {}
    virtual void StartOnBoarding() {} // A new golfer has read the welcome.
    virtual void ResetPosition() {} // Of what scrolls sideways.
    virtual void Reset() {} // The user has signed out.
};

}

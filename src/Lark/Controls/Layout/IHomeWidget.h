#pragma once

#include <cstdint>

#include "Lark/Api/Model/UserObject.h"

namespace Lark::Controls {

// A part of the home page, or something without looks that wants to know of it, a prompt for example. One line in
// resources/UI/Home/LandingPage.xml adds it; the page tells all of them, also those that are made after it has opened.
class IHomeWidget {
public:
    virtual ~IHomeWidget() = default;

    struct Visit {
        bool IsPrevious = false; // Opened by going back.
        bool IsRefresh = false; // Home was selected again while it was open. Nothing is loaded then.
        bool IsRecentlyReloaded = false;
        bool HasLoaded = false; // False for the first visit after a sign-in.
    };
    virtual void OnHomeOpened(Visit const& /*visit*/) {}
    virtual void Load(int64_t /*userId*/, bool /*forceRefresh*/) {}
    virtual void Setup(Api::UserObjectPtr const& /*user*/) {} // The signed-in user is known or has changed.
    virtual void SetExtraData(Api::UserExtraProperties const& /*props*/) {}
    virtual void OnTourClosed() {} // A new user has been shown around; prompts wait until then.
    virtual void ResetPosition() {} // Resets horizontal scrolling.
    virtual void Reset() {} // The user has signed out.
};

}

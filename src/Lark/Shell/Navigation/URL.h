#pragma once

#include <string>
#include <string_view>

namespace Lark::Shell {

// An application that works together with this one, known by the scheme of its links.
struct UriBundle {
    std::string_view Scheme;
    std::string_view TargetIOS; // Its number in the store.
    std::string_view TargetAndroid; // Its package.
    std::string_view TargetOther; // Its web page.
};

namespace URL {

// Opens a link outside of this application. One to a companion that isn't installed leads to its store page. Web, mail
// and phone links open, and those of the companions; nothing else does, since posts and messages hold links too.
void Open(std::string url, std::string_view analyticsEvent = {});

UriBundle const* GetBundle(std::string_view link); // None for all but the companions.
void OpenStorePage(); // Where this application is rated and updated.

}

namespace Support {

// The help centre, unless the settings switch it off.
void OpenSupport();
void OpenSupport(std::string const& enabledKey, std::string const& urlKey, std::string_view defaultUrl);
void OpenRules(); // Of golf.

}

}

#pragma once

#include <string>
#include <string_view>

namespace Lark::Shell {

// A companion application, identified by the scheme of its links.
struct UriBundle {
    std::string_view Scheme;
    std::string_view TargetIOS; // Its number in the store.
    std::string_view TargetAndroid; // Its package.
    std::string_view TargetOther; // Its web page.
};

namespace URL {

// Opens a link from outside, or one that Lark has shared. A link to a companion application that isn't installed opens its store page. Only web, mail,
// phone and companion links are allowed, since links also come from posts and messages.
void Open(std::string url, std::string_view analyticsEvent = {});
void ShowNotOpened(); // Tells the user that nothing on the device opens a link.

// For the log and for analytics, which outlive a sign-out: links from golfers and from codes may hold secrets.
std::string WithoutSecrets(std::string_view link);

UriBundle const* GetBundle(std::string_view link); // Null for all but the companions.
void OpenStorePage(); // Where this application is rated and updated.

}

namespace Support {

// The help centre, unless the settings switch it off.
void OpenSupport();
void OpenSupport(std::string const& enabledKey, std::string const& urlKey, std::string_view defaultUrl);
void OpenRules(); // Of golf.

}

}

#pragma once

#include <string>

#include "Core/Event.h"
#include "Core/Task.h"

namespace Lark {
struct Error;
}

// Whether Lark's server can be reached, and what it thinks of a request.
namespace Lark::Api::Connection {

// Whatever waits for the network listens to this. It is raised when the server can be reached again and when the golfer
// comes back to Lark, often without need: do nothing unless something waits.
Event<>& OnBack();
Task<> UntilBack(); // For what is fetched only once: await this after a failure, and try again.
Event<>& OnRecovered(); // The same after failed requests only: for a page with sections, some of which may be missing.

// These are for requests that carry an access token. The first one got no answer, the second one a 401.
Event<>& OnFailed();
Event<std::string const&>& OnUnauthorized(); // With the Authorization header.

// What the server itself says. A proxy, or the login page of a public network, may answer in its place with any status:
// so ask here, and never compare an error's own status.
int StatusOf(Error const& error); // Of its refusal or failure; 0 for anything else.
bool IsRefused(Error const& error); // It would refuse the request again.
bool IsUnauthorized(Error const& error); // It doesn't know the session, or not any more.
bool IsForbidden(Error const& error); // This golfer may not do or see that.
bool IsMissing(Error const& error); // What was asked for is gone, or never was.
inline constexpr char ServerErrorKey[] = "is_server_error"; // Metadata of the errors that the server has written.

}

#pragma once

#include <string>

#include "Core/Error.h"

namespace Lark::Texts {

// What makes a difference to a golfer.
enum class FailureCause {
    Unknown,
    SignedOut,
    Forbidden,
    NotFound,
    NotUnderstood, // By the server, because this version is too old for instance.
    Changed, // By somebody else in the meantime.
    TooOften,
    Unreadable, // The server's answer.
    Server,
    NoAnswer,
    Offline,
    Named, // The error's code has a text of its own.
};

// A page that couldn't be loaded, or something that the golfer has done.
enum class FailedThing { Page, Action };

struct FailureText {
    FailureCause Cause = FailureCause::Unknown;
    std::string Title;
    std::string Text;
};

// What a golfer reads about an error, on pages and in popups. What the server or the network did, anywhere in the
// error's chain, says more than the text of a code. An error's own message shows only
// where nothing else is known.
FailureText Explain(ErrorPtr const& error, FailedThing thing);
// The same without the errors inside this one.
FailureText ExplainAlone(Error const& error, FailedThing thing);

// Whether the server or the way to it is at fault, so that the same may work in a moment.
bool IsServerAtFault(ErrorPtr const& error);

}

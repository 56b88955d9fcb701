/*
 * Turns an error into a title and a text that a golfer can read. Explain walks the error's chain
 * and has ExplainAlone judge each link. That looks for a text of the error's own code first, and
 * otherwise derives a cause from the status and picks the terms for it from a table. The order of
 * the tests decides between causes, since one error can fit several of them.
 */
#include "Lark/Texts/FailureText.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <utility>

#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Texts {

namespace {

using enum FailureCause;

// The keys of one cause's texts, for a page and for an action.
struct Terms {
    FailureCause Cause;
    std::string_view Title; // None: only that it has failed.
    std::string_view OnPage;
    std::string_view AfterAction;
};

// Every cause but Named needs a row here, because ExplainAlone uses the row it finds without
// checking that there is one.
constexpr Terms s_terms[] = {
    {Unknown, "", "Failure_Unknown", "Failure_Unknown"},
    {SignedOut, "Failure_SignedOut_Title", "Failure_SignedOut_Page", "Failure_SignedOut_Action"},
    {Forbidden, "Failure_Forbidden_Title", "Failure_Forbidden_Page", "Failure_Forbidden_Action"},
    {NotFound, "Error_Code-404_Headline", "Error_Code-404", "Error_Code-404"},
    {NotUnderstood, "", "Failure_NotUnderstood", "Failure_NotUnderstood"},
    {Changed, "", "Failure_Changed_Page", "Failure_Changed_Action"},
    {TooOften, "", "Failure_TooOften", "Failure_TooOften"},
    {Unreadable, "", "Failure_Unreadable_Page", "Failure_Unreadable_Action"},
    {Server, "Failure_Server_Title", "Failure_Server", "Failure_Server"},
    {NoAnswer, "Failure_NoAnswer_Title", "Failure_NoAnswer_Page", "Failure_NoAnswer_Action"},
    {Offline, "Failure_Offline_Title", "Failure_Offline_Page", "Failure_Offline_Action"},
};

// Not the server's own refusal, but the login page of a public network, say.
bool IsForeign(Error const& error)
{
    return error.StatusCode >= 400 && error.StatusCode < 500 && error.HasMetadata("content_type")
        && !error.HasMetadata("is_server_error");
}

// The text of the error's code and sub-code, for its actor or else for everybody. An unknown sub-code has that of the
// code.
std::optional<std::string> FindNamedText(Error const& error)
{
    if (error.Code < 1 || error.IsNetworkError() || IsForeign(error))
        return std::nullopt;
    auto wider = error;
    // From the narrowest text to the widest. Sub-code 3 with an actor tries 3 with the actor, 3
    // without, 0 with the actor, then 0 without.
    for (int const subCode : {error.SubCode, 0}) {
        wider.SubCode = subCode;
        for (auto const& actor : {error.Actor, std::string()}) {
            wider.Actor = actor;
            if (auto text = ScriptLocalization::Find(*ScriptLocalization::GenerateErrorContentLocKey(wider)))
                return text;
        }
    }
    return std::nullopt;
}

// The federations end sessions of their own.
bool HasSessionEnded(Error const& error)
{
    // A 401 counts only with no code, a network error's code or an account error. With another
    // code it isn't the end of this session.
    bool const isOurs = !IsForeign(error) && (error.Code < 1 || error.IsNetworkError() || error.IsAccountError());
    return (isOurs && error.StatusCode == 401) || (error.StatusCode <= 0 && error.CompareTo(Error::InvalidSession()));
}

// Most failed requests have the code of a network error, also those that the server has answered. The status tells them
// apart.
FailureCause FindCause(Error const& error)
{
    auto const is = [&](ErrorPtr const& other) { return error.CompareTo(other); };
    // Comes before the status, or a foreign 404 would pass for the server's own.
    if (IsForeign(error))
        return Unreadable;
    switch (error.StatusCode) {
    case 403:
        return Forbidden;
    case 404:
        return NotFound;
    case 409:
        return Changed;
    case 429:
        return TooOften;
    }
    // Has to precede the next test, which would also take a status such as 503.
    if (error.IsServerError() || is(Error::ServerError()))
        return Server;
    // The rest from 400 on, such as 400 or 422.
    if (error.StatusCode >= 400)
        return NotUnderstood;
    if (error.HasMetadata("response_type"))
        return Unreadable;
    // Below this line no status has arrived, so only the kind of error is left to go by.
    if (error.StatusCode > 0)
        return Unknown;
    if (is(Error::RequestTimedOut()))
        return NoAnswer;
    if (is(Error::NetworkError()) || is(Error::ApiError()) || is(Error::RequestConnectionTimedOut()))
        return Offline;
    return Unknown;
}

}

FailureText ExplainAlone(Error const& error, FailedThing thing)
{
    using namespace ScriptLocalization;
    auto const failed = thing == FailedThing::Page ? Get("Failure_Page") : Get("ErrorDefaultHeadline");
    bool const hasSessionEnded = HasSessionEnded(error);
    // An ended session outranks the text of a code, which isn't even looked up then.
    if (auto text = hasSessionEnded ? std::nullopt : FindNamedText(error)) {
        auto const title = Find("Error_Code-" + std::to_string(error.Code) + "_Headline");
        return {Named, title.value_or(failed), *std::move(text)};
    }
    auto const cause = hasSessionEnded ? SignedOut : FindCause(error);
    auto const& terms = *std::ranges::find(s_terms, cause, &Terms::Cause);
    // Only an unknown cause shows the error's own message, and only after Outside has prepared it.
    // If nothing is left of it, the general term steps in.
    auto text = cause == Unknown ? Outside(error.Message) : "";
    if (text.empty())
        text = Get(thing == FailedThing::Page ? terms.OnPage : terms.AfterAction);
    return {cause, terms.Title.empty() ? failed : Get(terms.Title), std::move(text)};
}

FailureText Explain(ErrorPtr const& error, FailedThing thing)
{
    std::optional<FailureText> named;
    for (auto const* const link : error ? error->GetErrorChain() : std::vector<Error const*>()) {
        auto explanation = ExplainAlone(*link, thing);
        // The first named text is only kept, as a later link may still know a cause. A chain of a
        // named error and an offline one gives Offline.
        if (explanation.Cause == Named)
            named = named ? named : explanation;
        else if (explanation.Cause != Unknown)
            return explanation;
    }
    // With neither a name nor a cause in the chain, the root error is explained. Null counts as an
    // empty error.
    return named ? *named : ExplainAlone(error ? error->GetRootError() : Error(), thing);
}

// Asks about an action, but a page would do as well: the thing changes the words and not the
// cause.
bool IsServerAtFault(ErrorPtr const& error)
{
    constexpr FailureCause causes[] = {TooOften, Unreadable, Server, NoAnswer, Offline};
    return std::ranges::find(causes, Explain(error, FailedThing::Action).Cause) != std::end(causes);
}

}

/*
 * Checks how a failure is turned into words for a golfer. A table pairs errors with the cause that
 * Explain must find and with a part of the words for a failed page and for a failed action. Each
 * row runs in English and in German, and a last check covers an error that has nothing but its own
 * message.
 */
#include "Lark/Texts/FailureText.h"

#include <doctest/doctest.h>

#include "Lark/Texts/Languages.h"

using namespace Lark;
using namespace Lark::Texts;

TEST_CASE("A golfer reads the true reason of a failure, and an error's own message only if there is none")
{
    // The message stands for technical text that must not reach a golfer; the loop below looks for
    // its SQL in the words shown.
    auto const answered = [](int status) { return Error::FromHttpStatus(status, "SQL error near SELECT"); };
    // Like answered, but with the server's own codes, which can give a more exact reason than the
    // status.
    auto const refused = [](int status, int code, int subCode) {
        return Error::Make("SQL error near SELECT", code, subCode, status);
    };
    struct Case {
        ErrorPtr Error;
        FailureCause Cause;
        std::string OnPage; // A part of the title and the text.
        std::string AfterAction;
    };
    using enum FailureCause;
    // The same status can lead to different causes. A bare 401 is SignedOut, a 401 with an HTML
    // body is Unreadable, and a 401 with code 1400 and sub code 1 is Named. Wrapped errors are
    // judged by what they wrap when the outer one says too little, as with UnknownError around a
    // 403, which gives Forbidden.
    Case const cases[] = {
        {Error::Network("Couldn't connect"), Offline, "No connection", "check your connection"},
        {Error::RequestConnectionTimedOut(), Offline, "No connection", "check your connection"},
        {Error::RequestTimedOut(), NoAnswer, "No answer", "check whether this worked"},
        {answered(400), NotUnderstood, "This couldn't be loaded", "check whether there is an update"},
        {answered(401), SignedOut, "You are signed out", "sign in again"},
        {answered(401)->SetMetadata("content_type", std::string("text/html")), Unreadable,
            "can't read our server's answer", "check whether this worked"}, // The login page of a hotel.
        {Error::InvalidSession(), SignedOut, "You are signed out", "sign in again"},
        {refused(401, 1400, 1), Named, "This couldn't be loaded", "sign in to your handicap account"},
        {answered(403), Forbidden, "aren't allowed to see", "aren't allowed to do"},
        {answered(404), Named, "It may have been deleted", "It may have been deleted"},
        {refused(404, 10001, -1), NotFound, "It may have been deleted", "It may have been deleted"},
        {answered(409), Changed, "This has been changed", "open it again"},
        {answered(429), TooOften, "wait a minute", "wait a minute"},
        {answered(503), Server, "Our server has a problem", "Something broke on our side"},
        {Error::Network("Unexpected token")->SetMetadata("response_type", std::string("Course")), Unreadable,
            "can't read our server's answer", "check whether this worked"},
        {refused(403, 1100, 1002), Named, "This conversation has been deleted", "This conversation has been deleted"},
        {refused(400, 400, 999999), Named, "Something is wrong with this game", "Something is wrong with this game"},
        {Error::AchievementFetchAchievements()->Wrap(Error::Network("")), Offline, "No connection",
            "check your connection"},
        {Error::UnknownError()->Wrap(answered(403)), Forbidden, "aren't allowed to see", "aren't allowed to do"},
        {nullptr, Unknown, "Something went wrong", "Something went wrong"},
    };
    for (std::string const language : {"en", "de"}) {
        REQUIRE(Languages::SetCurrent(language));
        for (auto const& [error, cause, onPage, afterAction] : cases) {
            // The last row has no error at all, so its pointer must not be followed here.
            auto const failure = error ? error->ToString() : "none";
            CAPTURE(failure);
            for (auto const thing : {FailedThing::Page, FailedThing::Action}) {
                auto const shown = Explain(error, thing);
                auto const words = shown.Title + ": " + shown.Text;
                CHECK(shown.Cause == cause);
                // An underscore would betray a term without a text, and a brace an argument that
                // was not filled in.
                CHECK(words.find_first_of("_{") == std::string::npos);
                CHECK(words.find("SQL") == std::string::npos);
                auto const& expected = thing == FailedThing::Page ? onPage : afterAction;
                // Both sides must agree: in English the expected part has to be there, and in
                // German it has to be missing, which shows that the words were translated.
                CHECK((words.find(expected) != std::string::npos) == (language == "en"));
            }
        }
    }
    Languages::Reset();
    // Code 77777 has no text, so the message itself is shown. The comparison ends before the tag
    // and leaves open how that appears.
    CHECK(Explain(Error::UnknownError()->Wrap(Error::Make("Ask the <b>starter</b>", 77777)), FailedThing::Action)
            .Text.starts_with("Ask the "));
}

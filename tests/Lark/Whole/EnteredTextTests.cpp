/*
 * Types into the app's text fields, leaves through the banner of a chat message, and checks what
 * is still there on the way back. Fields finds what can be typed into, Texts puts its contents
 * into one string, and the tests compare that string before and after. One test goes through the
 * routes and also opens each page anew; the other does the same for overlays above a course's
 * page.
 */
#include <regex>

#include "Device/Location.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Courses/Screens/Reviews/CourseWriteReviewOverlay.h"
#include "Lark/Handicaps/Screens/Linking/SGFLoginPopup.h"
#include "Lark/Shell/Navigation/Overlays.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Whole/Tour.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/Text/EditableText.h"

using namespace Lark;

namespace {

struct EnteredTextTest : Testing::Tour {
    // Set before the constructor's body runs, so the conversations must already be loaded once the
    // Tour base is built.
    std::string const ChatId = FindChat("Amina Yusuf");
    // Numbers the messages, so that LeaveByBanner taps the new banner and not an earlier message
    // with the same text.
    int Messages = 0;

    EnteredTextTest()
    {
        Phone<Device::SimulatedLocation>().SetPosition({.Latitude = 59.3, .Longitude = 18.1, .HorizontalAccuracy = 5});
    }

    static std::string FindChat(std::string const& title)
    {
        auto const& chats = Services::Need<Chat::ConversationManager>().Conversations();
        auto const found = std::ranges::find(chats, title, &Chat::Conversation::Title);
        REQUIRE(found != chats.end());
        return (*found)->Id;
    }

    // Of the newest overlay, or of the view when none is open. In their order.
    static std::vector<Handle<Stage::EditableText>> Fields()
    {
        auto const overlays = Shell::Overlays::FindOpen();
        auto const place =
            overlays.empty() ? Shell::RouteViewController::CurrentView()->GetNode() : overlays.back().Get();
        // Handles instead of pointers, because typing into one field can make the page remove
        // another.
        std::vector<Handle<Stage::EditableText>> fields;
        for (Handle<Stage::EditableText> const field : place->GetComponentsInChildren<Stage::EditableText>()) {
            if (field->IsActiveAndEnabled() && field->IsInteractable() && !field->IsReadOnly())
                fields.push_back(field);
        }
        return fields;
    }

    static std::string Texts()
    {
        // The brackets keep empty fields visible: "[17][]" is two fields, one of them empty, while
        // an empty string means that there are none.
        std::string texts;
        for (auto const& field : Fields())
            texts += "[" + field->Text() + "]";
        return texts;
    }

    void FillFields()
    {
        auto& input = GetScene().GetInput();
        for (auto const& field : Fields()) {
            // The field went away while an earlier one was being filled.
            if (!field)
                continue;
            field->Select();
            Step();
            input.Type("17");
            Step();
        }
        // Ends the editing of the last field, so that its text is taken over before anything is
        // compared.
        input.Select(nullptr);
        Settle();
    }

    void LeaveByBanner()
    {
        auto const text = "Tee time at ten? " + std::to_string(++Messages);
        Server.Send("amina.yusuf", "POST 3/conversation/" + ChatId + "/messages",
            R"({"Type":"text","Body":")" + text + R"("})");
        Tap(text);
        // The tap only counts once the conversation is open, as PressBack would otherwise leave
        // the page under test.
        REQUIRE(WaitUntil([&] { return OpenRoute() == "/conversation/" + ChatId; }));
        Settle();
    }
};

}

TEST_CASE_FIXTURE(
    EnteredTextTest, "What is typed on a page stays while a banner leads away from it, and is gone when it opens anew")
{
    // Pages that show what was typed even when they are opened anew.
    static std::regex const stored("/(usersettings|coursesetup|writepost|feedpost).*|/gamesetup/:mode"
                                   "|/conversation/:id(/settings)?|/conversations/create/group/settings");
    for (auto const& route : Routes) {
        REQUIRE(Prepare(route));
        CAPTURE(route.Path);
        REQUIRE(Shell::Router::Next(UriOf(route)));
        Settle();
        // Asked of the app after settling, since a route may lead on to another. This is where the
        // way back has to end.
        auto const uri = OpenRoute();
        bool const isPicker = !Shell::RouteViewController::CurrentView()->Properties.History; // The way back skips it.
        // Taken before typing, as a page may open with fields already filled.
        auto const former = Texts();
        FillFields();
        if (auto const typed = Texts(); !typed.empty() && !isPicker) {
            LeaveByBanner();
            PressBack();
            Settle();
            CHECK(OpenRoute() == uri);
            CHECK(Texts() == typed);

            Shell::Router::Default();
            Settle();
            // Prepared a second time, because the page is opened from the start again.
            REQUIRE(Prepare(route));
            REQUIRE(Shell::Router::Next(uri));
            Settle();
            // Exactly one of the two must hold. An ordinary page shows its former texts and isn't
            // in the pattern; a stored page is in it and must differ from them. A stored page that
            // forgot, or an ordinary one that remembered, makes both sides equal and fails.
            CHECK((Texts() == former) != std::regex_match(route.Path, stored));
        }
        Shell::Router::Default();
        Settle();
    }
}

TEST_CASE_FIXTURE(
    EnteredTextTest, "What is typed above a page stays with that page, and goes once there is no way back")
{
    Open("/courses/show/1001");
    Settle();
    // The test runs once for each subcase, each time with a different overlay above the same page.
    SUBCASE("A review")
    {
        Courses::CourseWriteReviewOverlay::Open("courseview", 1001, {}, 4);
        Tap("Continue");
        Tap("Skip");
        REQUIRE(WaitUntil([] { return !Fields().empty(); }));
        Settle();
    }
    SUBCASE("The login of a federation") { Handicaps::SGFLoginPopup::Open("main"); }
    Settle();
    FillFields();
    auto const typed = Texts();
    // Without a field that took the text, the comparisons below would hold for two empty strings.
    REQUIRE(typed.find("17") != typed.npos);
    LeaveByBanner();
    CHECK(Shell::Overlays::FindOpen().empty());
    PressBack();
    Settle();
    // The overlay was closed while the chat was open, so this shows that going back opens it again
    // with its text.
    CHECK(Texts() == typed);

    LeaveByBanner();
    // With the history gone, nothing can lead back to the covered page. Opening the same course
    // again must then give the bare page.
    Shell::Router::History().Clear(/*keepLatest=*/false);
    Open("/landingpage");
    Open("/courses/show/1001");
    Settle();
    CHECK(Shell::Overlays::FindOpen().empty());
}

/*
 * Sets up single widgets on the main menu and checks what they show. Show instantiates a template
 * below the current view and returns its component, which the test then fills through Setup. Where
 * a widget loads data, the server's answer is replaced or made to fail beforehand. Several tests
 * call Setup twice on one widget, so that anything left from the first call would be noticed.
 */
#include "Lark/GameSession/RoundTest.h"
#include "Lark/Play/Screens/MyGame/MyGameWidget.h"
#include "Lark/Play/Screens/Players/HcpRoundMarkerComponent.h"
#include "Lark/Play/Screens/Players/PlayerScoreComponent.h"
#include "Lark/Play/Screens/Rounds/RecentGamesWidget.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Play;

namespace {

struct WidgetTest : GameSession::RoundTest {
    // The main menu has to be settled first, because the widget is attached to the node of
    // whichever view is current at that moment.
    template<typename Widget>
    Widget& Show(std::string_view path)
    {
        Open("/mainmenu");
        Settle();
        return *Stage::Templates::Instantiate<Widget>(path, Shell::RouteViewController::CurrentView()->GetNode());
    }
};

}

TEST_CASE_FIXTURE(WidgetTest, "A marker is chosen from the group, or typed")
{
    Start(Game::GameFormat::StrokePlayIndividual, 3);
    auto& marker = Show<HcpRoundMarkerComponent>("UI/Play/Players/Marker");
    std::string accepted;
    // Names are appended, not overwritten, so the string also tells how often the event was
    // raised.
    auto const listener =
        marker.Accepted.Add([&](auto const& first, auto const& last) { accepted += first + "/" + last + ";"; });
    marker.Setup(*Current, Group(), /*minimumNameLength=*/1);
    CHECK(!Shows("Nora"));
    Tap("Guest 2");
    Tap("Confirm");
    Tap("Guest 2"); // Takes the choice back.
    // Nothing is chosen any more, so this confirmation must not raise the event, and the string
    // keeps its single entry.
    Tap("Confirm");
    CHECK(accepted == "Guest/2;");

    Tap("Guest 1");
    CHECK(FindNode("Chosen"));
    // Choosing Guest 1 has filled in the name, and typing adds to it, which gives 1x. An edited
    // name is no longer that player, so the mark on the choice goes.
    Type("Last name", "x");
    CHECK(!FindNode("Chosen"));
    Tap("Confirm");
    CHECK(accepted == "Guest/2;Guest/1x;");
}

TEST_CASE_FIXTURE(WidgetTest, "The months stand side by side with their trend, and a failure leaves zeros")
{
    auto& widget = Show<MyGameWidget>("UI/Play/MyGame/Widget");
    // The times are seconds: 7380 are 2 hours and 3 minutes, 450000 are 125 hours, which aren't
    // turned into days. The fall from the larger to the smaller makes the arrow point down.
    Server.Replace("GET stats/monthly", R"([{"Group":"01","TimePlayed":7380},{"Group":"00","TimePlayed":450000}])");
    widget.Setup(Me);
    CHECK(Sees("125:00"));
    CHECK(Shows("2:03"));
    CHECK(Shows("January"));
    CHECK(Shows("December"));
    CHECK(Shows("icon:arrow_downward"));

    Server.Fail("GET stats/monthly");
    // The widget still shows the first answer, so a failure has to overwrite the times and take
    // the arrow away.
    widget.Setup(Server.UserId("henrik.sandell"));
    Settle();
    CHECK(Shows("00:00"));
    CHECK(!Shows("icon:arrow_downward"));
}

TEST_CASE_FIXTURE(WidgetTest, "Recent rounds are three that have started, and none of a private profile")
{
    auto& widget = Show<RecentGamesWidget>("UI/Play/Rounds/Recent");
    // The round of 2999 hasn't started and is left out. Those without a start time count as
    // started, and of these four the last is one too many.
    Server.Replace("GET rounds", R"([{"RoundId":1,"Name":"Planned","StartTime":"2999-01-01T08:00:00+00:00"},
        {"RoundId":2,"Name":"First"},{"RoundId":3,"Name":"Second"},{"RoundId":4,"Name":"Third"},{"RoundId":5,"Name":"Fourth"}])");
    widget.Setup(Shell::SignedInUser(), /*isPublic=*/true, {});
    CHECK(Sees("Third"));
    CHECK(!Shows("Planned"));
    CHECK(!Shows("Fourth"));
    CHECK(FindNode("Thumbnail")->Parent()->Width() > 900);
    widget.Setup(Shell::SignedInUser(), /*isPublic=*/false, {});
    Settle();
    CHECK(!Shows("Played rounds"));
}

TEST_CASE_FIXTURE(WidgetTest, "A badge turns the standing of a match into an arrow")
{
    struct Case {
        char const* Score;
        char const* Text;
        bool IsUp = false;
        bool IsDown = false;
    };
    auto& badge = Show<PlayerScoreComponent>("UI/Play/Players/Score");
    // The first entry names its type because the element type can't be deduced from bare braces.
    // WD ends in a D as well but has no number before it, so it must stay as it is, without an
    // arrow.
    for (auto const& [score, text, isUp, isDown] :
        {Case{"3U", "3", true}, {"10D", "10", false, true}, {"+4", "+4"}, {"WD", "WD"}}) {
        CAPTURE(score);
        badge.Setup(score, /*customColor=*/{});
        Step();
        CHECK(badge.GetNode()->Find("Figure")->GetComponent<Stage::Label>()->Text() == text);
        CHECK(Shows("icon:arrow_upward") == isUp);
        CHECK(Shows("icon:arrow_downward") == isDown);
    }
    // Without a score the badge switches off its own node, so no empty frame remains.
    badge.Setup("", /*customColor=*/{});
    CHECK(!badge.GetNode()->IsSelfActive());
}

TEST_CASE_FIXTURE(WidgetTest, "The rounds button opens the golfer's own history")
{
    Open("/template/UI/Developers/SpecimenRounds");
    Tap("Played rounds");
    // The route is polled because the page needn't be open right after the tap.
    CHECK(WaitUntil([&] { return OpenRoute() == "/profile/" + std::to_string(Me) + "/playedrounds/all"; }));
}

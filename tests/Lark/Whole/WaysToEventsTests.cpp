// The screens of tournaments, team events, achievements and challenges, reached by tapping. The ways through the making
// of an event are in Tournaments/CreationTests.cpp.
#include "Lark/Tournaments/EventTest.h"

using namespace Lark;

namespace {

struct Way {
    std::vector<std::string_view> Taps; // From where the way before has ended: texts, and nodes after a '#'.
    char const* Route; // Its beginning.
};

struct WaysToEventsTest : Tournaments::EventTest {
    void ScrollToAndTap(std::string_view place)
    {
        bool const isNode = place.starts_with('#');
        place.remove_prefix(isNode ? 1 : 0);
        Settle();
        for (int drags = 0; drags < 8 && !(isNode ? FindNode(place) != nullptr : Shows(place)); ++drags) {
            Drag({540, 600}, {540, 1300}, /*frames=*/30);
            Settle();
        }
        if (isNode)
            TapNode(place);
        else
            Tap(place);
    }

    void Follow(std::vector<Way> const& ways)
    {
        for (auto const& way : ways) {
            INFO(std::string(way.Route));
            for (auto const tap : way.Taps)
                ScrollToAndTap(tap);
            REQUIRE(WaitUntil([&] { return OpenRoute().starts_with(way.Route); }));
        }
    }
};

}

TEST_CASE_FIXTURE(WaysToEventsTest, "Taps lead to every screen of a tournament and of a team event")
{
    MakeTournament(Setup::GameFormat::StrokePlayBetterBall, /*playerCount=*/2);
    Open("/multiround/landingpage");
    Follow({
        {{"#Teams"}, "/multiround/teammanagement"},
        {{"Shuffle teams", "#BackButton", "Round 1", "#Groupings"}, "/multiround/groupmanagement/teams"},
        {{"#BackButton", "#OpenGame"}, "/multiround/selectgroup/"},
    });

    Open("/multiround/landingpage/" + std::to_string(IdOf("Order of Merit")));
    Follow({
        {{"icon:edit_note"}, "/multiround/description"},
        {{"Done", "#Formats"}, "/multiround/gameformat/overview"},
        {{"#PrimaryCard/EditButton"}, "/multiround/gameformat/settings/primary/"},
        {{"#BackButton", "#SideCard/NoSideGame"}, "/multiround/gameformat/selection/side"},
        {{"#BackButton", "#DoneButton", "#Players"}, "/multiround/playerpool/"},
        {{"icon:tune"}, "/multiround/poolsettings"},
        {{"Done", "Add players"}, "/multiround/addplayers"},
        {{"Add temporary player"}, "/multiround/addtemp/"},
        {{"#BackButton", "icon:close", "#BackButton", "Round 2"}, "/multiround/roundstatus/"},
        {{"#ViewGroups"}, "/multiround/groupslist"},
        {{"#BackButton", "#Groupings"}, "/multiround/groupmanagement/individual"},
        {{"#BackButton", "#EditRound"}, "/multiround/roundmanagement/"},
        {{"#BackButton", "#Course"}, "/courses/show/"},
        {{"#BackButton", "#ViewTournament"}, "/multiround/landingpage"},
    });

    Open("/rvb/landingpage/" + std::to_string(IdOf("Friends' Cup")));
    Follow({
        {{"icon:edit_note"}, "/rvb/description"},
        {{"Done", "#Players"}, "/rvb/playerpool"},
        {{"Add players"}, "/rvb/addplayers"},
        {{"icon:close", "#BackButton", "#Teams"}, "/rvb/superteams"},
        {{"Done", "Round 2"}, "/rvb/round/"},
        {{"#ViewGroups"}, "/rvb/groupslist"},
        {{"#BackButton", "#Groupings"}, "/rvb/groupmanagement"},
        {{"#BackButton", "#EditRound"}, "/rvb/roundmanagement/"},
        {{"#BackButton", "#ViewTournament"}, "/rvb/landingpage/"},
    });
}

TEST_CASE_FIXTURE(WaysToEventsTest, "Taps lead from the home page to every screen of achievements and challenges")
{
    Follow({
        {{"#AllChallenges"}, "/challenges/list/true"},
        {{"#BackButton", "#AllAchievements"}, "/achievements/"},
        {{"Rounds played"}, "/achievementinfo/"},
        {{"#Share"}, "/achievementshare/"},
    });
    Open("/landingpage");
    Follow({
        {{"#Challenges"}, "/challenges"},
        {{"Ended (1)", "The grand tour"}, "/challenges/details/"},
        {{"icon:info"}, "/challenges/info/"},
    });
}

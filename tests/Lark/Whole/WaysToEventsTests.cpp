// The screens of tournaments, team events, achievements and challenges, reached by tapping. The ways through the making
// of an event are in Tournaments/CreationTests.cpp.
#include "Lark/Tournaments/EventTest.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Lark/Whole/Ways.h"

using namespace Lark;
using Tournaments::EventTest;

// Taps through the screens of tournaments and team events, first as the organiser and then as a
// player, with challenges and achievements in between. The organiser's ways begin on a newly made
// tournament, which is the current game and is therefore opened without an id; the ones after them
// name the seeded tournament and event by id. Finally the player joins by code, at a time when the
// second round can only be watched. The steps share one app and one clock, so they can't be
// reordered freely.
TEST_CASE_FIXTURE(EventTest, "Taps lead to every screen of tournaments, team events, achievements and challenges")
{
    auto const tournament = "/multiround/landingpage/" + std::to_string(IdOf("Order of Merit"));
    auto const event = "/rvb/landingpage/" + std::to_string(IdOf("Friends' Cup"));
    // Read while the organiser is signed in, and used at the very end by the player.
    std::pair<std::string, std::string> const codes[] = {
        {LoadEvent("Friends' Cup")->GameCode, "/rvb"}, {Load("Order of Merit")->GameCode, "/multiround"}};
    // Must come directly before the ways, as the first of them opens "/multiround/landingpage" for
    // whatever tournament is current. The teams are drawn here so that the team pages have
    // something to show.
    Tournaments::UserTournamentUtils::RandomizeTeams(
        MakeTournament(Game::GameFormat::StrokePlayBetterBall, /*playerCount=*/2));
    Follow(*this,
        {
            {"/multiround/landingpage", {"#Formats"}, "/multiround/gameformat/overview"},
            {"", {"#PrimaryCard/EditButton"}, "/multiround/gameformat/settings/primary/.*"},
            {"back", {"#SideCard/NoSideGame"}, "/multiround/gameformat/selection/side"},
            {"back", {"#DoneButton", "#Teams"}, "/multiround/teammanagement"},
            {"", {"#BackButton", "Round 1", "#Groupings"}, "/multiround/groupmanagement/teams"},

            {tournament, {"icon:edit_note"}, "/multiround/description"},
            {"", {"Done", "#Players"}, "/multiround/playerpool/.*"},
            {"", {"icon:tune"}, "/multiround/poolsettings"},
            {"", {"Done", "Add players"}, "/multiround/addplayers"},
            {"", {"Add temporary player"}, "/multiround/addtemp/.*"},
            {"/multiround/landingpage", {"Round 2"}, "/multiround/roundstatus/.*"},
            {"", {"#Groupings"}, "/multiround/groupmanagement/individual"},
            {"back", {"#EditRound"}, "/multiround/roundmanagement/.*"},
            {"back", {"#Course"}, "/courses/show/.*"},

            {event, {"#Describe"}, "/rvb/description"},
            {"", {"Done", "#Players"}, "/rvb/playerpool"},
            {"", {"Add players"}, "/rvb/addplayers"},
            {"back", {"#BackButton", "#Teams"}, "/rvb/superteams"},
            {"", {"Done", "Round 2"}, "/rvb/round/.*"},
            {"", {"#Groupings"}, "/rvb/groupmanagement"},
            {"back", {"#EditRound"}, "/rvb/roundmanagement/.*"},

            {"/landingpage", {"#AllChallenges", "Close"}, "/challenges/list/true"}, // One has just been completed.
            {"", {"Ended (1)", "The grand tour"}, "/challenges/details/.*"},
            {"", {"icon:info"}, "/challenges/info/.*"},
            {"/landingpage", {"#AllAchievements"}, "/achievements/.*"},
            {"", {"Rounds in a year"}, "/achievementinfo/.*"},
            {"", {"#Share"}, "/achievementshare/.*"},
        });

    SignOut();
    // The ways below use the same two landing pages but reach the groups through a button for
    // viewing them, not through the organiser's groupings.
    SignIn("henrik.sandell"); // A player has other ways than the organiser.
    Follow(*this,
        {
            {tournament, {"Round 2", "#ViewGroups"}, "/multiround/groupslist"},
            {"back", {"#ViewTournament"}, "/multiround/landingpage"},
            {event, {"Round 2", "#ViewGroups"}, "/rvb/groupslist"},
            {"back", {"#ViewTournament"}, "/rvb/landingpage/.*"},
        });
    // A second round can only be watched before its day, and once it is forgotten: one is in 8 days, the other in 10.
    AdvanceClock(TimeSpan::FromDays(7));
    // The clock stands at day 9 in the first pass and at day 11 in the second, so each comes one
    // day after one of the two rounds.
    for (auto const& [code, kind] : codes) {
        AdvanceClock(TimeSpan::FromDays(2));
        Open("/joingame");
        // The tap puts the cursor into the field that the typed code goes to.
        TapNode("Code/Field");
        Type(code);
        // The pattern starts with the kind that belongs to the code, so a code that opened the
        // wrong sort of event would fail.
        Follow(*this, {{"", {"#Join"}, kind + "/selectround/.*"}, {"", {"Round 2"}, kind + "/selectgroup/.*"}});
    }
}

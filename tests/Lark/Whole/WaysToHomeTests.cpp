/*
 * Taps from the home page through notifications, profiles, the main menu and the pages of the
 * settings, and finally logs out. Many ways start with "back", which makes one menu the starting
 * point for several entries in a row.
 */
#include "Lark/Whole/Ways.h"

using namespace Lark;

TEST_CASE_FIXTURE(
    Testing::AppTest, "Taps lead from the home page to the menus, the profiles and every page of the settings")
{
    // The first way has no route to start from and goes on from the page that signing in leads to.
    SignIn();
    // Logging out stays at the end, as the ways before it need the golfer. "Play golf" may end on
    // either of two routes, and the pattern accepts both.
    Testing::Follow(*this,
        {
            {"", {"#NotificationsButton"}, "/notifications"},
            {"", {"#Card/Sender"}, "/profile/\\d+"},
            {"/landingpage", {"#ProfileCard/Profile"}, "/ownprofile"},
            {"", {"#Rounds"}, "/profile/\\d+/playedrounds/all"},
            {"back", {"#Friends"}, "/profile/\\d+/community/full/friends"},
            {"back", {"Edit profile", "icon:settings"}, "/usersettings/landingpage"},
            {"/landingpage", {"#ProfileCard/Friends"}, "/profile/\\d+/community/full/friends"},
            {"back", {"#SearchButton"}, "/findusers"},
            {"back", {"#MainBottomBar/MainMenu"}, "/mainmenu"},
            {"", {"My profile"}, "/ownprofile"},
            {"back", {"Find golfers"}, "/findusers"},
            {"back", {"Courses"}, "/courses"},
            {"/mainmenu", {"Settings"}, "/usersettings/landingpage"},
            {"", {"Personal information"}, "/usersettings/personalinformation"},
            {"back", {"What to count"}, "/settings/roundid/statistic"},
            {"back", {"Notifications"}, "/usersettings/notifications"},
            {"back", {"Privacy"}, "/privacy"},
            {"back", {"Blocked accounts"}, "/blockedaccounts"},
            {"back", {"Write to us"}, "/quenlow"},
            {"back", {"Account"}, "/usersettings/account"},
            {"", {"Change password"}, "/changepassword"},
            {"/mainmenu", {"#MainBottomBar/Home", "Play golf"}, "/playgolfmenu|/openrounds"},
            {"/mainmenu", {"#LogoutButton"}, "/main"},
        });
}

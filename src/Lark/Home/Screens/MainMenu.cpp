/*
 * Runs the main menu page: each opening tidies the cards and their rows, tries the advertisement
 * button and returns to the top. The click handlers only pass on to logging out, support, rules
 * and invitations.
 */
#include "Lark/Home/Screens/MainMenu.h"

#include "Lark/Shell/LogOut.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Social/Screens/Invites/InviteFriendsOverlay.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Home {

void MainMenu::OnOpen(Shell::ViewContext const& /*context*/, bool /*isPrevious*/)
{
    ArrangeRows();
    _adButton->TryShow();
    // Stopped first, so that a scroll still under way doesn't carry the page off the top again.
    _scrollRect->StopMovement();
    _scrollRect->SetVerticalPosition(1);
}

// Rows may be hidden: a line parts those that show, and a card without any goes too.
void MainMenu::ArrangeRows()
{
    for (auto const& card : _cards) {
        bool isEmpty = true;
        for (auto const& row : card->Find("Content")->Children()) {
            // Asks for the row's own state: rows of a card hidden last time are inactive in the
            // hierarchy, and the card could never come back.
            if (!row->IsSelfActive())
                continue;
            // The first row that shows has no line. With A hidden, B loses its line and C keeps
            // one.
            if (auto const line = row->Find("Line"))
                line->SetActive(!isEmpty);
            isEmpty = false;
        }
        card->SetActive(!isEmpty);
    }
}

Task<> MainMenu::OnClick_Logout() { return Shell::LogOut(); }

void MainMenu::OnClick_OpenSupport() { Shell::Support::OpenSupport(); }

void MainMenu::OnClick_InviteFriends() { Social::InviteFriendsOverlay::Open(); }

void MainMenu::OnClick_Rules() { Shell::Support::OpenRules(); }

MemberTable const& MainMenu::Members()
{
    static auto const table = MemberTable::Of<MainMenu, ViewBase>({
        Field<&MainMenu::_scrollRect>(),
        Field<&MainMenu::_cards>(),
        Field<&MainMenu::_adButton>(),
        Handler<&MainMenu::OnClick_Logout>(),
        Handler<&MainMenu::OnClick_OpenSupport>(),
        Handler<&MainMenu::OnClick_Rules>(),
        Handler<&MainMenu::OnClick_InviteFriends>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<MainMenu>("MainMenu");

}

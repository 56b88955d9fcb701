/*
 * Turns a menu of accounts into a task that yields the chosen user. The function returns at once;
 * the callbacks of the menu hold copies of the task source and complete it later.
 */
#include "Lark/Account/Screens/SignIn/IdentityChooser.h"

#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Account {

Task<std::string> ChooseIdentity(std::vector<Api::Identity> identities)
{
    TaskSource<std::string> const answer;
    std::vector<Controls::ButtonListButtonConfig> rows;
    for (auto const& identity : identities) {
        // An identity without an email gets no row, as there would be nothing to show on it.
        if (!identity.Email.empty())
            rows.push_back({.Term = identity.Email,
                .Sprite = "person",
                .OnClickCallback = [answer, user = identity.User](bool) { answer.SetValue(user); }});
    }
    auto const menu = Controls::BottomMenuOverlay::Open(
        Texts::ScriptLocalization::Get("ChooseIdentity"), /*showCloseButton=*/true, rows);
    menu->AddOnCloseCallback([answer] { answer.SetValue(std::string()); });
    return answer.GetTask();
}

}

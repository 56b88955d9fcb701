/*
 * Turns the stored test accounts into buttons that sign in with one tap. LoadTesters reads the
 * accounts and gives them their shared password, and Setup then hands a button one of them
 * together with the menu it belongs to. A tap passes the stored account and password to that
 * menu's RebootAs, so the button itself does no signing in.
 */
#include "Lark/Developers/Screens/LoginAsButton.h"

#include <utility>

#include "Core/Json.h"
#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Stage/Resources.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Developers {

using namespace Stage;

std::vector<LoginAsButton::Tester> LoginAsButton::LoadTesters()
{
    // Both files are looked up under World/, so "testers.json" becomes "World/testers.json".
    auto const read = [](std::string const& name) { return Resources::Read(Resources::Find("World/" + name)); };
    auto testers = Json::Read<std::vector<Tester>>(read("testers.json")).Default({});
    // Only the Password of this record is used: it overwrites whatever the list held for a tester.
    auto const world = Json::Read<Tester>(read("world.json")).Default({});
    for (auto& tester : testers)
        tester.Password = world.Password;
    return testers;
}

void LoginAsButton::Setup(CheatMenu& menu, Tester tester)
{
    _cheatMenu = &menu;
    _tester = std::move(tester);
    _nameText->SetText(_tester.Name);
    _caseText->SetText(_tester.Case);
}

void LoginAsButton::OnClick()
{
    // Empty until Setup has run; a tap before that does nothing.
    if (_cheatMenu)
        TaskUtils::Forget(_cheatMenu->RebootAs(_tester.Account, _tester.Password));
}

MemberTable const& LoginAsButton::Tester::Members()
{
    static auto const table = MemberTable::Of<Tester>({
        Field<&Tester::Name>(),
        Field<&Tester::Account>(),
        Field<&Tester::Case>(),
        Field<&Tester::Password>(),
    });
    return table;
}

MemberTable const& LoginAsButton::Members()
{
    static auto const table = MemberTable::Of<LoginAsButton>({
        Field<&LoginAsButton::_nameText>(),
        Field<&LoginAsButton::_caseText>(),
        Handler<&LoginAsButton::OnClick>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<LoginAsButton>("LoginAsButton");

}

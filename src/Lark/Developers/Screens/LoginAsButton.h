#pragma once

#include <string>
#include <vector>

#include "Core/Record.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Developers {

class CheatMenu;

// Signs in to one of the local server's test accounts, listed in resources/World/testers.json.
class LoginAsButton final : public Stage::Component {
public:
    struct Tester {
        std::string Name;
        std::string Account;
        std::string Case;
        std::string Password; // All test accounts share one password.

        static MemberTable const& Members();
    };
    static std::vector<Tester> LoadTesters();

    void Setup(CheatMenu& menu, Tester tester);

    static MemberTable const& Members();

private:
    void OnClick();

    Handle<Stage::Label> _nameText;
    Handle<Stage::Label> _caseText;
    Handle<CheatMenu> _cheatMenu;
    Tester _tester;
};

}

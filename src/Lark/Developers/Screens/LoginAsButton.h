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

// Signs in as a golfer that the local server has for a special case. Who they are stands in resources/World/testers.json.
class LoginAsButton final : public Stage::Component {
public:
    struct Tester {
        std::string Name;
        std::string Account;
        std::string Case;
        std::string Password; // All have that of the server's world.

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

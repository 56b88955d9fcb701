#pragma once

#include "Stage/Component.h"

namespace Lark::Tournaments {

// Explains tournaments, and leads on to making one.
class MultiroundFeatureOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    static void Open();

private:
    void CreateUserTournament();
    void Close();
};

}

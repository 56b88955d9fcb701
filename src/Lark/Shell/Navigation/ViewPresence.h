#pragma once

#include <string>
#include <string_view>

#include "Stage/Component.h"

namespace Lark::Shell {

// Whether a route leads to a screen.
bool HasView(std::string_view route);

// Hides its node unless there is a screen for its route.
class NeedsView : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    std::string _route;
};

}

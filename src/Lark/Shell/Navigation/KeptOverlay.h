#pragma once

#include <string>

#include "Core/Event.h"
#include "Stage/Component.h"

namespace Lark::Shell {

// On the root of an overlay into which something is typed, or whose buttons act on the round of its page: a link or a
// banner doesn't close it, but sets it aside until the golfer comes back to that page. Once there is no way back, it
// closes as by the back key.
class KeptOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetAside(std::string page, int depth); // The page's route, and its place in the history.

private:
    void OnNavigated(std::string const& route, bool isPrevious);

    std::string _page;
    int _depth = 0;
    Subscription _navigation; // While it is set aside.
};

}

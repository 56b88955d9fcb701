#pragma once

#include <functional>

#include "Stage/Component.h"

namespace Lark::Stage {

class ScrollView;

}

namespace Lark::Home {

// The tour of the home page after a registration: the nodes Friends, FriendsOnCourse and PlayButton.
class LandingPageOnboarding final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Show(std::function<void()> onClose);
    bool IsFinished() const { return _isFinished; }

private:
    Handle<Stage::ScrollView> _scrollRect;
    int _startDelay = 850; // Milliseconds.
    bool _isFinished = false;
};

}

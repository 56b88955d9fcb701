#pragma once

#include <functional>
#include <string_view>

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {
class SlideAnimationComponent;
}

namespace Lark::Tournaments {

// Greets the organiser of a tournament or an event that has no round yet, and offers to add the first.
class TournamentCreatedOverlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    // Does nothing while one is open.
    static void Open(std::string_view templatePath, std::function<void()> addFirstRound);
    static void CloseIfOpen();

private:
    void OnDisable() override { s_open = {}; }
    Task<> SlideIn();
    Task<> OnClick_Ok();

    Handle<Controls::SlideAnimationComponent> _slideAnimation;
    float _openDelay = 0.5f;
    float _closeDelay = 0.5f;

    std::function<void()> _addFirstRound;
    Stage::LatestLoad _delay{this};
    static inline Handle<TournamentCreatedOverlay> s_open;
};

}

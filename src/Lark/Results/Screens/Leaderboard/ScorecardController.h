#pragma once

#include "Core/Event.h"
#include "Stage/Component.h"

#include <functional>

namespace Lark::Controls {

class DropMenuComponent;

}

namespace Lark::Results {

// Opens and closes the card below a row of the leaderboard. A card is only filled while it is open.
class ScorecardController final : public Stage::Component {
public:
    struct Card {
        bool IsOpen = false;
        std::function<void()> Fill;
        std::function<void(bool isOpen, float cardHeight)> OnToggled; // By the golfer.
    };

    static MemberTable const& Members();
    void Init(Card card); // Without an animation.

protected:
    void OnCreate() override;

private:
    void OnClick_ToggleScorecard();
    void Fill();

    Handle<Controls::DropMenuComponent> _dropMenu;
    Handle<Stage::Node> _scorecardElement;
    Card _card;
    Subscriptions _subscriptions;
};

}

#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <cstdint>

namespace Lark::Controls {
class FloatDrivenToastMessage;
class ListElementSidewaysSwipeComponent;
class SlideAnimationComponent;
}

namespace Lark::Results {
struct LegacyRoundObject;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Play {

// The strip on top of the main bar that leads back into a minimised round. The round is remembered until it is over for
// the golfer, who may also reopen it, swipe the strip away, or sign out.
class MinimizedGameWidget final : public Stage::Component, public IRefreshable {
public:
    static MemberTable const& Members();

    static Task<> MinimizeGame(); // Leaves the current game for the home page, where this leads back into it.
    static void RefreshSavedGame(); // Remembers the current game. Call it before leaving the game.

    void Refresh() override; // The bar calls it for each view.

private:
    void OnCreate() override;
    Task<> RefreshSoon();
    Task<> TryOpen();
    void Open(Results::LegacyRoundObject const& round);
    void ResetWidget(bool animate);
    void ShowStrip(bool isShown);
    void OnSlidOut() { ShowStrip(_gameId != 0); }
    Task<> OnClick_OpenGame();
    void OnClick_HideGame();

    Handle<Stage::Node> _strip;
    Handle<Controls::SlideAnimationComponent> _slider;
    Handle<Controls::ListElementSidewaysSwipeComponent> _deleteButton;
    Handle<Stage::Label> _gameName;
    Handle<Stage::Label> _info;
    Handle<Controls::FloatDrivenToastMessage> _toastMessage;
    int64_t _roundId = 0; // Shown, or being loaded.
    int64_t _gameId = 0; // Shown.
    bool _isOutdated = false; // The round may be over by now.
    Subscription _eventRemoved;
    Subscription _roundChanged;
    Stage::LatestLoad _load{this, Stage::LatestLoad::Until::Released};
    Stage::LatestLoad _pause{this};
};

}

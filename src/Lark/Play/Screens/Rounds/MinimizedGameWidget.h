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

namespace Lark::Stage {
class Label;
}

namespace Lark::Play {

// The strip on top of the main bar that leads back into a minimised game. The game is remembered until the golfer has
// reopened it or swiped the strip away, or has signed out.
class MinimizedGameWidget final : public Stage::Component, public IRefreshable {
public:
    static MemberTable const& Members();

    static Task<> MinimizeGame(); // Leaves the current game for the home page, where this leads back into it.
    static void RefreshSavedGame(); // Remembers the current game. Call it before leaving the game.

    void Refresh() override; // The bar calls it for each view.

private:
    Task<> TryOpen();
    void Open(std::string const& gameName);
    void ResetWidget(bool animate);
    void ShowStrip(bool isShown);
    void OnSlidOut() { ShowStrip(_gameId != 0); }
    Task<> OnClick_OpenGame();
    void OnClick_HideGame();

    Handle<Stage::Node> _strip;
    Handle<Controls::SlideAnimationComponent> _slider;
    Handle<Controls::ListElementSidewaysSwipeComponent> _deleteButton;
    Handle<Stage::Label> _gameName;
    Handle<Controls::FloatDrivenToastMessage> _toastMessage;
    int64_t _roundId = 0; // Shown, or being loaded.
    int64_t _gameId = 0; // Shown.
    Subscription _eventRemoved;
    Stage::LatestLoad _load{this, Stage::LatestLoad::Until::Released};
};

}

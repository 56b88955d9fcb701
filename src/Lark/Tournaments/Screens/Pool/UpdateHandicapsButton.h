/*
 * Declares a row with a button for an asynchronous refresh and an info text that a tap shows or
 * hides.
 */
#pragma once

#include <functional>

#include "Core/Error.h"
#include "Core/Task.h"
#include "Lark/Game/Model/EventBase.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Button;
class Label;

}

namespace Lark::Tournaments {

// Fetches the handicaps of all players of an event again: UI/Tournaments/Pool/UpdateHandicaps.
class UpdateHandicapsButton final : public Stage::Component {
public:
    using Refresh = std::function<Task<ErrorPtr>()>;

    static MemberTable const& Members();

    // Has to come before the first tap, as it brings the function to run. It may be called again
    // on the same row, and closes the info each time.
    void Setup(Game::EventBase const& game, Refresh refresh);
    void ClearInfoUI();

private:
    Task<> OnClick_UpdateHandicaps();
    void OnClick_ToggleInfo();
    void StartLoadingAnimation();
    void Rotate(float rotation, bool isComplete);

    Handle<Stage::Node> _infoElement;
    Handle<Stage::Label> _lastUpdatedText;
    Handle<Stage::Node> _updateIconTransform;
    Handle<Stage::Button> _updateHandicapsButton;
    float _animationLength = 0.4f; // Seconds.
    float _animationRotation = 360;

    // Empty until Setup, and calling an empty std::function throws.
    Refresh _refresh;
};

}

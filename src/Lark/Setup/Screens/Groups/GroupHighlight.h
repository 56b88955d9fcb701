#pragma once

#include <optional>

#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Setup {

// Beside the button of a group's card: the colour of the chosen card, which spreads from where it was tapped.
class GroupHighlight final : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    void Show(bool isSelected);

private:
    void OnPointerClick(Stage::PointerEvent& event) override;

    Handle<Stage::Node> _selectFX; // A disc that covers the card from any point of it.
    float _selectFXSpeed = 0.4f; // Seconds.

    // Of all cards, because the list may give the chosen group another one.
    static inline std::optional<Stage::Vec2> _lastTap;
};

}

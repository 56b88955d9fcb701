#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

// Keeps its node's lower edge above the on-screen keyboard. On a node with a ScrollView it also scrolls the focused
// field into view.
class KeyboardScroller : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    void FitAboveKeyboard();
    void Reveal(Stage::Node const* field);

    float _margin = 72; // Kept free above and below the field, for its message.

    float _keyboardHeight = 0;
    float _restingBottom = 0;
    Handle<Stage::Node> _revealed;
    Stage::TweenSlot _movement;
};

}

#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

// Lets its node end above the on-screen keyboard. Beside a ScrollView it also keeps the field that is being edited in
// sight.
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

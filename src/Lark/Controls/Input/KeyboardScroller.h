#pragma once

#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

// Keeps its node's lower edge above the on-screen keyboard. A node of fixed height rises as far as the selected field
// needs. On a node with a ScrollView it also scrolls that field into view, and then the line that is being typed.
class KeyboardScroller : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetRestingBottom(float bottom); // Where its node ends without a keyboard, above the page's lower edge.

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    bool HasFixedHeight() const { return GetNode()->AnchorMin().Y == GetNode()->AnchorMax().Y; }
    void FitAboveKeyboard();
    void Rise(Stage::Node const* field);
    void Reveal(Stage::Rect const& place);

    float _margin = 72; // Kept free above and below the field, for its message.

    float _keyboardHeight = 0;
    float _restingBottom = 0;
    float _rise = 0;
    Handle<Stage::Node> _revealed;
    float _caretY = 0; // In the field.
    float _contentHeight = 0;
    Stage::TweenSlot _movement;
};

}

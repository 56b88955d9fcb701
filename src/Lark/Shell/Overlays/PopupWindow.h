#pragma once

#include <functional>

#include "Stage/Component.h"

namespace Lark::Stage {

class Button;
class Input;

}

namespace Lark::Shell {

// A popup of which only one is open at a time: the next one replaces it.
class PopupWindow : public Stage::Component {
public:
    // The one that was open until now goes back to the pool without an answer.
    static void SetCurrentPopup(PopupWindow* current);
    static PopupWindow* CurrentPopup() { return _openPopup.Get(); }
    // An on-screen keyboard would cover the buttons.
    static void CloseKeyboard(Stage::Input& input);
    // On a keyboard the return key presses the only button of a message, unless somebody is typing.
    static void AnswerByReturn(Stage::Button* button);

protected:
    void OnDisable() override;

    void SetReceiver(std::function<void(bool)> onClick);
    // Delivers the answer. False if there is nothing left to close: it was already answered, or the callback has reused
    // the popup.
    bool Answer(bool isConfirmed);

private:
    std::function<void(bool)> _onClick;
    int _openings = 0;
    bool _isAnswered = false;

    static inline Handle<PopupWindow> _openPopup;
};

}

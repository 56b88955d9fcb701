#pragma once

#include <string>

#include "Stage/Component.h"

namespace Lark::Stage {

class EditableText;
class Label;

}

namespace Lark::Controls {

// Limits and counts what is typed into the field on its node. An emoji is one character.
class EmojiTextLengthLimiter : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnTextChanged(std::string text);
    void ResetCounter();
    void ShowCount(std::string const& text);

    int _characterLimit = 0; // Below 1 there is none.
    Handle<Stage::Label> _charLimitText;
    std::string _cachedText; // The last one that was short enough.
};

}

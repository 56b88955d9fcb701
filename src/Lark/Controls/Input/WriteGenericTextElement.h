#pragma once

#include <string>
#include <vector>

#include "Core/Task.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class InputField;
class ScrollView;
enum class EndEditReason;

}

namespace Lark::Controls {

// A box for comments and messages. While the user is typing it blocks touches on the rest of the screen. See
// resources/Controls/WritingBox.xml.
class WriteGenericTextElement : public Stage::Component {
public:
    static MemberTable const& Members();

    void OnClick_EndEdit();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnSelect(bool isSelected);
    void OnTextChanged(std::string text);
    void OnEndEdit(std::string text, Stage::EndEditReason reason);
    void Shield(bool isWriting);
    Task<> EndShield();
    void FitEmptyField();

    Handle<Stage::InputField> _inputField;
    Handle<Stage::Node> _outline; // Shown while the user is typing.
    Handle<Stage::Node> _inputBlocker;
    std::vector<Handle<Stage::ScrollView>> _disableWhileActive; // Lists that can't be scrolled meanwhile.
    int _inputBlockExitDelayInMs = 240;
    Handle<Stage::Node> _inputRect; // Defaults to that of the field.
};

}

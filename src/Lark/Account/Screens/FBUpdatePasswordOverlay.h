#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Account/Screens/PasswordOverlay.h"
#include "Lark/Api/Model/UserObject.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {

class InputFieldWrapper;

}

namespace Lark::Stage {

class Button;
class Label;
enum class EndEditReason;

}

namespace Lark::Account {

// Lets the golfer of a legacy account, which has no password, choose one. Shown once.
class FBUpdatePasswordOverlay final : public PasswordOverlay {
public:
    // Whether it is open. Opens it for a golfer who needs it and hasn't seen it yet.
    static bool TryOpen(Api::UserObjectPtr const& user);

    Task<> OnClick_UpdatePassword();

    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _isOpen = false; }

private:
    Task<> UpdatePassword(std::string password);
    void CheckPasswordMatch();
    void OnPasswordRepeated(std::string text, Stage::EndEditReason reason);

    Handle<Stage::Label> _text;
    Handle<Controls::InputFieldWrapper> _newPassword;
    Handle<Controls::InputFieldWrapper> _confirmPassword;
    Handle<Stage::Button> _continueButton;
    Handle<Stage::Node> _form;
    Handle<Stage::Node> _done; // Replaces the form after success.
    int _closeDelay = 2000; // Milliseconds.

    static inline bool _isOpen = false;
    Stage::LatestLoad _update{this, Stage::LatestLoad::Until::Released};
};

}

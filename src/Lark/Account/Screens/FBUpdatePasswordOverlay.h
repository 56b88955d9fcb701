#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Account/Screens/PasswordOverlay.h"
#include "Lark/Api/Model/UserObject.h"

namespace Lark::Controls {

class InputFieldWrapper;

}

namespace Lark::Stage {

class Label;
enum class EndEditReason;

}

namespace Lark::Account {

// Lets somebody who came through another service choose a password. Until then it returns at each sign-in.
class FBUpdatePasswordOverlay final : public PasswordOverlay {
public:
    // Whether the user has no password yet. Then it is open.
    static bool TryOpen(Api::UserObjectPtr const& user);

    void OnClick_UpdatePassword();

    static MemberTable const& Members();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { s_isOpen = false; }

private:
    Task<> UpdatePassword(std::string password);
    void CheckPasswordMatch();
    void OnPasswordRepeated(std::string text, Stage::EndEditReason reason);

    Handle<Stage::Label> _text;
    Handle<Controls::InputFieldWrapper> _newPassword;
    Handle<Controls::InputFieldWrapper> _confirmPassword;
    Handle<Stage::Node> _form;
    Handle<Stage::Node> _done; // In the form's place once it has worked.
    int _closeDelay = 2000; // Milliseconds.

    static inline bool s_isOpen = false;
};

}

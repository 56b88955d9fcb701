#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Handicaps/Screens/Linking/LoginSheet.h"

namespace Lark::Handicaps {

class SGFLoginPartValidator;

// The login of the Swedish federation, with a golf id in two fields and a password.
class SGFLoginPopup final : public LoginSheet {
public:
    static MemberTable const& Members();

    static void Open(std::string const& fromView);

private:
    void Reset() override;
    Task<> OnClick_Login();

    Handle<SGFLoginPartValidator> _userNamePrefix;
    Handle<SGFLoginPartValidator> _userNameSuffix;
};

}

#pragma once

#include <string>

#include "Core/Task.h"
#include "Lark/Handicaps/Screens/Linking/LoginSheet.h"

namespace Lark::Controls {
class InputFieldWrapper;
}

namespace Lark::Handicaps {

// The login of the Finnish federation, with a golfer id and a password.
class FGULoginPopup final : public LoginSheet {
public:
    static MemberTable const& Members();

    static void Open(std::string const& fromView);

private:
    void Reset() override;
    Task<> OnClick_GolfIDLogin();

    Handle<Controls::InputFieldWrapper> _userName;
};

}

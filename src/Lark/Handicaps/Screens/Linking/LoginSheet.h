#pragma once

#include <string>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Lark/Handicaps/Model/AuthTokens.h"
#include "Lark/Handicaps/Screens/HandicapSheet.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {
class InputFieldWrapper;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// A sheet that signs in at a federation with a member's id and password. It never asks before it takes the membership
// from another user.
class LoginSheet : public HandicapSheet {
public:
    static MemberTable const& Members();

protected:
    void Setup(std::string const& fromView);
    void OnClosed() override { Reset(); }
    virtual void Reset(); // Empties the fields.

    // Goes on to the confirmation at that route, or shows why not. Reads the token before it first waits.
    Task<> Login(IProviderAuthToken const& token, std::string confirmRoute, std::string source);
    void ShowFailure(ErrorPtr const& error);

    Handle<Controls::InputFieldWrapper> _password;

private:
    Handle<Stage::Label> _errorText;
    std::string _from;
    Stage::LatestLoad _login{this};
};

}

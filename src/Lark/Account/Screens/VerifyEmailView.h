#pragma once

#include <functional>

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Controls/Overlays/SlideOverlay.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {

class InputField;
class Label;

}

namespace Lark::Account {

// Asks whether the e-mail address of the account is right.
class VerifyEmailView : public Controls::SlideOverlay {
public:
    static MemberTable const& Members();

    static void TryOpen(std::function<void()> callback); // Called once it has closed.
    void Setup(std::function<void()> callback) { _callback = std::move(callback); }

    void OnClick_EditEmail();
    Task<> OnClick_Verify();
    void OnClick_Cancel() { SlideOverlay::Close(); }
    Task<> Close();

protected:
    void OnEnable() override;

private:
    Handle<Stage::Node> _mainView;
    Handle<Stage::Node> _doneView;
    Handle<Stage::Label> _text;
    Handle<Stage::InputField> _inputField;
    int _closeDelay = 1500; // Milliseconds.
    std::function<void()> _callback;
    Stage::LatestLoad _closing{this, Stage::LatestLoad::Until::Released};
};

// On the user's own profile while the address hasn't been confirmed.
class VerifyEmailWidget : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Api::UserObjectPtr const& user, bool isOwnProfile, std::function<void()> refreshFunc);
    void OnClick_VerifyEmail() { VerifyEmailView::TryOpen(_refreshFunc); }

private:
    std::function<void()> _refreshFunc;
};

}

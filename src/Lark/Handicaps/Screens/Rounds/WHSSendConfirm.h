#pragma once

#include <string>

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// The federation has another round at this tee time. The golfer sends the card in its place, or withdraws it.
class WHSSendConfirm final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    static void HandleHcpSendFail(std::string const& marker);

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Cancel(); }

private:
    void SetConfirming(bool isConfirming);
    Task<> OnClick_Send();
    Task<> OnClick_Delete();
    void OnClick_Cancel() { SetConfirming(false); }

    Handle<Stage::Label> _text;
    Handle<Stage::Node> _sendButton;
    Handle<Stage::Node> _cancelButton;
    std::string _marker;
    bool _confirm = false; // The next tap on the delete button counts.
};

}

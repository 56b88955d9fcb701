#pragma once

#include <functional>

#include "Lark/Shell/Overlays/PopupWindow.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Play {

// Reminds the user to check all scores before a card is sent.
class ScoreVerificationOverlay final : public Shell::PopupWindow {
public:
    static MemberTable const& Members();

    static void OpenAsNotification();
    static void OpenAsVerification(std::function<void(bool isVerified)> onAnswer); // The back key gives no answer.

private:
    static void Open(char const* titleTerm, char const* descriptionTerm, std::function<void(bool)> onAnswer);
    void OnClick_Close(bool isVerified);

    Handle<Stage::Label> _title;
    Handle<Stage::Label> _description;
    Handle<Stage::Node> _continueButton;
    Handle<Stage::Node> _verifyButton;
    Handle<Stage::Node> _backButton;
};

}

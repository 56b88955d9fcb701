#pragma once

#include "Core/Result.h"
#include "Lark/Handicaps/Screens/HandicapSheet.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// Suggests, on the home page, to link the federation's account.
class HCPSuggestionOverlay final : public HandicapSheet {
public:
    static MemberTable const& Members();

    // Queues it. Returns why it stays closed, except for a golfer who has linked the account or has no federation.
    static ErrorPtr TryOpen();
    static void Open();

private:
    void OnClosed() override;
    void OnClick_OpenProviderLogin();

    Handle<Stage::Label> _federation;
    Handle<Stage::Node> _roundsText; // For federations that take rounds from Lark.
    Handle<Stage::Node> _historyText;
};

}

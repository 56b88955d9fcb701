#pragma once

#include <vector>

#include "Core/Task.h"
#include "Lark/Handicaps/Screens/HandicapSheet.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {
class Button;
class Label;
}

namespace Lark::Handicaps {

class HandicapInput;

// The handicap of a golfer with a federation. It can be edited until the account is linked.
class ProviderHandicapOverlay final : public HandicapSheet {
public:
    static MemberTable const& Members();

    static void Open();

private:
    void OnClosed() override;
    void ShowState();
    void ShowKeypad(bool isShown);
    Task<> SetupHandicapRoundsButton();

    void OnClick_EditHcp();
    void OnClick_Info();
    void OnClick_HandicapRoundInfo();
    void OnClick_LinkProvider();
    Task<> OnClick_Logout();
    void OnClick_ViewHCPRounds();

    Handle<Stage::Label> _federation;
    Handle<HandicapInput> _hcpInput;
    Handle<Stage::Button> _editButton;
    Handle<Stage::Node> _keyboardContent;
    Handle<Stage::Node> _actions; // In place of the keypad.
    std::vector<Handle<Stage::Node>> _unlinkedElements;
    std::vector<Handle<Stage::Node>> _syncElements;
    Handle<Stage::Button> _viewHcpRoundsButton;
    bool _opensProvider = false; // Once it has closed.
    Stage::LatestLoad _load{this};
};

}

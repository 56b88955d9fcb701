#pragma once

#include "Lark/Handicaps/Screens/HandicapSheet.h"

namespace Lark::Handicaps {

class HandicapInput;

// Edits the handicap that Lark itself keeps.
class HandicapOverlay final : public HandicapSheet {
public:
    static MemberTable const& Members();

    static void Open();

private:
    void OnClosed() override;

    Handle<HandicapInput> _hcpInput;
};

}

#pragma once

#include "Stage/Component.h"

namespace Lark::Handicaps {

// An overlay from the pool whose root is a Controls/BottomSheet. It returns to the pool once the sheet has gone.
class HandicapSheet : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override;

    void SlideIn();
    void OnClick_Close();
    void InstantClose(); // Without OnClosed.
    virtual void OnClosing() {} // It begins to slide out; not after a drag.
    virtual void OnClosed() {} // By a button, a drag, a tap beside it or the back key.

private:
    void Release();
};

}

#pragma once

#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"

namespace Lark::Handicaps {

// An overlay from the pool whose root is a Controls/BottomSheet. It returns to the pool once the sheet has gone.
class HandicapSheet : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Close(); }

protected:
    void OnCreate() override;

    void SlideIn();
    void OnClick_Close();
    void InstantClose(); // Without OnClosed.
    virtual void OnClosed() {} // By a button, a drag, a tap beside it or the back key.

private:
    void Release();
};

}

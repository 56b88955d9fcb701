#pragma once

#include "Stage/Component.h"

namespace Lark::Controls {

class SlideAnimationComponent;

}

namespace Lark::Account {

// Base class of the password prompts: a sheet that slides in, and returns to the pool after it has slid out.
class PasswordOverlay : public Stage::Component {
public:
    void OnClick_Close();

    static MemberTable const& Members();

protected:
    void OnCreate() override; // Derived prompts call it first.
    void OnEnable() override;

private:
    void Release();

    Handle<Controls::SlideAnimationComponent> _slider;
};

}

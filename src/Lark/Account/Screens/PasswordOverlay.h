#pragma once

#include "Stage/Component.h"

namespace Lark::Controls {

class SlideAnimationComponent;

}

namespace Lark::Account {

// Base of the prompts about passwords: a sheet that slides in, and goes back to the pool once it has slid out.
class PasswordOverlay : public Stage::Component {
public:
    void OnClick_Close();

    static MemberTable const& Members();

protected:
    void OnEnable() override;

private:
    void Release();

    Handle<Controls::SlideAnimationComponent> _slider;
};

}

#pragma once

#include "Lark/Account/Screens/SignIn/MainViewController.h"

namespace Lark::Stage {

class Button;
class StateAnimator;

}

namespace Lark::Account {

// The registration step that asks which course ratings (men's or women's) apply.
class RegisterGenderView final : public MainViewController::SubView {
public:
    void Open(MainViewController* parent, bool previous) override;
    void OnPrevious(MainViewController* host) override;

    void PickGender(Gender gender);
    void AnimationEvent_GenderBallsOpened();
    void AnimationEvent_GenderBallSelected();

    static MemberTable const& Members();

protected:
    void OnCreate() override;

private:
    void SetInteractable(bool isInteractable);
    void ShowChoice(Gender gender);

    Handle<Stage::Button> _maleButton;
    Handle<Stage::Button> _femaleButton;
    Handle<Stage::StateAnimator> _animator;
};

}

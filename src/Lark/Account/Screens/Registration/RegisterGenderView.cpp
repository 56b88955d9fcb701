#include "Lark/Account/Screens/Registration/RegisterGenderView.h"

#include "Lark/Account/Screens/Registration/RegisterSelectBirthdayView.h"
#include "Lark/Account/Screens/Registration/RegisterSetProfilePictureView.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/SelectionLook.h"
#include "Stage/StateAnimator.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Account {

using namespace Stage;

void RegisterGenderView::OnCreate()
{
    SubView::OnCreate();
    _maleButton->OnClick.Add(this, [this] { PickGender(Gender::male); });
    _femaleButton->OnClick.Add(this, [this] { PickGender(Gender::female); });
}

void RegisterGenderView::Open(MainViewController* parent, bool previous)
{
    ShowChoice(Gender::unknown);
    SetInteractable(false);
    SubView::Open(parent, previous);
    _animator->Play("GenderBallsOpen");
    DisplayProgress();
}

void RegisterGenderView::SetInteractable(bool isInteractable)
{
    _maleButton->SetInteractable(isInteractable);
    _femaleButton->SetInteractable(isInteractable);
}

void RegisterGenderView::ShowChoice(Gender gender)
{
    for (auto const look : _maleButton->GetNode()->GetComponents<SelectionLook>())
        look->ShowSelected(gender == Gender::male);
    for (auto const look : _femaleButton->GetNode()->GetComponents<SelectionLook>())
        look->ShowSelected(gender == Gender::female);
}

void RegisterGenderView::AnimationEvent_GenderBallsOpened() { SetInteractable(true); }

void RegisterGenderView::PickGender(Gender gender)
{
    Parent()->RegistrationProgress.Gender = gender;
    SetInteractable(false);
    ShowChoice(gender);
    _animator->Play(gender == Gender::male ? "MaleSelected" : "FemaleSelected");
}

void RegisterGenderView::AnimationEvent_GenderBallSelected()
{
    if (IsOpen())
        TrySwitchView<RegisterSetProfilePictureView>();
}

void RegisterGenderView::OnPrevious(MainViewController* host) { host->SwitchView<RegisterSelectBirthdayView>(); }

MemberTable const& RegisterGenderView::Members()
{
    static auto const table = MemberTable::Of<RegisterGenderView, SubView>({
        Field<&RegisterGenderView::_maleButton>(),
        Field<&RegisterGenderView::_femaleButton>(),
        Field<&RegisterGenderView::_animator>(),
        Handler<&RegisterGenderView::AnimationEvent_GenderBallsOpened>(),
        Handler<&RegisterGenderView::AnimationEvent_GenderBallSelected>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<RegisterGenderView>("RegisterGenderView");

}

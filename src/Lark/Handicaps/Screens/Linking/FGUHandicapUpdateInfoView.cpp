#include <string>

#include "Core/StringExtensions.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/Services.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

// Offers to copy into the profile what the federation, any of them, knows differently.
class FGUHandicapUpdateInfoView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClick_TogglePressed();
    void OnClick_UpdateInfo();
    void OnClick_Skip() { Shell::Router::Next(GetReturnRoute(_fromView)); }

    // The parent of a toggle is its row.
    Handle<Toggle> _genderToggle;
    Handle<Toggle> _birthdateToggle;
    Handle<Toggle> _clubToggle;
    Handle<Label> _genderText;
    Handle<Label> _birthdateText;
    Handle<Label> _clubText;
    Handle<Button> _updateButton;
    std::string _fromView;
    std::string _mappedLarkClubId;
    WHSMembershipData _member;
};

void FGUHandicapUpdateInfoView::OnOpen(Shell::ViewContext const& context, bool)
{
    using enum Gender;
    Whs().Analytics.LogWHSEvent("WHSUpdateUserInfoViewOpen", GameSession::GameManager::CurrentRoundId());
    _fromView = context.GetParamOrDefault("from");
    _mappedLarkClubId = context.GetParamOrDefault("clubid");
    auto const user = Shell::SignedInUser();
    bool const isKnown = user && Whs().Manager.HasMembership();
    _member = isKnown ? *Whs().Manager.Current()->Membership : WHSMembershipData();

    auto const offer = [](Toggle& toggle, bool differs) {
        toggle.GetNode()->Parent()->SetActive(differs);
        toggle.SetIsOnWithoutNotify(differs);
    };
    offer(*_genderToggle, _member.Gender != unknown && _member.Gender != user->Gender);
    offer(*_birthdateToggle, !_member.Birthday.IsDefault() && user->Birthday() != _member.Birthday);
    offer(*_clubToggle, isKnown && _mappedLarkClubId != "-");
    _genderText->SetTerm(_member.Gender == female ? "Female" : _member.Gender == male ? "Male" : "");
    _birthdateText->SetText(Texts::Globalization::ToLocalizedDate(_member.Birthday, "d"));
    _clubText->SetText(Texts::Outside(_member.HomeClubName));
    OnClick_TogglePressed();
}

void FGUHandicapUpdateInfoView::OnClick_TogglePressed()
{
    _updateButton->SetInteractable(_genderToggle->IsOn() || _birthdateToggle->IsOn() || _clubToggle->IsOn());
}

void FGUHandicapUpdateInfoView::OnClick_UpdateInfo()
{
    auto& currentUser = Services::Need<Shell::CurrentUser>();
    auto const user = currentUser.User();
    if (!user)
        return;
    if (_genderToggle->IsOn())
        user->Gender = _member.Gender;
    if (_birthdateToggle->IsOn())
        user->SetBirthday(_member.Birthday);
    if (auto const clubId = StringExtensions::AsLong(_mappedLarkClubId); _clubToggle->IsOn() && clubId > 0) {
        user->HomeClubId = clubId;
        user->HomeClub = _member.HomeClubName;
    }
    currentUser.MarkAsDirty();
    TaskUtils::Forget(currentUser.TryPatch());
    OnClick_Skip();
}

MemberTable const& FGUHandicapUpdateInfoView::Members()
{
    static auto const table = MemberTable::Of<FGUHandicapUpdateInfoView, ViewBase>({
        Field<&FGUHandicapUpdateInfoView::_genderToggle>(),
        Field<&FGUHandicapUpdateInfoView::_birthdateToggle>(),
        Field<&FGUHandicapUpdateInfoView::_clubToggle>(),
        Field<&FGUHandicapUpdateInfoView::_genderText>(),
        Field<&FGUHandicapUpdateInfoView::_birthdateText>(),
        Field<&FGUHandicapUpdateInfoView::_clubText>(),
        Field<&FGUHandicapUpdateInfoView::_updateButton>(),
        Handler<&FGUHandicapUpdateInfoView::OnClick_TogglePressed>(),
        Handler<&FGUHandicapUpdateInfoView::OnClick_UpdateInfo>(),
        Handler<&FGUHandicapUpdateInfoView::OnClick_Skip>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FGUHandicapUpdateInfoView>("FGUHandicapUpdateInfoView");

}

#include "Lark/Statistics/Screens/Compare/SelectUserElement.h"

#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Statistics {

using namespace Stage;

void SelectUserElement::Setup(Api::UserObjectPtr user)
{
    _user = std::move(user);
    _avatar->Setup(_user);
    _plusIcon->SetActive(!_user);
    _change->SetActive(_user != nullptr);
    if (_user)
        _name->SetText(Texts::Outside(_user->FullName()));
    else
        _name->SetTerm("ChoosePlayer");
}

MemberTable const& SelectUserElement::Members()
{
    static auto const table = MemberTable::Of<SelectUserElement>({
        Field<&SelectUserElement::_avatar>(),
        Field<&SelectUserElement::_plusIcon>(),
        Field<&SelectUserElement::_name>(),
        Field<&SelectUserElement::_change>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<SelectUserElement>("SelectUserElement");

}

#include "Lark/Account/Screens/Profile/ProfileButton.h"

#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Account {

void ProfileButton::Setup(
    std::string_view text, std::string_view buttonColor, std::string_view textColor, std::string url)
{
    _buttonText->SetText(Texts::Outside(text));
    if (auto const color = Stage::Color::Parse(textColor))
        _buttonText->SetColor(*color);
    if (auto const color = Stage::Color::Parse(buttonColor))
        _buttonBG->SetColor(*color);
    _url = std::move(url);
}

void ProfileButton::OnClick() { Shell::URL::Open(_url); }

MemberTable const& ProfileButton::Members()
{
    static auto const table = MemberTable::Of<ProfileButton>({
        Field<&ProfileButton::_buttonText>(),
        Field<&ProfileButton::_buttonBG>(),
        Handler<&ProfileButton::OnClick>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ProfileButton>("ProfileButton");

}

#include "Lark/Tournaments/Screens/Formats/MultiroundGameFormatElement.h"

#include "Lark/Game/Model/Wording/GameFormatLocalizer.h"
#include "Lark/Setup/Screens/Formats/GameFormatListElement.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

void MultiroundGameFormatElement::Setup(int64_t id, std::function<void(int64_t)> formatSelectedCallback)
{
    _id = id;
    _callback = std::move(formatSelectedCallback);
    _image->Setup(id, /*isSelected=*/false);
    _name->SetText(Game::GameFormatLocalizer().GetFullTitle(id));
}

void MultiroundGameFormatElement::OnClick_Select()
{
    if (auto const callback = _callback)
        callback(_id);
}

MemberTable const& MultiroundGameFormatElement::Members()
{
    static auto const table = MemberTable::Of<MultiroundGameFormatElement>({
        Field<&MultiroundGameFormatElement::_name>(),
        Field<&MultiroundGameFormatElement::_image>(),
        Handler<&MultiroundGameFormatElement::OnClick_Select>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundGameFormatElement>("MultiroundGameFormatElement");

}

#include "Lark/Chat/Screens/ConversationMemberElement.h"

#include <utility>

#include "Lark/Chat/Screens/ConversationIcon.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

void ConversationMemberElement::SetData(
    ConversationPtr conversation, std::function<void(ConversationPtr const&)> action)
{
    _conversation = std::move(conversation);
    _action = std::move(action);
    _icon->Setup(_conversation);
    _name->SetText(Texts::Outside(_conversation->Title));
}

// The action may fill this row anew, so it works on copies.
void ConversationMemberElement::OnClick_Choose()
{
    if (auto const action = _action)
        action(ConversationPtr(_conversation));
}

MemberTable const& ConversationMemberElement::Members()
{
    static auto const table = MemberTable::Of<ConversationMemberElement>({
        Field<&ConversationMemberElement::_icon>(),
        Field<&ConversationMemberElement::_name>(),
        Handler<&ConversationMemberElement::OnClick_Choose>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<ConversationMemberElement>("ConversationMemberElement");

}

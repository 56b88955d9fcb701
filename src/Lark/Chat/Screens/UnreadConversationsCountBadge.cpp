#include "Lark/Chat/Screens/UnreadConversationsCountBadge.h"

#include <algorithm>

#include "Lark/Chat/Services/ConversationManager.h"
#include "Stage/SceneNodeExtensions.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

void UnreadConversationsCountBadge::OnStart()
{
    if (auto const conversations = Services::Get<ConversationManager>())
        _conversationsUpdated = conversations->OnConversationsUpdated.Add([this](auto const&) { Refresh(); });
    Refresh();
}

void UnreadConversationsCountBadge::Refresh()
{
    auto const conversations = Services::Get<ConversationManager>();
    auto const count = conversations ? conversations->TotalUnreadCount() : 0;
    if (count > 0)
        _count->SetText(std::to_string(std::min(count, VisualLimit)));
    Stage::SceneNodeExtensions::SetActiveIfNeeded(_badge, count > 0);
}

MemberTable const& UnreadConversationsCountBadge::Members()
{
    static auto const table = MemberTable::Of<UnreadConversationsCountBadge>({
        Field<&UnreadConversationsCountBadge::_badge>(),
        Field<&UnreadConversationsCountBadge::_count>(),
    });
    return table;
}

static Stage::ComponentType const Registered =
    Stage::ComponentType::Add<UnreadConversationsCountBadge>("UnreadConversationsCountBadge");

}

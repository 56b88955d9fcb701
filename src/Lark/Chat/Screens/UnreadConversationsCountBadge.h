#pragma once

#include <cstdint>

#include "Core/Event.h"
#include "Core/ViewInterfaces.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Chat {

// A badge with the number of unread messages in all conversations that aren't muted.
class UnreadConversationsCountBadge final : public Stage::Component, public IRefreshable {
public:
    static constexpr int64_t VisualLimit = 99;

    static MemberTable const& Members();

    void Refresh() override;

protected:
    void OnStart() override;

private:
    Handle<Stage::Node> _badge;
    Handle<Stage::Label> _count;
    Subscription _conversationsUpdated;
};

}

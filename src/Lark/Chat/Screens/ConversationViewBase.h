#pragma once

#include <string>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {
class Button;
}

namespace Lark::Chat {

// The button that leads on with a new group. Without enough members it says so instead.
void ShowNextStep(Stage::Button& button, int memberCount);

// Base class of the views of one conversation. It makes the conversation of the route's "id" the active one; without an
// id they work on the group that is being made. Once the golfer has left all such views, none is active any more.
class ConversationViewBase : public Shell::ViewBase {
public:
    static MemberTable const& Members();

protected:
    virtual void OnLoadingStarted(ConversationPtr const& /*known*/) {} // At once. Null if it isn't in the list.
    virtual void OnOpen(ConversationPtr const& conversation, bool isPrevious) = 0;
    virtual void OnConversationUpdated(ConversationPtr const&) {} // Never for one that is gone.
    virtual void OnClose() {}

    void RouteToPrevious();
    void ExpectToLeave(bool isLeaving) { _isLeaving = isLeaving; } // Its end is then no news to the golfer.

    Subscriptions WhileOpen;

private:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) final;
    void OnClose(bool isRoutingBack) final;
    Task<> Open(std::string id, bool isPrevious);
    void OnUpdated(ConversationPtr const& conversation, std::string const& id);

    bool _isLeaving = false;
    Stage::LatestLoad _opening{this};
};

}

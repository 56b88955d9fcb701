#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Handicaps/Model/HandicapHistory.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Stage/LatestLoad.h"

namespace Lark::Controls {
class PageState;
}

namespace Lark::Handicaps {

// A view of the federation's rounds. It shows what the session holds at once, fetches it again, and follows changes.
class ProviderDataView : public Shell::ViewBase {
public:
    static MemberTable const& Members();

protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;

    virtual void PopulateWHSHistory(HandicapHistory::Rounds rounds) = 0; // There is at least one.

private:
    Task<> LoadData();
    void ShowRounds();
    void ShowEmpty();
    void OnClick_Back();

    Handle<Controls::PageState> _state;
    Stage::LatestLoad _load{this};
    Subscriptions _subscriptions;
};

}

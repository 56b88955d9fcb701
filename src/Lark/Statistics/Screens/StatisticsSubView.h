#pragma once

#include "Core/Task.h"
#include "Lark/Api/Model/UserObject.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

#include <cstdint>

namespace Lark::Controls {
class PageState;
}

namespace Lark::Statistics {

class StatsHint;

// A tab of the statistics screen. It shows the signed-in user's own figures.
class StatisticsSubView : public Stage::Component {
public:
    static MemberTable const& Members();

    void Open();
    void Close();
    void UpdateData(); // Loads as soon as the user's record is known. What the golfer has chosen stays.

protected:
    virtual void OnOpen() = 0;
    virtual void OnUserChanged() = 0; // Before OnOpen: nothing of the former user may stay.
    virtual Task<> Load(Api::UserObjectPtr user) = 0;

    Handle<Controls::PageState> _state;
    Handle<StatsHint> _onboarding;
    Stage::LatestLoad _load{this}; // Overtaken when the tab closes.

private:
    Task<> LoadUser();

    int64_t _userId = 0;
};

}

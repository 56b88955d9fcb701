#pragma once

#include "Core/Event.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengeListType.h"
#include "Stage/Component.h"

namespace Lark::Controls {

class ActiveTabComponent;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

// A large head for the list of challenges, with two counters and the tabs: UI/Challenges/MainHeader.
class ChallengesMainHeader final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(int joined, int past);
    void SetActiveTab(ChallengeListType listType); // Raises no event.

    Event<ChallengeListType> TabChanged; // The golfer has tapped one. The listener selects it.

private:
    void OnEnable() override;
    void OnTabChanged(int index) { TabChanged(ChallengeListType(index)); }
    void OnClick_OpenInfo();

    Handle<Stage::Label> _joined;
    Handle<Stage::Label> _completed;
    Handle<Controls::ActiveTabComponent> _tab;
};

}

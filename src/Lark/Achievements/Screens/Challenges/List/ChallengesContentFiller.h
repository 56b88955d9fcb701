#pragma once

#include <optional>

#include "Core/Error.h"
#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Achievements/Screens/Challenges/List/ChallengeListType.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

class ItemList;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Achievements {

class ChallengeElement;

// Fills the list on its node with the cards of one tab.
class ChallengesContentFiller final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetChallenges(ChallengesById challenges);
    void SetListType(ChallengeListType type);
    void ShowLoading();
    void ShowFailed(ErrorPtr const& error);
    void ScrollUp();

private:
    static constexpr float ScrollUpTweenLimit = 40000; // From further down it jumps.

    void Refresh();

    Handle<Controls::ItemList> _list;
    Handle<Stage::Label> _emptyTitle;
    Handle<Stage::Label> _emptyText;
    Handle<ChallengeElement> _challengeElement;

    std::optional<ChallengesById> _challenges; // None while they are loading or have failed.
    ChallengeListType _listType = ChallengeListType::Active;
    Stage::TweenSlot _scrolling;
};

}

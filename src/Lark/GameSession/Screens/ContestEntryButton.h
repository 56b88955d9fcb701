#pragma once

#include <functional>

#include "Lark/Game/Model/Contest.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::GameSession {

// Names the contest of a hole, and leads to entering its results: UI/Play/ContestButton.
class ContestEntryButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Game::ContestType type, std::function<void()> onClick); // It hides itself for None.
    void ShowName(bool isShown);

private:
    void OnClick_EnterContestResults();

    Handle<Stage::Label> _contestName;
    Handle<Stage::Label> _contestIcon;
    std::function<void()> _onClickCallback;
};

}

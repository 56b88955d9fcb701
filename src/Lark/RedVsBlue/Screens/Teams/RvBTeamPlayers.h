#pragma once

#include <vector>

#include "Core/Task.h"
#include "Lark/Controls/Lists/IContentFiller.h"
#include "Lark/RedVsBlue/Screens/Teams/RvBPlayerElement.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::RedVsBlue {

// The players of one side, below their number: UI/RedVsBlue/Teams/Players. While one is selected the list's lower edge
// is raised, to make room for the page's menu.
class RvBTeamPlayers final : public Stage::Component, public Controls::IContentFiller {
public:
    struct Options {
        bool CanEdit = false;
        bool AnimatePlayer = false; // The first one is new.
        bool ResetSize = false;
    };

    static MemberTable const& Members();

    void Setup(std::vector<Game::PlayerPtr> players, RvBPlayerElement::OnSelect onPlayerSelect, Options options);
    void SetSize(float bottom); // Moves the lower edge this far up.
    void OnPlayerDeselect();
    void DelayedScrollUp();

private:
    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;
    int GetItemCount() override { return int(_players.size()); }
    int GetItemType(int) override { return 0; }

    Task<> ScrollUp();
    void SetBottom(float bottom);
    void OnClick_SelectPlayer(RvBPlayerElement& element);

    Handle<Controls::ListScrollRect> _scrollView;
    Handle<RvBPlayerElement> _playerElementPrefab;
    Handle<Stage::Label> _playerCount;
    Stage::Color _playerColor;
    float _scrollRectOffset = 600;
    float _animDuration = 0.3f;

    std::vector<Game::PlayerPtr> _players;
    RvBPlayerElement::OnSelect _onPlayerSelect;
    bool _canEdit = false;
    bool _animate = false;
    Stage::TweenSlot _scrollRectTweener;
};

}

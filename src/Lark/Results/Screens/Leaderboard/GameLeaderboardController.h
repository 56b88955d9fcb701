#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Ads {

class AdBannerListElement;
class GameLeaderboardViewportAd;

}

namespace Lark::Controls {

class ItemList;
class RowList;

}

namespace Lark::RedVsBlue {

class RvBScoringWidget;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

class LeaderboardListElement;
class LeaderBoardMatchPlayListElement;

// Turns a leaderboard of the scoring engine into the rows of a list, in the engine's order.
class GameLeaderboardController final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(BoardContext board, Game::LeaderboardWrapperPtr leaderboard); // From the top, with the cards closed.
    void Refresh(BoardContext board, Game::LeaderboardWrapperPtr leaderboard); // The position and the open cards stay.
    void Clear();
    void ScrollToElement(int64_t cardId); // Opens the card or the match, too.
    void ScrollUp();

private:
    void ShowHeader();
    void ShowRows(int64_t wantedCardId = 0);
    void AddSponsor(Controls::RowList& rows) const;
    void AddCards(Controls::RowList& rows, int64_t wantedCardId);
    void AddMatches(Controls::RowList& rows, int64_t wantedCardId);
    std::function<void(float)> KeepInView(int index);
    Task<> ScrollTo(int index, int delay);

    Handle<Controls::ItemList> _list;
    Handle<Stage::Node> _headerRow;
    Handle<Stage::Label> _scoreTitle;
    Handle<Ads::GameLeaderboardViewportAd> _viewportAd;
    Handle<LeaderboardListElement> _standardElementTemplate;
    Handle<LeaderBoardMatchPlayListElement> _matchElementTemplate;
    Handle<Ads::AdBannerListElement> _sponsorElement;
    Handle<RedVsBlue::RvBScoringWidget> _standingElement;

    BoardContext _board;
    Game::LeaderboardWrapperPtr _leaderboard;
    Stage::LatestLoad _scrolling{this};
};

}

/*
 * Declares a page that joins the summary of a match, its card by holes and labels for place and
 * date, all filled by one call of SetData.
 */
#pragma once

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

// Declared by name only, since the handles below need no more here.
class BetterLeaderboardMatchplayListElement;
class RoundSummaryMatchPlayScorecard;

// A match with its holes, and where and when it was played: UI/Media/Share/MatchPlay.
class ShareScorecardMatchPlay final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(BoardContext const& board, Game::MatchplayData const& match);

private:
    Handle<BetterLeaderboardMatchplayListElement> _matchPlayList;
    Handle<RoundSummaryMatchPlayScorecard> _scoreCard;
    Handle<Stage::Label> _club;
    Handle<Stage::Label> _course;
    Handle<Stage::Label> _teeboxName;
    Handle<Stage::Label> _date;
};

}

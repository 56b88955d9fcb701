#pragma once

#include <string>

#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Handicaps/Model/WHSRecords.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Lark/Results/Screens/Cards/ScorecardRows.h"
#include "Stage/Component.h"

namespace Lark::Media {
class UserAvatar;
}

namespace Lark::Results {
class ScorecardBuilder;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Handicaps {

// The card of a handicap round, with the ratings that count for it: UI/Handicaps/ScorecardPage.
class HCPRoundScoreCard final : public Stage::Component {
public:
    static MemberTable const& Members();

    void SetData(WHSRound const& round); // As the federation has it, for the signed-in user.
    void SetData(Results::BoardContext const& board, Game::Scorecard const& card); // As it was played in Lark.

private:
    void SetScorecard(Game::Scorecard const& card, Results::ScorecardRows::ScoreLook look);
    void SetHandicaps(std::string const& index, std::string const& playingHcp);
    void SetTeebox(std::string const& name, double rating, int slope);

    Handle<Media::UserAvatar> _avatar;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _handicaps;
    Handle<Stage::Label> _club;
    Handle<Stage::Label> _course;
    Handle<Stage::Label> _roundDate;
    Handle<Results::ScorecardBuilder> _front;
    Handle<Results::ScorecardBuilder> _back;
    Handle<Stage::Label> _teeboxName;
    Handle<Stage::Label> _courseRating;
    Handle<Stage::Label> _slope;
    Handle<Stage::Label> _totalScoreTitle;
    Handle<Stage::Label> _totalScore;
};

}

#pragma once

#include "Core/Task.h"
#include "Lark/Courses/Model/Course.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

#include <string>

namespace Lark::Results {

class ScorecardBuilder;

// The strip below a card: score, par, course rating and slope.
class ScorecardCourseInfo final : public Stage::Component {
public:
    static MemberTable const& Members();

    struct Facts {
        std::string Score;
        int Par = 0;
        Courses::Teebox Teebox;
        int64_t UserId = 0; // Whose gender chooses the rating and the slope.
        bool IsTeamGame = false; // Only the score shows.
    };
    void Setup(Facts const& facts);
    bool HasDisplayedValues() const { return _hasDisplayedValues; }

private:
    Task<> ShowRatingFor(int64_t userId, Courses::Teebox teebox);

    Handle<Stage::Label> _score;
    Handle<Stage::Label> _par;
    Handle<Stage::Label> _courseRating;
    Handle<Stage::Label> _slope;
    Handle<Stage::Node> _parElement;
    Handle<Stage::Node> _courseRatingElement;
    Handle<Stage::Node> _slopeElement;
    bool _hasDisplayedValues = false;
    Stage::LatestLoad _load{this};
};

// A card of two grids, one for each nine. They stand one above the other (UI/Results/Cards/Nines), or in the wide layout
// side by side, where they scroll past a column with the titles (UI/Results/Cards/WideNines).
class RoundSummaryScorecardBase : public Stage::Component {
public:
    static MemberTable const& Members();

protected:
    bool IsWide() const { return bool(_stickyColumn); }
    void AfterRefresh();

    Handle<ScorecardBuilder> _frontScorecardBuilder;
    Handle<ScorecardBuilder> _backScorecardBuilder;

private:
    Handle<ScorecardBuilder> _stickyColumn;
};

}

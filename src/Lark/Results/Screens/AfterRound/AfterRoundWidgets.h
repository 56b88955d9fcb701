#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Game/Model/Engine/EngineResults.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/UserMilestone.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Tween.h"

namespace Lark::Controls {

class UIPagingComponent;

}

namespace Lark::Courses {

class CourseRatingElement;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Statistics {

class RSDoubleStatsGridWidget;
class RSStatsGridWidget;
class StatRangeChart;
class StatsWidgetBase;

}

// The sections of the summary that follows a round.
namespace Lark::Results {

class EcleticScoreCard;
class RoundSummaryScorecard;

// The result, counting up: strokes on a dial against the golfer's average, or to par if holes are missing.
class RoundSummaryScoreWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    void Setup(Statistics::StatsListPtr const& courseStats, Game::Scorecard const* card, bool fullRound);
    void Reset() override;

    // Degrees: 0 at the good end of the dial, -135 for the average, -270 at the bad end.
    float GetTargetAngle(int strokes, float average) const;

private:
    static constexpr float AnimationLength = 1; // Seconds.

    void SetupFullRound(Statistics::StatsListPtr const& courseStats, Game::Scorecard const* card);
    Stage::TweenPtr CountUp(
        Handle<Stage::Label> const& label, float to, std::string pattern = "0", float seconds = AnimationLength);

    Handle<Stage::Node> _scoreLayout;
    Handle<Stage::Label> _roundScore;
    Handle<Stage::Node> _pointsElement;
    Handle<Stage::Label> _roundPoints;
    Handle<Stage::Label> _roundPointsText;
    Handle<Stage::Node> _averageElementHolder;
    Handle<Stage::Label> _averageScore;
    Handle<Stage::Label> _alltimeBest;
    Handle<Stage::Node> _scoreMarkerRect;
    Handle<Stage::Node> _toParLayout;
    Handle<Stage::Label> _toPar;
    Handle<Stage::Label> _holesPlayed;
    float _maximumMarkerAngleScoreDiff = 20;
    std::vector<Stage::TweenPtr> _tweens;
};

// The round's statistics against the golfer's goal, and on a second page against the handicap group.
class RoundSummaryStatsWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    void Setup(Statistics::StatsObject const& roundStats, Statistics::UserMilestone const* milestone, bool fullRound);

private:
    using Meter = Handle<Statistics::RSStatsGridWidget>;

    void OnClick_Info();

    Handle<Controls::UIPagingComponent> _pager;
    Handle<Stage::Node> _HCPGroupComparison;
    Handle<Stage::Label> _HCPGroupSubtitle;
    Handle<Statistics::StatRangeChart> _fairways;
    Handle<Statistics::StatRangeChart> _greens;
    Handle<Statistics::StatRangeChart> _putts;
    Meter _fairwaysMeter;
    Meter _greenHitsMeter;
    Handle<Statistics::RSDoubleStatsGridWidget> _puttsMeter;
    Meter _upAndDownMeter;
    Meter _penaltiesMeter;
    Meter _sandSaveMeter;
    Handle<Statistics::StatsWidgetBase> _greenMisses;
};

// The golfer's best on each hole of the course, and on a second page the round's card.
class RoundSummaryScorecardWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(Courses::GameCourse const& course, Game::Scorecard const* scorecard,
        std::vector<Game::EclecticHole> const& eclecticData);

private:
    Handle<EcleticScoreCard> _eclecticScorecard;
    Handle<RoundSummaryScorecard> _scorecard;
    Handle<Controls::UIPagingComponent> _pagingComponent;
};

// The stars that the golfer has given the course. A tap writes or edits the review.
class RoundSummaryCourseReviewWidget final : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    Task<> Setup(int64_t courseId, int64_t userId);
    void Reset() override;

private:
    void OnClick_WriteReview();

    Handle<Courses::CourseRatingElement> _ratingElement;
    int64_t _courseId = 0;
    int64_t _userId = 0;
    Stage::LatestLoad _load{this};
};

}

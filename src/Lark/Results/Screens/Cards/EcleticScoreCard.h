#pragma once

#include "Core/Task.h"
#include "Lark/Game/Model/HoleScore.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Tween.h"

#include <vector>

namespace Lark::Achievements {

struct Challenge;

}

namespace Lark::Courses {

struct Course;
struct GameCourse;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

class ScorecardBuilder;
class ScorecardBuilderCell;

// A golfer's best score on each hole of a course or of a challenge (template UI/Results/Cards/EclecticCard).
class EcleticScoreCard final : public Stage::Component {
public:
    static MemberTable const& Members();

    // The trend marks the holes that the last round has improved. Animated scores appear one by one once the card is
    // in view. The first overload fetches the course, and leaves the card as it was if that fails.
    void SetData(std::vector<Game::EclecticHole> eclecticHoles, Courses::GameCourse const& course,
        bool showTrendAndDelta, bool useAnimatedScores);
    void SetData(std::vector<Game::EclecticHole> const& eclecticHoles, Courses::Course const& course,
        bool showTrendAndDelta, bool useAnimatedScores);
    void SetData(Achievements::Challenge const& challengeData);

private:
    enum class CardType { Regular, ChallengeOwn, ChallengeCourse };

    Task<> FetchCourse(
        std::vector<Game::EclecticHole> eclecticHoles, int64_t courseId, bool showTrend, bool isAnimated);
    Task<> FetchChallengeCourse(int64_t courseId);
    void ResetCard(CardType type);
    void PopulateCard();
    void PopulateNine(ScorecardBuilder& grid, std::size_t first);
    void SetScore(std::size_t index, bool useFadingParSticker);
    void SetScores();
    Task<> AnimateScores();
    bool IsInView() const;

    Handle<ScorecardBuilder> _front;
    Handle<ScorecardBuilder> _back;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _subtitle;
    Handle<Stage::Node> _trend;
    Handle<Stage::Label> _trendValue;
    Handle<Stage::Label> _parValue; // Each of these four is hidden with its parent, which has its caption.
    Handle<Stage::Label> _scoreValue;
    Handle<Stage::Label> _toParValue;
    Handle<Stage::Label> _roundsValue;

    CardType _type = CardType::Regular;
    std::vector<Game::EclecticHole> _holes;
    std::vector<Handle<ScorecardBuilderCell>> _scoreCells;
    Stage::LatestLoad _load{this}; // The course, and then the reveal.
    Stage::TweenPtr _pop;
};

}

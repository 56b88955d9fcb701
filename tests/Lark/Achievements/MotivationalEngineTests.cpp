/*
 * Checks the choice of a greeting from two sides: which rule wins for a given round, and which of
 * its variations comes next. The first test puts rounds to one engine and compares how the term
 * begins; the second builds a new engine for each pick over the same AppData, so what has been
 * shown must outlive the engine.
 */
#include "Lark/Achievements/Services/MotivationalEngine.h"

#include <set>

#include "Lark/AppTest.h"
#include "Lark/Storage/AppData.h"
#include "Lark/Texts/ScriptLocalization.h"

using namespace Lark;
using namespace Lark::Achievements;

TEST_CASE_FIXTURE(Testing::AppTest, "The greeting after a round names the most remarkable thing about it")
{
    struct Case {
        int Strokes;
        float Average;
        int PlayCount;
        int64_t CourseBestRoundId;
        int64_t AllTimeBestRoundId;
        char const* Rule;
    };
    MotivationalEngine engine(Services::Need<Storage::AppData>());
    // The ids tell a record from a tie: 80 strokes are a CourseRecord when the course's best round
    // is round 7 itself, and a TiedRecord when it is round 1. 95 against 92.5 and 96 against 93.5
    // both lie 2.5 over the average, yet expect different rules.
    for (auto const& c : {Case{80, 90, 5, 7, 7, "AllTimeBest"}, {80, 90, 5, 7, 1, "CourseRecord"},
             {80, 90, 5, 1, 1, "TiedRecord"}, {80, 90, 1, 7, 1, "FirstTime"}, {87, 90, 5, 1, 1, "Better"},
             {95, 92.5f, 5, 1, 1, "Neutral"}, {96, 93.5f, 5, 1, 1, "Average"}, {96, 90, 5, 1, 1, "Worse"}}) {
        auto const term = engine.Pick({.StrokeCount = c.Strokes,
            .AverageScore = c.Average,
            .AllTimeBest = 80,
            .CourseBest = 80,
            .FullRound = true,
            .CoursePlayCount = c.PlayCount,
            .RoundId = 7,
            .AllTimeBestRoundId = c.AllTimeBestRoundId,
            .CourseBestRoundId = c.CourseBestRoundId});
        CAPTURE(c.Rule);
        CHECK(term.value_or("").starts_with(std::string("RS_Motivational_") + c.Rule));
    }
    for (auto const& rule : MotivationalRuleSet::Packaged().Rules) {
        for (auto const& term : rule.Variations())
            CHECK_MESSAGE(Texts::ScriptLocalization::Find(term), term);
    }
}

TEST_CASE_FIXTURE(
    Testing::AppTest, "No greeting repeats before all were shown, and a rule that has grown starts afresh")
{
    auto& data = Services::Need<Storage::AppData>();
    auto const pickEach = [&](int count) {
        std::set<std::string> terms;
        for (int i = 0; i < count; ++i) {
            MotivationalEngine engine(
                data, {{.Type = RuleType::CompareToAverage, .VariationCount = count, .Prefix = "A"}});
            terms.insert(engine.Pick({}).value());
            CHECK_FALSE(engine.Pick({.StrokeCount = 1}));
            CHECK_FALSE(engine.PickSingle("B"));
        }
        return terms.size();
    };
    // A set drops duplicates, so eight terms from eight picks mean that none came twice.
    CHECK(pickEach(8) == 8);
    CHECK(pickEach(8) == 8);
    CHECK(pickEach(9) == 9);
}

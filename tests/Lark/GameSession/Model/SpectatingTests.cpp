/*
 * Checks the rule for who only watches a game, with a table of game types and combined
 * circumstances. For each row the test builds a fresh game with players 1 and 2 in one group,
 * changes it as the circumstances say, and compares IsSpectator with the expected result. Nothing
 * carries over from one row to the next.
 */
#include "Lark/GameSession/Model/Spectating.h"

#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"

using namespace Lark;
using namespace Lark::Game;

TEST_CASE("Who only watches depends on the kind of game, its state and the user's part in it")
{
    // Each value is a bit of its own, so that a row can combine them: Tomorrow | Scored is 32 +
    // 256 = 288.
    enum Circumstance {
        Stranger = 1,
        Forced = 2,
        ByViewCode = 4,
        Closed = 8,
        Marked = 16,
        Tomorrow = 32,
        Disabled = 64,
        Withdrawn = 128,
        Scored = 256,
        Over = 512
    };
    // Rows that differ in one thing show its effect. Closed | Marked lets the user of an untyped
    // game go on, but not that of an "org" game.
    struct {
        char const* Type;
        int Circumstances;
        bool IsSpectator;
    } const cases[] = {
        {"", 0, false},
        {"", Stranger, false},
        {"", Stranger | Forced, true},
        {"", Stranger | ByViewCode, true},
        {"", Forced | ByViewCode | Tomorrow, false},
        {"", Closed, true},
        {"", Closed | Marked, false},
        {"user", 0, false},
        {"user", Forced, true},
        {"user", Tomorrow, true},
        {"user", Tomorrow | Scored, false}, // Moved while it was being played.
        {"user", Over, true}, // Though nobody has ended its round.
        {"rvb", Closed, true},
        {"rvb", Forced | Marked, false},
        {"org", Stranger, false},
        {"org", Closed | Marked, true},
        {"org", Stranger | Disabled, true},
        {"org", Withdrawn, true},
    };
    for (auto const& test : cases) {
        CAPTURE(std::string(test.Type));
        CAPTURE(test.Circumstances);
        auto const is = [&](Circumstance circumstance) { return (test.Circumstances & circumstance) != 0; };
        GameFixture fixture;
        auto const group = fixture.AddGroupOf({1, 2});
        fixture.Game->TournamentType = test.Type;
        // The clock goes back a day instead of the round being moved forward.
        fixture.Clock->Now = DateTime(2026, 5, is(Tomorrow) ? 1 : 2, 12);
        fixture.Round->GenericConfig.IsScoringDisabled = is(Disabled);
        fixture.Game->Players.front()->SetStatus(is(Withdrawn) ? "WD" : "");
        group->Status = is(Closed) ? "closed" : "";
        fixture.Game->IsCompleted = is(Over);
        if (is(Scored)) {
            // The reference points into the vector, so it holds only until another score is added.
            auto const& score = fixture.Game->PlayedHoles.emplace_back(std::make_shared<HoleScore>());
            score->RoundId = fixture.Round->Id();
            score->Strokes = 4;
        }
        if (is(Marked))
            group->Players.front().HcpStatus = Handicaps::WHSRoundStatus::MARKED;

        // User 9 isn't in the group, while user 1 is the player whose status and card were set
        // above.
        GameSession::Spectating const rules{.Game = *fixture.Game,
            .Round = fixture.Round,
            .Group = group,
            .UserId = is(Stranger) ? 9 : 1,
            .LoadedBy = is(ByViewCode) ? EventLoadType::ViewCode : EventLoadType::EventId,
            .IsForced = is(Forced)};
        CHECK(rules.IsSpectator() == test.IsSpectator);
    }
}

/*
 * Lets a test play a round through the real page. Play builds an event on the phone, makes it the
 * current game and opens score entry, so it has to come before the other helpers. EnterHole then
 * taps scores in, while Row, Cell and Standings find nodes by path and by their position on the
 * screen. Current is the same game that the page shows, so a change to it acts like one that
 * arrives from elsewhere. Positions are dependable once the page has settled.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Device/IdGenerator.h"
#include "Lark/AppTest.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Play/Screens/Entry/HoleColumn.h"
#include "Stage/Text/Label.h"

namespace Lark::Play {

// Score entry for a group on the course of docs/scoring.md. The server doesn't know that course, so the game stays on
// the phone.
struct ScoreEntryTest : Testing::AppTest {
    struct Golfer {
        std::string Name;
        // Positive as golfers say it, 28 for "HCP 28". Play turns the sign for the player.
        double Handicap = 0;
    };

    // Par 36 for nine holes. Play repeats them on the back nine, so hole 11 is a par 5 like hole
    // 2.
    static constexpr int Pars[] = {4, 5, 3, 4, 4, 3, 4, 5, 4};

    // Signs in while the fixture is constructed, so there is a user before the body of a test
    // runs.
    int64_t const Me = SignIn();
    // Empty until Play has run, and replaced if a test calls Play again.
    Game::GameEventPtr Current;

    // The first golfer is the user.
    void Play(
        int64_t format, std::vector<Golfer> const& golfers, std::function<void(Game::EventRound&)> const& adjust = {})
    {
        auto const course = Game::GameFixture::MakeCourse(1001);
        // Odd on the front nine and one higher on the back nine, so the eighteen holes have the
        // indexes 1 to 18 without a repeat. Hole 1 has 9 and hole 10 has 10.
        int const indexes[] = {9, 3, 17, 7, 11, 15, 1, 5, 13};
        for (auto& hole : course->Scorecard->Holes) {
            hole.Par = Pars[(hole.HoleNumber - 1) % 9];
            hole.HcpMen = hole.HcpWomen = indexes[(hole.HoleNumber - 1) % 9] + (hole.HoleNumber > 9);
        }
        course->Scorecard->Teeboxes = {{10010, 72, 72, 113, 113, "Yellow"}};
        // The same tee box id is passed to AddPlayer below.
        course->Scorecard->DefaultTeeboxId = {10010, 10010};

        // So far ahead that the day of the round hasn't come while the tests run. The button for
        // leaving depends on that.
        DateTime const start(2999, 6, 1, 8);
        Current = std::make_shared<Game::GameEvent>(Device::IdGenerator::Next(), "Saturday", Me, "WHS", start);
        auto const round = Current->AddRound(Device::IdGenerator::Next(), start, *course, /*ignoreEvent=*/true);
        Current->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, format);
        Current->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, Game::GameFormat::NoSide);
        round->PrimaryConfig.HandicapPercentage = 100;
        // Runs after the defaults, which would otherwise overwrite its changes, and before the
        // group is made, whose start hole is read below.
        if (adjust)
            adjust(*round);
        auto const group = Game::GroupUtils::AddGroupToRound(*Current, round, /*ignoreEvent=*/true);
        for (auto const& golfer : golfers) {
            // Compared by address, so a second golfer with the same name isn't taken for the user.
            bool const isMe = &golfer == &golfers.front();
            auto const player = Game::GameFixture::MakePlayer(isMe ? Me : Device::IdGenerator::Next());
            player->IsTemporary = !isMe;
            player->FirstName = golfer.Name;
            player->LastName = "Falk";
            player->Hcp = -golfer.Handicap;
            REQUIRE(Current->AddPlayer(round, player, group, player->Hcp, nullptr, 0, /*addToNewTeam=*/false,
                Handicaps::WHSRoundStatus::NONE, 10010));
        }
        // Has to be in place before the game is set, or the server could get it. A test that wants
        // it to arrive calls Server.Restore.
        Server.Fail("PATCH game/*");
        GameSession::GameManager::SetGame(Current, round, group, /*invokeEvents=*/true);
        GameSession::GameManager::SetCurrentHole(group->StartHole());
        Open("/enterscore/" + std::to_string(round->Id()));
        Settle();
    }

    // By tapping, for every row in turn: "4", "x" for a ball picked up, "8e" to spend a life.
    void EnterHole(std::vector<std::string> const& scores)
    {
        // Opens the keyboard at the first row. It moves on to the next player after a key, so the
        // scores have to be in the order of the rows.
        TapNode("Rows/Row/Tile");
        for (auto const& score : scores) {
            TapNode(score[0] == 'x' ? "PickUp" : "Key" + score.substr(0, 1));
            Settle();
            // The question about a life doesn't come with every score. Its first button spends
            // one, the second doesn't.
            if (FindNode("Choice"))
                Tap(FindNode("Choice")->Child(score.ends_with('e') ? 0 : 1)->WorldRect().Center());
            Settle();
        }
    }

    static int Hole() { return GameSession::GameManager::CurrentHole(); }
    static std::string TextOf(Stage::Node const* node) { return node->GetComponent<Stage::Label>()->Text(); }
    Stage::Node* Row(int row) { return FindNode("Sheet")->Find("Rows")->Child(row); }
    std::string RowText(int row, std::string_view path) { return TextOf(Row(row)->Find(path)); }
    std::string Tile(int row) { return RowText(row, "Tile/Label"); }

    // The cell that stands in line with the row.
    Stage::Node* Cell(int row, int hole)
    {
        for (auto const column : FindNode("Sheet")->GetComponentsInChildren<HoleColumn>()) {
            for (auto const cell : column->GetNode()->GetComponentsInChildren<ScoreObject>()) {
                // Cells hang below their column and not below a row, so they are matched by
                // height, with less than one unit of tolerance.
                auto const offset = cell->GetNode()->WorldRect().Center().Y - Row(row)->WorldRect().Center().Y;
                if (column->HoleNumber() == hole && std::abs(offset) < 1)
                    return cell->GetNode();
            }
        }
        // FAIL ends the test, so the return below is never reached.
        FAIL("No cell in line with row ", row, " on hole ", hole);
        return nullptr;
    }

    // "Maja Falk: 1UP" for each badge beside a row, else only its text.
    std::vector<std::string> Standings()
    {
        std::vector<std::string> standings;
        auto const rows = FindNode("Sheet")->Find("Rows");
        for (auto const& match : FindNode("Sheet")->Find("Matches")->Children()) {
            auto const badge = match->Find("Standing");
            // A match whose badge is hidden adds no entry, so the list can be shorter than the
            // number of matches.
            if (!badge->IsSelfActive())
                continue;
            std::string name;
            for (int row = 0; row < rows->ChildCount(); ++row) {
                if (std::abs(Row(row)->WorldRect().Center().Y - badge->WorldRect().Center().Y) < 1)
                    name = RowText(row, "Names/Name") + ": ";
            }
            standings.push_back(name + TextOf(badge->Find("Label")));
        }
        return standings;
    }
};

}

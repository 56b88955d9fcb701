/*
 * Sets up a round on the device and the server and reads its leaderboard and final cards as plain
 * text. Begin comes first, as it builds the game from Options, makes it the current one, syncs it
 * and collects Ids. Then OpenBoard or OpenFinalCards shows a page, and RowOf, HeadOf and CardOf
 * look up a player's row on the board by name.
 */
#pragma once

#include "Lark/GameSession/RoundTest.h"
#include "Lark/GameSession/TestGame.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

// A running round, with the real leaderboard and final cards.
struct BoardTest : GameSession::RoundTest {
    struct Options {
        int64_t Format = Game::GameFormat::StrokePlayIndividual;
        int64_t Side = Game::GameFormat::NoSide;
        int Players = 4; // The golfer, then "Guest 1" and so on.
        // A new group starts after this many players: five players make a group of four and one of
        // one.
        int GroupSize = 4;
        bool UseHandicaps = false;
        Game::HolesType Holes = Game::HolesType::Full18;
        // Runs when the players are in and before the sync, so the server receives what it alters.
        std::function<void(Game::GameEvent&)> Change;
    };

    BoardTest()
    {
        Stage::Templates::ForgetDefined("UI/Views/GameLeaderboards");
        Stage::Templates::ForgetDefined("UI/Results/Scorecard");
    }

    void Begin(Options const& options)
    {
        using Game::GameFixture;
        DateTime const start(2999, 6, 1, 8);
        Current = std::make_shared<Game::GameEvent>(Device::IdGenerator::Next(), "Saturday", Me, "WHS", start);
        auto const round = Current->AddRound(Device::IdGenerator::Next(), start, *GameFixture::MakeCourse(1001), true);
        round->SetHolesType(options.Holes);
        Current->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, options.Format);
        Current->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, options.Side);
        round->PrimaryConfig.UseHandicaps = round->SecondaryConfig.UseHandicaps = options.UseHandicaps;
        for (int index = 0; index < options.Players; ++index) {
            if (index % options.GroupSize == 0)
                Game::GroupUtils::AddGroupToRound(*Current, round, /*ignoreEvent=*/true);
            auto const player = index == 0 ? GameFixture::MakePlayer(Me) : Testing::MakeGuest(std::to_string(index));
            player->FirstName = "Guest";
            // Plus handicaps are positive here: 4 shows as +4.0 on a card, while -10 is an
            // ordinary handicap of ten.
            player->Hcp = index == 1 ? 4 : -10; // The first guest has a plus handicap.
            REQUIRE(Current->AddPlayer(round, player, Current->Groups.back(), player->Hcp, nullptr, 0,
                /*addToNewTeam=*/false, Handicaps::WHSRoundStatus::NONE, round->DefaultTeeboxId().Men));
        }
        if (options.Change)
            options.Change(*Current);
        Current->SetIsConfigured(true);
        GameSession::GameManager::SetGame(Current, round, Group(), /*invokeEvents=*/true);
        REQUIRE(!Await(GameSession::GameManager::ForceIndependentSync()));
        Settle();
        // Ids follow the groups and the order within them, which gives a test the user id that
        // belongs in a route.
        Ids.clear();
        for (auto const& group : Current->Groups) {
            for (auto const& player : group->GetPlayersInOrder())
                Ids.push_back(player.UserId);
        }
    }

    void OpenBoard(std::string const& suffix = {})
    {
        Open("/leaderboards/" + std::to_string(Round()->Id()) + suffix);
        Settle();
    }

    // The flags end the route. With "true/false" the button that ends the round shows, with
    // "false/false" it doesn't.
    void OpenFinalCards(std::string const& flags = "true/false")
    {
        Open("/scorecard/" + std::to_string(Me) + "/" + std::to_string(Round()->Id()) + "/" + flags);
        Settle();
    }

    // The texts that show below a node, without icons, joined by "|".
    static std::string TextsOf(Stage::Node const* node)
    {
        std::string texts;
        if (!node)
            return texts;
        for (auto const* const label : node->GetComponentsInChildren<Stage::Label>()) {
            // Icon glyphs sit in the private use area of Unicode; U+E000 to U+EFFF begin with the
            // byte EE in UTF-8.
            if (!label->Text().empty() && !label->Text().starts_with('\xEE'))
                texts += (texts.empty() ? "" : "|") + label->Text();
        }
        return texts;
    }

    // The row of the board that has this name.
    Stage::Node* RowOf(std::string const& name)
    {
        for (auto const& row : FindNode("List/Rows")->Children()) {
            auto const label = row->IsActiveInHierarchy() ? row->FindDeep("Name") : nullptr;
            if (label && TextsOf(label) == name)
                return row.get();
        }
        // FAIL ends the test by an exception, so HeadOf and CardOf can use the row without a
        // check.
        FAIL("No row of ", name, " in\n", Screen());
        return nullptr;
    }

    std::string HeadOf(std::string const& name) { return TextsOf(RowOf(name)->Find("Head")); }
    std::string CardOf(std::string const& name, std::string_view part) { return TextsOf(RowOf(name)->FindDeep(part)); }
};

}

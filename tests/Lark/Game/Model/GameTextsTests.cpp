/*
 * Checks the texts that the game shows for formats, settings, players, teams, rounds and groups.
 * The expected strings are written out in full, so changed wording in the language files shows up
 * here as a failure. The current language is shared state: a case resets it before it compares
 * English texts, and one that switches to German resets it again at its end. Names come from a
 * small game built in memory, which the last case changes step by step, so the order of its checks
 * matters.
 */
#include <doctest/doctest.h>

#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Game/Model/Wording/GameLocalizationUtils.h"
#include "Lark/Texts/Languages.h"

using namespace Lark;
using namespace Lark::Game::GameLocalizationExtensions;
using namespace Lark::Texts;
using Game::GameLocalizationUtils::Formats;
using Game::GameLocalizationUtils::Names;

TEST_CASE("Formats have their titles, and no format has none")
{
    Languages::Reset();
    // Id 0 must give an empty text from each of these functions, not a placeholder or the bare
    // name of a term.
    for (auto const& text : {Formats.GetTitle(0), Formats.GetSubTitle(0), Formats.GetHeaderText(0),
             Formats.GetDescription(0, "Some"), Formats.GetTournamentTitle(0), Formats.GetTournamentSubTitle(0)})
        CHECK(text.empty());
    CHECK(Formats.GetFullTitle(4) == "Stroke play Better ball");
    // Without a subtitle the full title has no blank at its end, while the setup title of format 2
    // below keeps one.
    CHECK(Formats.GetFullTitle(13) == "Skins");
    CHECK(Formats.GetGameSetupTitle(2) == "Stroke play ");
    CHECK(Formats.GetGameSetupTitle(4) == "Stroke play Better ball");
    CHECK(Formats.GetTournamentTitle(23) == "Singles");
    CHECK(Formats.GetTournamentSubTitle(23) == "Match play");
    CHECK(Formats.GetPlayersModeText(2) == "Individual");
    CHECK(Formats.GetPlayersModeText(4) == "Pair");
    CHECK(Formats.GetPlayersModeText(8) == "Team");

    for (auto const& format : Game::GameFormatSettings::All()) {
        auto const id = Game::GameFormatSettings::GetCardId(&format);
        // Formats that the mobile client does not offer may lack a description. For the others the
        // id is printed on failure.
        if (!format.UnavailableInMobileClient)
            CHECK_MESSAGE(!Formats.GetDescription(id).empty(), id);
    }
}

TEST_CASE("The summary of a format lists the settings that it has")
{
    Languages::Reset();
    Game::GameFormatConfig config{.UseHandicaps = true, .HandicapPercentage = 95, .TieBreakRule = "countback"};
    // The order of the lines is part of the expected text. The format is passed by its id, as this
    // configuration was not made for one.
    CHECK(Formats.BuildGameFormatOptionsList(2, config, true)
        == "Tie-break: <b>Countback</b>\nUse handicaps: <b>ON</b>\nPlaying handicaps: <b>OFF</b>\n"
           "Allowance: <b>95%</b>\n");
    // Playing handicaps and allowance depend on handicaps being used, so both lines vanish
    // although the 95 is still set.
    config.UseHandicaps = false;
    CHECK(Formats.BuildGameFormatOptionsList(2, config, true)
        == "Tie-break: <b>Countback</b>\nUse handicaps: <b>OFF</b>\n");
    auto const always = Formats.BuildGameFormatOptionsList(14, config, true);
    // Format 14 reports handicaps as on even though the configuration has them off, and no
    // allowance follows.
    CHECK(always.ends_with("Use handicaps: <b>ON</b>\n"));

    REQUIRE(Languages::SetCurrent("de"));
    // Labels and values are both translated, while the bold tags and line breaks stay the same.
    CHECK(Formats.BuildGameFormatOptionsList(2, config, true)
        == "Bei Gleichstand: <b>Kartenstechen</b>\nHandicaps verwenden: <b>AUS</b>\n");
    Languages::Reset();
}

TEST_CASE("Players, teams, groups and rounds have the names that the screen asks for")
{
    Languages::Reset();
    Game::GameEvent game;
    auto const player = std::make_shared<Game::Player>();
    player->UserId = 7;
    player->FirstName = "Jane";
    player->LastName = "Smith";
    player->Team.Id = 40;
    game.Players.push_back(player);
    auto const team = std::make_shared<Game::Team>();
    team->Id = 40;
    team->SetName("TEAM 4");
    game.Teams.push_back(team);
    game.SetName("Spring Cup");

    CHECK(GetPlayerName(&game, 7, NameDisplayModeFirstNameOnly) == "Jane");
    CHECK(GetPlayerName(&game, 7, NameDisplayModeInitFirst) == "J. Smith");
    CHECK(GetPlayerName(&game, 7, NameDisplayModeInitLast) == "Jane S.");
    CHECK(GetPlayerName(&game, 7, NameDisplayModeInitBoth) == "J. S.");
    CHECK(GetPlayerName(&game, 7, "") == "Jane Smith");
    // The id 40 belongs to no player, so the name of the team with that id is returned. For 41
    // there is neither, which gives an empty text.
    CHECK(GetPlayerName(&game, 40, "") == "TEAM 4");
    CHECK(GetPlayerName(&game, 41, "").empty());
    CHECK(GetPlayerName(nullptr, 7, "").empty());
    CHECK(GetFirstName(game, 7) == "Jane");
    // A second Jane makes the first name ambiguous, so from here on the initial of the last name
    // is added. Before, "Jane" was enough.
    game.Players.push_back(std::make_shared<Game::Player>());
    game.Players.WithRemoved().back()->FirstName = "Jane";
    CHECK(GetFirstName(game, 7) == "Jane S.");
    player->LastName.clear();
    // With no last name, the second initial goes together with its blank and full stop.
    CHECK(GetPlayerName(&game, 7, NameDisplayModeInitBoth) == "J.");

    auto const round = std::make_shared<Game::EventRound>();
    round->SetId(2);
    game.Rounds = {std::make_shared<Game::EventRound>(), round};
    // The round is named only once the game is marked as having several. Two entries in Rounds are
    // not enough.
    CHECK(GetDisplayName(game, round) == "Spring Cup");
    game.IsMultiround = true;
    CHECK(GetDisplayName(game, round) == "Spring Cup R2");
    CHECK(GetRoundDisplayName(game, round) == "Round 2");

    Game::RoundGroup group(1, "Group 2", 1, 1, {});
    REQUIRE(Languages::SetCurrent("de"));
    // A standard name is translated and keeps its number. A name that someone chose, such as the
    // one below, is left as it is.
    CHECK(GetLocalizedName(&group) == "Gruppe 2");
    group.SetName("Early birds");
    CHECK(GetLocalizedName(&group) == "Early birds");
    // The cast gives the null pointer a type to pick the function by. A missing group yields the
    // given fallback.
    CHECK(GetLocalizedName(static_cast<Game::RoundGroup*>(nullptr), "None") == "None");
    Languages::Reset();
}

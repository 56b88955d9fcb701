/*
 * Plays 40 random games of 150 steps and checks after each step that the lists of the game still
 * agree. Act picks a round and a group and then one edit, at times with removed or null arguments.
 * Now and then the engine has to load the game and give its leaderboards, and at the end the game
 * is written, read and written again. The numbers come from one seeded generator, and a failure
 * names its seed and step.
 */
#include <doctest/doctest.h>

#include <functional>
#include <random>

#include "Core/Json.h"
#include "Lark/Game/GameFixture.h"
#include "Lark/Game/Model/Engine/GameEngineBridge.h"
#include "Lark/Game/Model/Operations/GameInvariants.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"

using namespace Lark;
using namespace Lark::Game;

namespace {

// Somebody who sets up a game and plays it without any plan.
struct RandomGame : GameFixture {
    // The standard fixes the sequence that mt19937 gives for a seed. Each draw moves it on, so an
    // added or removed Pick changes what the later steps of a seed do.
    std::mt19937 Random;

    explicit RandomGame(unsigned seed) : Random(seed) {}

    // Gives 0 to count - 1. The count must be positive, as a modulo by zero is undefined.
    int Pick(int count) { return int(Random() % unsigned(count)); }

    // An empty list gives T(), which is null for a pointer and 0 for an id, and draws no number.
    // Callers have to expect this.
    template<typename T>
    T PickOf(std::vector<T> const& items)
    {
        return items.empty() ? T() : items[size_t(Pick(int(items.size())))];
    }

    // Users, and players who were made here.
    int64_t PickUserId() { return Pick(4) == 0 ? -1000 - Pick(10) : 1 + Pick(40); }

    int64_t PickFormat()
    {
        auto const formats = Game::GameFormatSettings::GetAllSorted(/*isPrimary=*/true, EventType::None);
        return formats[size_t(Pick(int(formats.size())))]->Id;
    }

    void SetFormats()
    {
        int64_t const primary = PickFormat();
        // This is 0 if the primary format has no side games; format 1 is taken then.
        int64_t const side = PickOf(Game::GameFormatSettings::Get(primary)->SideGamesEnabled);
        // Drawn once, so that both formats are set in the same way.
        bool const init = Pick(3) == 0;
        Game->SetFormat(Round->Id(), true, Game::GameFormatSettings::GetDefaultConfig(primary), init);
        Game->SetFormat(Round->Id(), false, Game::GameFormatSettings::GetDefaultConfig(side ? side : 1), init);
    }

    void AddPlayer()
    {
        auto const group = PickOf(Game->GetGroups(Round->Id()));
        if (!group || int(group->GetPlayers().size()) >= Round->MaxPlayersInGroup())
            return;
        int64_t const userId = PickUserId();
        // Either a new object or whatever the game has for this user. With few ids to choose from,
        // the same user soon comes up again.
        auto const player = Pick(2) ? MakePlayer(userId) : Game->GetPlayer(userId, true);
        // The team may be a removed one or belong to another group, or be null if there is none,
        // and AddPlayer has to cope with it.
        Game->AddPlayer(Round, player, group, -12.3, PickOf(Game->Teams.WithRemoved()), Pick(5), Pick(2) == 0,
            Handicaps::WHSRoundStatus::NONE, 120);
    }

    void EnterScore()
    {
        auto const group = PickOf(Game->GetGroups(Round->Id()));
        auto const player = group ? PickOf(group->GetPlayers()) : PlayerRef();
        if (!player.IsValid())
            return;
        auto const score = std::make_shared<HoleScore>();
        score->RoundId = Round->Id();
        score->HoleNumber = 1 + Pick(18);
        // About one score in three is entered for the team instead of the player.
        score->UserId = Pick(3) ? player.UserId : TeamOf(player.UserId);
        // From -1 to 7, where -1 clears the hole.
        score->Strokes = Pick(9) - 1;
        score->Putts = Pick(4) - 1;
        Game->TryAddHoleScore(score, false);
    }

    void Act()
    {
        // Round is a member that outlives this call: the helpers act on it, and the test loads the
        // engine with the round picked last.
        Round = PickOf(Game->Rounds.WithRemoved());
        // Null if the round has no groups. Cases 2, 3, 9 and 10 pass it on unchecked, so those
        // methods have to bear a null group.
        auto const group = PickOf(Game->GetGroups(Round->Id()));
        // Numbers 0 to 17 have cases of their own; the other 22 of 40 add a player or enter a
        // score, so that there is something for the rarer edits to act on.
        switch (Pick(40)) {
        case 0:
            return SetFormats();
        case 1:
            Game->SetCourse(Round, MakeCourse(12 + Pick(3), {"Europe/Helsinki", 200}));
            return;
        case 2:
            return Game->DeleteGroup(group, Pick(2) == 0);
        case 3:
            return Game->DeleteGroupAndPlayers(group, Pick(2) == 0);
        case 4:
            return Game->DeletePlayer(PickUserId());
        case 5:
            return Game->DeleteTeam(PickOf(Game->Teams.WithRemoved()), false);
        case 6:
            return TeamUtils::RemoveOrphanTeams(*Game, false);
        case 7:
            GameTimeUtils::SetTimeForRound(*Game, Round, TimeSpan(6 + Pick(12), 10 * Pick(6), 0));
            return;
        case 8:
            return Game->AddPlayerToPool(MakePlayer(PickUserId()), false);
        case 9:
            Game->EnsureGroupValidity(Round, group);
            return;
        case 10:
            return Game->ReorderPlayers(Round, group);
        case 11:
            // From 2 to 5, but not below the number of players in the picked group.
            return Round->SetGroupSize(std::max(2 + Pick(4), int(group ? group->GetPlayers().size() : 0)));
        case 12:
        case 13:
        case 14:
            if (Game->GetGroups(Round->Id()).size() < 8)
                AddGroup();
            return;
        case 15:
        case 16:
        case 17:
            return Game->SwapPlayers(
                Round, PickOf(Game->Players.WithRemoved()), PickOf(Game->Players.WithRemoved()), Pick(2) == 0);
        default:
            return Pick(2) ? AddPlayer() : EnterScore();
        }
    }
};

std::string Write(GameEvent const& game) { return Json::Write(game, {.ForRequest = true}); }

}

TEST_CASE("Whatever is done to a game, its lists agree, it can be written and read, and the engine scores it")
{
    for (unsigned seed = 1; seed <= 40; ++seed) {
        CAPTURE(seed);
        RandomGame random(seed);
        for (int step = 0; step < 150; ++step) {
            CAPTURE(step);
            random.Act();
            // Checking at each step makes the step in the message the one that broke the game, not
            // a later one that suffered from it.
            REQUIRE(GameInvariants::FindFaults(*random.Game) == std::set<std::string>());
            // Steps 0, 10, 20 and so on, and only with at least one player and one team.
            if (step % 10 == 0 && GroupUtils::HasAnyPlayers(*random.Game) && !random.Game->Teams.empty()) {
                auto const error = GameEngineBridge::LoadGame(*random.Game, random.Round->Id(), 0);
                // Null means success. doctest builds the message only when the check fails, so
                // error isn't dereferenced otherwise.
                REQUIRE_MESSAGE(!error, error->Message);
                REQUIRE(GameEngineBridge::GetLeaderboard(true) != nullptr);
                REQUIRE(GameEngineBridge::GetLeaderboard(false) != nullptr);
            }
        }

        auto const text = Write(*random.Game);
        auto const again = Json::Read<GameEventPtr>(text);
        REQUIRE(!again.HasError());
        // Comparing text covers only what is written, so the groups of the teams get a comparison
        // of their own below.
        REQUIRE(Write(*again.Value()) == text);
        // Reading finds the groups of the teams as they were.
        for (auto const& team : random.Game->GetTeams()) {
            if (!TeamUtils::HasPlayers(*random.Game, team->Id))
                continue;
            CAPTURE(team->Id);
            auto const byId = [](RoundGroupRef const& left, RoundGroupRef const& right) {
                return left.GroupId < right.GroupId;
            };
            // These are copies, so sorting leaves the game as it is. The order of the groups
            // doesn't matter here, only which ones there are.
            auto groups = team->TeamGroups;
            auto groupsAgain = again.Value()->GetTeamById(team->Id)->TeamGroups;
            std::ranges::sort(groups, byId);
            std::ranges::sort(groupsAgain, byId);
            CHECK(groups == groupsAgain);
        }
    }
}

/*
 * Builds a small game for tests, with a simulated clock and with preferences in memory. The
 * constructor makes the game, its round with the id 9 and the formats; AddGroup, Add and
 * AddGroupOf then bring in groups and players, whose teams follow from the format. User ids decide
 * gender, handicap and tees, so a test foresees these numbers by its choice of ids.
 */
#pragma once

#include <string>
#include <vector>

#include "Device/Clock.h"
#include "Device/Preferences.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"

namespace Lark::Game {

// A game of one round on a full course, without groups. Its clock stands at noon of May 1, 2026, in universal time.
struct GameFixture {
    Device::StandIn<Device::MemoryPreferences> Preferences;
    Device::StandIn<Device::SimulatedClock> Clock;
    GameEventPtr Game = std::make_shared<GameEvent>(5001, "Saturday", 1, "WHS", DateTime(2026, 5, 2, 8));
    EventRoundPtr Round;

    explicit GameFixture(int64_t format = Game::GameFormat::StrokePlayIndividual)
    {
        Clock->Now = DateTime(2026, 5, 1, 12);
        Round = Game->AddRound(9, DateTime(2026, 5, 2, 8), *MakeCourse(12), false);
        // True stands for the primary game, false for the one beside it.
        Game->SetFormatWithDefaultOptions(Round, true, format);
        Game->SetFormatWithDefaultOptions(Round, false, Game::GameFormat::NoSide);
    }

    // The tees are for men, 10 * id, and for women, 10 * id + 1.
    static Courses::CoursePtr MakeCourse(int64_t id, Timezone zone = {})
    {
        auto const course = std::make_shared<Courses::Course>();
        course->CourseId = id;
        course->CourseName = "Course " + std::to_string(id);
        course->ClubTimezone = zone;
        auto& card = course->Scorecard.emplace();
        // The pars repeat 4, 5, 3, which makes 36 for nine holes and 72 for the course.
        for (int hole = 1; hole <= 18; ++hole)
            card.Holes.push_back({hole, 3 + hole % 3, hole, 19 - hole, {}});
        card.Teeboxes = {{10 * id, 72, 74.1, 130, 133, "Yellow"}, {10 * id + 1, 69.5, 71.2, 120, 126, "Red"}};
        card.DefaultTeeboxId = {10 * id, 10 * id + 1};
        return course;
    }

    static PlayerPtr MakePlayer(int64_t userId)
    {
        auto const player = std::make_shared<Player>();
        player->UserId = userId;
        player->FirstName = "Player";
        player->LastName = std::to_string(userId);
        // The ids of guests begin at a random place, so nothing follows from them.
        player->Gender = userId < 0 || userId % 2 ? Gender::male : Gender::female;
        // Player 2 gets -2.4, player 31 gets -1.4 since 31 % 30 is 1, and a guest gets -10.4.
        player->Hcp = userId < 0 ? -10.4 : -double(userId % 30) - 0.4;
        return player;
    }

    RoundGroupPtr AddGroup() { return GroupUtils::AddGroupToRound(*Game, Round, false); }

    // False means that the player found no place.
    bool Add(int64_t userId, RoundGroupPtr const& group, int order = 0, bool addToNewTeam = false)
    {
        auto const player = MakePlayer(userId);
        // The tees follow the gender: on course 12 men get 120 and women 121.
        return Game->AddPlayer(Round, player, group, player->Hcp, nullptr, order, addToNewTeam,
            Handicaps::WHSRoundStatus::NONE, Round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(player->Gender));
    }

    RoundGroupPtr AddGroupOf(std::vector<int64_t> const& userIds)
    {
        auto const group = AddGroup();
        for (int64_t const userId : userIds)
            Add(userId, group);
        return group;
    }

    int64_t TeamOf(int64_t userId) const
    {
        auto const player = Game->GetPlayer(userId);
        return player ? player->Team.Id : 0;
    }
};

}

/*
 * Puts together a game with one round, from the course over the start time and the formats to the
 * player. Without a user or a home course it goes on with an empty Course, and without a user
 * nobody is added to the round.
 */
#include "Lark/GameSession/Services/GameTestUtils.h"

#include "Device/IdGenerator.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Courses/Model/SlopeRule.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::GameSession::GameTestUtils {

using namespace Courses;

Game::GameEventPtr GetGame()
{
    auto const user = Shell::SignedInUser();
    auto const homeCourse = user ? Services::Need<CourseAPI>().GetByClubId(std::to_string(user->HomeClubId)) : nullptr;
    auto const course = homeCourse ? *homeCourse : Course();
    // The day is the club's, not the device's: at 23:00 in UTC, a club two hours ahead already has
    // 01:00, and gets noon of that next day.
    auto const now = TimezoneUtils::GetCurrentTimeInZone(course.ClubTimezone);
    auto const noon = DateTimeOffsetUtils::ChangeTime(now, TimeSpan::FromHours(12));
    auto const start = TimezoneUtils::WithZone(noon, course.ClubTimezone);

    auto const game = std::make_shared<Game::GameEvent>(Device::IdGenerator::Next(), "TestGame",
        Shell::SignedInUserId(), SlopeRuleUtils::ConvertToString(SlopeRule::EU), start);
    // The round has to exist before the formats and the player, as both are set on it.
    auto const round = game->AddRound(Device::IdGenerator::Next(), start, course, /*ignoreEvent=*/true);
    game->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, Game::GameFormat::StrokePlayIndividual);
    game->SetFormatWithDefaultOptions(round, /*primaryGame=*/false, Game::GameFormat::StablefordIndividual);
    if (user)
        Game::GroupUtils::AddCreatorToGame(*game, round, MakePlayer(*user));
    return game;
}

}

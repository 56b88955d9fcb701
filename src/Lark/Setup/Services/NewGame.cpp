/*
 * Builds a new game with one round, and moves a round's start to another day or to now.
 * CreateNewGame gives up with null if the round or the creator can't be added. A generated name
 * belongs to one start, so the functions that deal with a new start check whether the name was
 * generated for a different one, and only then make another; a name that doesn't match stays.
 */
#include "Lark/Setup/Services/NewGame.h"

#include "Device/IdGenerator.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Courses/Model/SlopeRule.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/GroupUtils.h"
#include "Lark/Results/Services/UserRoundsService.h"

namespace Lark::Setup {

using namespace Game;

Api::DefaultGameConfig UsualFormats(Api::UserObject const& user)
{
    if (user.DefaultGameConfig.IsValid())
        return user.DefaultGameConfig;
    return {GameFormatSettings::GetDefaultConfig(GameFormat::StrokePlayIndividual),
        GameFormatSettings::GetDefaultConfig(GameFormat::StablefordIndividual)};
}

GameEventPtr CreateNewGame(Api::UserObject const& user, Courses::Course const& course)
{
    auto const start = GameTimeUtils::GetNextStartTimeForNewGame(&course);
    auto const slopeRule = Services::Need<Courses::CountryAPI>().SlopeRuleByCountryId(user.CountryId);
    auto const game = std::make_shared<GameEvent>(Device::IdGenerator::Next(),
        Services::Need<Results::UserRoundsService>().GenerateNameForGame(start), user.UserId,
        Courses::SlopeRuleUtils::ConvertToString(slopeRule), start);
    auto const round = game->AddRound(Device::IdGenerator::Next(), start, course, /*ignoreEvent=*/true);
    if (!round)
        return nullptr;

    auto const formats = UsualFormats(user);
    game->SetFormat(round->Id(), /*isPrimary=*/true, *formats.PrimaryConfig, /*init=*/true);
    game->SetFormat(round->Id(), /*isPrimary=*/false, *formats.SecondaryConfig, /*init=*/true);
    return GroupUtils::AddCreatorToGame(*game, round, MakePlayer(user)) ? game : nullptr;
}

DateTime MoveToDay(GameEvent& game, EventRoundPtr const& round, DateTime day)
{
    // Taken before the date changes. The name was generated for this start; checked against the
    // new one, it would pass for the golfer's own and stay.
    auto const former = GameTimeUtils::GetAdjustedTimeForRound(game, round);
    auto const start = GameTimeUtils::SetDateForRound(game, round, day);
    if (Results::UserRoundsService::IsGeneratedName(game.Name(), former))
        game.SetName(Services::Need<Results::UserRoundsService>().GenerateNameForGame(start, game.Id()));
    return start;
}

void BeginNow(GameEvent& game, EventRoundPtr const& round)
{
    // Carries only the club's time zone, so that now is read on its clock. If the game doesn't
    // have the course, the zone keeps its default.
    Courses::Course place;
    if (auto const course = game.GetCourseById(round->CourseId()))
        place.ClubTimezone = course->ClubTimezone;
    auto const now = GameTimeUtils::GetNextStartTimeForNewGame(&place);
    // Sets the day, and with it the name, before the time of day.
    MoveToDay(game, round, now);
    GameTimeUtils::SetTimeForRound(game, round, now.TimeOfDay());
}

void NameAfterDay(GameEvent& game, EventRoundPtr const& round)
{
    using Results::UserRoundsService;
    auto const start = GameTimeUtils::GetAdjustedTimeForRound(game, round);
    // The name may have been made for the day before or after. With a name for 4 May and a start
    // on 5 May, the check with -1 matches, and the name is made anew.
    auto const isOfOther = [&](int days) {
        return UserRoundsService::IsGeneratedName(game.Name(), start.AddDays(days));
    };
    if (isOfOther(-1) || isOfOther(1))
        game.SetName(Services::Need<UserRoundsService>().GenerateNameForGame(start, game.Id()));
}

}

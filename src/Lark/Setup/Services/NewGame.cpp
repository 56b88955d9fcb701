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

GameEventPtr CreateNewGame(Api::UserObject& user, Courses::Course const& course)
{
    auto const start = GameTimeUtils::GetNextStartTimeForNewGame(&course);
    auto const slopeRule = Services::Need<Courses::CountryAPI>().SlopeRuleByCountryId(user.CountryId);
    auto const game = std::make_shared<GameEvent>(Device::IdGenerator::Next(),
        Services::Need<Results::UserRoundsService>().GenerateNameForGame(), user.UserId,
        Courses::SlopeRuleUtils::ConvertToString(slopeRule), start);
    auto const round = game->AddRound(Device::IdGenerator::Next(), start, course, /*ignoreEvent=*/true);
    if (!round)
        return nullptr;

    auto& formats = user.DefaultGameConfig;
    if (!formats.IsValid()) {
        formats.PrimaryConfig = GameFormatSettings::GetDefaultConfig(GameFormat::StrokePlayIndividual);
        formats.SecondaryConfig = GameFormatSettings::GetDefaultConfig(GameFormat::StablefordIndividual);
    }
    game->SetFormat(round->Id(), /*isPrimary=*/true, *formats.PrimaryConfig, /*init=*/true);
    game->SetFormat(round->Id(), /*isPrimary=*/false, *formats.SecondaryConfig, /*init=*/true);
    return GroupUtils::AddCreatorToGame(*game, round, MakePlayer(user)) ? game : nullptr;
}

}

#include "Lark/RedVsBlue/Screens/Formats/RvBFormatChange.h"

#include <algorithm>

#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Tournaments/Screens/Formats/FormatLosses.h"

namespace Lark::RedVsBlue {

namespace GameFormat = Game::GameFormat;
namespace GameManager = GameSession::GameManager;

namespace {

bool ShouldResetGroups(Game::GameEvent const& game, Game::EventRound const& round, int64_t formatId)
{
    if (round.PrimaryGame() == GameFormat::Undefined || game.GetPlayersByRoundId(round.Id()).size() < 2)
        return false;
    if (formatId == GameFormat::MatchPlayIndividual || round.PrimaryGame() == GameFormat::MatchPlayIndividual)
        return true;
    return Game::RoundUtils::ShouldResetGroupSize(round, /*isPrimary=*/true, formatId)
        && std::ranges::any_of(game.GetGroups(round.Id()), [](auto const& group) {
               return std::ssize(group->GetPlayers()) > Game::GameFormatSettings::DEFAULT_GROUP_SIZE;
           });
}

bool PlaysOwnBall(int64_t formatId)
{
    return formatId == GameFormat::MatchPlayIndividual || formatId == GameFormat::MatchPlayBetterBall;
}

Tournaments::FormatLosses FindLosses(Game::GameEventPtr const& game, Game::EventRound const& round, int64_t formatId)
{
    if (formatId == round.PrimaryGame())
        return {};
    auto const hasScores = [&](Game::RoundGroupPtr const& group) {
        return GameSession::GameScoringUtils::IsAnyScoresEnteredForGroup(game, group);
    };
    return {.Groups = ShouldResetGroups(*game, round, formatId),
        .Scores = PlaysOwnBall(formatId) != PlaysOwnBall(round.PrimaryGame())
            && std::ranges::any_of(game->GetGroups(round.Id()), hasScores)};
}

}

Task<bool> TrySetFormat(bool isPrimary, Game::GameFormatConfig config)
{
    auto const game = GameManager::Current();
    auto round = GameManager::CurrentRound();
    if (!round)
        co_return false;
    auto const losses = isPrimary ? FindLosses(game, *round, config.Id) : Tournaments::FormatLosses();
    bool const isConfirmed = co_await Tournaments::Confirm(game, losses);
    round = GameManager::CurrentRound();
    if (!isConfirmed || !round || game != GameManager::Current())
        co_return false;
    if (losses.Groups) {
        game->DeleteGroups(/*round=*/nullptr, /*ignoreEvent=*/true);
        game->DeleteTeams(/*ignoreEvent=*/true);
    }
    Setup::FormatChoice::Apply(*game, *round, isPrimary, config);
    co_return true;
}

}

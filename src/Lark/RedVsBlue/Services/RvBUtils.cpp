#include "Lark/RedVsBlue/Services/RvBUtils.h"

#include <algorithm>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Device/IdGenerator.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Courses/Model/CourseExtensions.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Courses/Services/CourseAPI.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Services/NewRounds.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

namespace Lark::RedVsBlue::RvBUtils {

using Courses::CoursePtr;
using Game::GameEventPtr;
using Game::PlayerPtr;
using Game::SuperGameEventPtr;
namespace NewRounds = Tournaments::NewRounds;
namespace TournamentDeletion = Tournaments::TournamentDeletion;

namespace {

constexpr int SlotsInGroup = 4;

Game::SuperTeamPtr MakeSide(int64_t id, std::string name)
{
    auto side = std::make_shared<Game::SuperTeam>();
    side->Id = id;
    side->SetName(std::move(name));
    return side;
}

PlayerPtr FindTeamMate(Game::GameEvent const& game, Game::RoundGroup const& group, Game::Player const& player)
{
    for (auto const& other : game.GetPlayersByGroupId(group.Id())) {
        if (other->SuperTeam.Id == player.SuperTeam.Id)
            return other;
    }
    return nullptr;
}

PlayerPtr FindOpponent(Game::GameEvent const& game, Game::RoundGroup const& group, int slot)
{
    if (slot < 1 || slot > SlotsInGroup)
        return nullptr;
    int const facing = slot % 2 == 1 ? slot + 1 : slot - 1;
    for (auto const& entry : group.GetPlayers()) {
        if (entry.Order == facing)
            return game.GetPlayer(entry.UserId);
    }
    return nullptr;
}

}

SuperGameEventPtr CreateSuperGame(std::string eventName, bool isPrivate)
{
    auto event = std::make_shared<Game::SuperGameEvent>(
        Device::IdGenerator::Next(), std::move(eventName), Shell::SignedInUserId(), Device::Clock::Get().UtcNow());
    event->SetIsPrivate(isPrivate);
    event->TournamentType = Game::TournamentUtils::RvB;
    event->SetPlayerLimit(Tournaments::UserTournamentUtils::MaxPlayerCount);
    event->SuperTeams = {MakeSide(RedTeamId, RedTeamName), MakeSide(BlueTeamId, BlueTeamName)};
    if (auto const user = Shell::SignedInUser())
        event->AddPlayer(Api::MakePlayer(*user), /*superTeam=*/nullptr, /*ignoreEvent=*/true);
    return event;
}

// With the first number that no round has: others may have been removed.
static std::string GetNextRoundName(Game::SuperGameEvent const& event)
{
    std::string name;
    int number = 0;
    do {
        name = Format::Text("{0} Round {1}", event.Name(), ++number);
    } while (std::ranges::count(event.Children, name, &Game::RelatedGame::Name) > 0);
    return name;
}

Task<Result<GameEventPtr>> CreateRoundForSuperGame(SuperGameEventPtr parent)
{
    if (!parent)
        co_return Error::InvalidGame();
    if (std::ssize(parent->Children) >= Tournaments::UserTournamentUtils::MaxRoundCount)
        co_return Error::InvalidRound();
    auto const user = Shell::SignedInUser();
    auto const course = co_await GetDefaultCourse(parent);
    if (course.HasError())
        co_return course.Error();

    auto const slopeRule = Services::Need<Courses::CountryAPI>().SlopeRuleByCountryId(user->CountryId);
    auto const game = std::make_shared<Game::GameEvent>(Device::IdGenerator::Next(), GetNextRoundName(*parent),
        parent->CreatorId, Courses::SlopeRuleUtils::ConvertToString(slopeRule), Device::Clock::Get().UtcNow());
    auto const round = game->AddRound(Device::IdGenerator::Next(), NewRounds::GetDefaultStartTime(*course.Value()),
        *course.Value(), /*ignoreEvent=*/true);
    game->SetFormatWithDefaultOptions(round, /*primaryGame=*/true, Game::GameFormat::MatchPlayIndividual);
    game->SetIsConfigured(true);
    co_return game;
}

Task<Result<GameEventPtr>> AddRoundToSuperGame(GameEventPtr newRound, SuperGameEventPtr parent)
{
    if (!parent)
        co_return Error::InvalidGame();
    auto& games = Services::Need<GameSession::GameService>();
    int const session = games.SessionNumber();
    auto const current = GameSession::GameManager::Current();
    auto const added = co_await games.RvBService.AddChild(parent->Id(), newRound);
    // The user may have gone on to another game or event meanwhile.
    if (added.HasError() || session != games.SessionNumber())
        co_return added;
    if (GameSession::GameManager::Current() == current)
        GameSession::GameManager::Load(added.Value(), /*roundId=*/{}, {.RouteToGame = true});
    if (games.RvBService.CurrentSuperGameEvent()->Id() == parent->Id())
        TaskUtils::Forget(games.RvBService.Refresh(/*forceSync=*/false));
    co_return added;
}

Task<Result<CoursePtr>> GetDefaultCourse(SuperGameEventPtr const& parent)
{
    if (!parent)
        return Task<Result<CoursePtr>>::FromValue(Error::InvalidGame());
    auto const& children = parent->Children;
    bool const hasRound = !children.empty() && !children.back().Rounds.empty();
    return NewRounds::FetchDefaultCourse(
        hasRound ? children.back().Rounds.front().Course.Id : 0, TryGetFallbackCourse());
}

CoursePtr TryGetFallbackCourse()
{
    using namespace Courses::CourseExtensions;
    auto const user = Shell::SignedInUser();
    auto const courses =
        FilterByCountry(FilterInvalid(Services::Need<Courses::CourseAPI>().GetCourseList()), user ? user->Country : "");
    return courses.empty() ? nullptr : std::ranges::min(courses, {}, &Courses::Course::CourseName);
}

bool HasPlayersWithoutSuperTeam(GameEventPtr const& game)
{
    return game
        && std::ranges::any_of(game->GetPlayers(), [](PlayerPtr const& player) { return player->SuperTeam.Id == 0; });
}

std::vector<PlayerPtr> GetUnassignedPlayers(GameEventPtr const& game, Game::EventRoundPtr const& round, int64_t teamId)
{
    if (!game || !round)
        return {};
    auto players = game->GetUnassignedPlayersByRoundId(round->Id());
    std::erase_if(players, [&](PlayerPtr const& player) { return teamId != 0 && player->SuperTeam.Id != teamId; });
    return players;
}

int GetUnassignedPlayerCount(GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    auto const hasSide = [](PlayerPtr const& player) { return player->SuperTeam.Id != 0; };
    return int(std::ranges::count_if(GetUnassignedPlayers(game, round, /*teamId=*/0), hasSide));
}

Game::TeamPtr FindTeamForPlayer(
    Game::GameEvent& game, Game::RoundGroupPtr const& group, PlayerPtr const& player, bool isTeamGame, int order)
{
    if (!group || !player)
        return nullptr;
    auto const other = isTeamGame ? FindTeamMate(game, *group, *player) : FindOpponent(game, *group, order);
    return other ? game.GetTeamById(other->Team.Id) : Game::TeamUtils::GetFirstFreeTeam(game, group->Id());
}

void NormalizeMatchNames(Game::GameEvent const& game, int64_t roundId)
{
    auto const round = game.GetRoundById(roundId);
    if (!round || round->PrimaryGame() != Game::GameFormat::MatchPlayIndividual)
        return;
    std::string const word(Game::TeamUtils::MatchName);
    int firstNumber = 1;
    for (auto const& group : game.GetGroups(roundId)) {
        for (auto const& team : game.GetTeamsByGroupId(group->Id())) {
            auto const players = game.GetPlayersByTeamId(team->Id);
            bool const isFirst =
                std::ranges::any_of(players, [](PlayerPtr const& player) { return player->Team.Order < 3; });
            team->SetName(
                players.empty() ? word : Format::Text("{0} {1}", word, isFirst ? firstNumber : firstNumber + 1));
        }
        firstNumber += 2;
    }
}

Stage::Color GetTeamColor(int64_t teamId) { return Tournaments::Sides::GetColor(teamId); }

Task<> OpenDeleteConfirmation(int64_t roundId, int64_t parentId, TournamentDeletion::OnDone onDone)
{
    return TournamentDeletion::OfferChoice("/rvb/roundmanagement/", roundId, parentId, std::move(onDone));
}

}

/*
 * Builds a user's tournament and keeps its rounds in step with the formats of its RoundTemplate.
 * New rounds copy both formats from the template, and a later change of the template is copied to
 * the rounds that aren't over. A caller that changes a format first asks ShouldNotifyForScoreLoss
 * and ShouldResetRoundGroups, passes the answers to ResetRounds, and then sets the format, as the
 * questions compare the new format with the one still in the template. The other functions fill
 * teams and choose a course for a new round.
 */
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

#include <algorithm>

#include "Core/CollectionExtensions.h"
#include "Device/Clock.h"
#include "Device/IdGenerator.h"
#include "Lark/Courses/Services/CountryAPI.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Maps/Services/LocationService.h"
#include "Lark/Setup/Services/CourseSortingUtils.h"
#include "Lark/Setup/Services/FormatChoice.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Services/NewRounds.h"

namespace Lark::Tournaments::UserTournamentUtils {

using Courses::CoursePtr;
using Game::GameEventPtr;
using Game::GameFormatConfig;
namespace GameFormat = Game::GameFormat;
namespace Formats = Game::GameFormatSettings;

namespace {

// The scores of a shared ball mean nothing where players have their own, or share one in another way.
bool KeepsScores(int64_t formerId, int64_t formatId)
{
    // Without a shared ball in either format, the scores stay. Otherwise both formats must be
    // known and of the same Kind; an id that has no settings counts as a loss.
    if (!Formats::IsCombinedTeamGame({formerId, formatId}))
        return true;
    auto const* const former = Formats::Get(formerId);
    auto const* const format = Formats::Get(formatId);
    return former && format && former->Kind == format->Kind;
}

// Goes through the teams in order, removed ones included, and takes the first below the limit.
// With a limit of 2 and teams of 2, 1 and 0 players, the second is taken. A game without a
// template is treated as individual stroke play without a side game.
Game::TeamPtr FindOrAddTeam(Game::GameEvent& game)
{
    auto const& roundTemplate = game.RoundTemplate;
    int64_t const primaryId = roundTemplate ? roundTemplate->PrimaryGame() : GameFormat::StrokePlayIndividual;
    int64_t const sideId = roundTemplate ? roundTemplate->SecondaryGame() : GameFormat::NoSide;
    auto const primary = Formats::Get(primaryId);
    int const limit = primary ? primary->GetMaxTeamSize(Formats::Get(sideId)) : Formats::DEFAULT_MAX_PLAYERS_IN_TEAM;
    for (auto const& team : game.Teams.WithRemoved()) {
        if (std::ssize(game.GetPlayersByTeamId(team->Id)) >= limit)
            continue;
        // A removed team that is taken up again may bear the name of a former format, so it is
        // named anew: after the side game in match play, else after the primary one.
        if (team->IsDeleted())
            team->UpdateTeamNameFormat(Formats::IsMatchPlayFormat({sideId}) ? sideId : primaryId);
        return team;
    }
    return game.AddTeam(/*group=*/nullptr, roundTemplate, /*isMultiroundTeam=*/false);
}

// By the server's rule: ended by the organiser or by all groups, or left open for days.
bool IsOver(Game::GameEvent const& game, Game::EventRound const& round)
{
    // HasEnded counts a forgotten round only in a completed game. Here being forgotten is enough,
    // so such a round keeps its formats, groups and scores when the template changes.
    return HasEnded(game, round) || Game::GameTimeUtils::IsForgotten(round);
}

void TakeFormats(Game::EventRound& round, Game::RoundTemplate const& formats)
{
    // The round's events are held back because a caller may change several rounds in a row;
    // SetRoundTemplateGameFormat raises one for the whole game at its end.
    round.SetGameFormatConfig(GameFormatConfig::Type::PrimaryGame, formats.PrimaryConfig, /*ignoreEvent=*/true);
    round.SetGameFormatConfig(GameFormatConfig::Type::SecondaryGame, formats.SecondaryConfig, /*ignoreEvent=*/true);
}

void ClearScores(Game::GameEvent& game, int64_t roundId)
{
    for (auto const& score : Game::HoleScores(game.PlayedHoles)) {
        if (score->RoundId != roundId || score->Strokes < 0)
            continue;
        // A score is cleared by adding a blank one for the same round, player and hole, not by
        // taking the old one out. Entries with negative strokes are passed over.
        auto const cleared = std::make_shared<Game::HoleScore>();
        cleared->RoundId = roundId;
        cleared->UserId = score->UserId;
        cleared->HoleNumber = score->HoleNumber;
        game.TryAddHoleScore(cleared, /*ignoreEvents=*/true);
    }
}

}

GameEventPtr CreateTournament(Api::UserObject const& creator, std::string name)
{
    auto const slopeRule = Services::Need<Courses::CountryAPI>().SlopeRuleByCountryId(creator.CountryId);
    auto game = std::make_shared<Game::GameEvent>(Device::IdGenerator::Next(), std::move(name), creator.UserId,
        Courses::SlopeRuleUtils::ConvertToString(slopeRule), Device::Clock::Get().UtcNow());
    // The template starts blank but must exist: CreateRoundFromTemplate refuses a game without
    // one, and SetRoundTemplateGameFormat would do nothing.
    game->RoundTemplate = std::make_shared<Game::RoundTemplate>();
    game->TournamentType = Game::TournamentUtils::User;
    game->SetPlayerLimit(MaxPlayerCount);
    game->EnsureEvents();
    return game;
}

Task<ErrorPtr> CreateRoundFromTemplate(GameEventPtr game)
{
    if (!game)
        co_return Error::InvalidGame();
    if (!game->RoundTemplate)
        co_return Error::UserTournamentInvalidConfig();
    // With six rounds in the game, a seventh is refused before a course is fetched.
    if (game->Rounds.size() >= MaxRoundCount)
        co_return Error::InvalidRound();
    // The course is fetched before the game is touched, so a failure here leaves no half-made
    // round behind.
    auto const course = co_await GetDefaultCourse(game);
    if (course.HasError())
        co_return course.Error();

    auto const roundTemplate = game->RoundTemplate; // An answer of the server may have replaced it meanwhile.
    if (!roundTemplate)
        co_return Error::UserTournamentInvalidConfig();
    auto const startTime = NewRounds::GetDefaultStartTime(*course.Value());
    auto const round = game->AddRound(Device::IdGenerator::Next(), startTime, *course.Value(), /*ignoreEvent=*/true);
    if (!round)
        co_return Error::InvalidRound();
    // The round gets its formats before it becomes the current one, so that it isn't shown without
    // them.
    TakeFormats(*round, *roundTemplate);
    if (game == GameSession::GameManager::Current()) // The user may have opened another.
        GameSession::GameManager::SetCurrentRoundId(round->Id());
    game->EnsureEvents();
    game->SetIsConfigured(true);
    co_return nullptr;
}

Task<Result<CoursePtr>> GetDefaultCourse(GameEventPtr const& game)
{
    // This is no coroutine, so the error has to be wrapped in a finished task. The reference to
    // the game is used only before the return, and the caller needn't keep it alive while the
    // course is fetched.
    if (!game)
        return Task<Result<CoursePtr>>::FromValue(Error::InvalidGame());
    auto const user = Shell::SignedInUser();
    // Course id 0 stands for a game without rounds. The fallback is looked up in either case and
    // passed along.
    return NewRounds::FetchDefaultCourse(
        game->Rounds.empty() ? 0 : game->Rounds.front()->CourseId(), TryGetFallbackCourse(user ? user->CountryId : 0));
}

// The country matters only while the device has no location. Both lists are sorted with favourites
// in mind, so the first entry is the one wanted.
CoursePtr TryGetFallbackCourse(int64_t countryId)
{
    auto const& location = Services::Need<Maps::LocationService>();
    auto const courses = location.HasLocation()
        ? Setup::CourseSortingUtils::GetSortedByLocation(
              location.CurrentLocation().AsGeolocation(), /*useFavoriteStatus=*/true)
        : Setup::CourseSortingUtils::GetSortedByCountry(countryId, /*useFavoriteStatus=*/true);
    return courses.empty() ? nullptr : courses.front();
}

// A round has ended when it is marked completed, when its groups are done, or when it was
// forgotten in a completed game. For the groups, at least one must be closed and each other one
// closed or left by all its players. So a closed group beside an abandoned one ends the round, but
// two abandoned groups don't.
bool HasEnded(Game::GameEvent const& game, Game::EventRound const& round)
{
    auto const groups = game.GetGroups(round.Id());
    auto const isClosed = [](auto const& group) { return group->Status == Game::RoundGroupStatus::Closed; };
    auto const isOver = [&](auto const& group) { // Or everybody has left.
        // all_of is true for an empty list, so without this test an open group that has no players
        // yet would count as abandoned.
        auto const players = group->GetPlayers();
        auto const hasLeft = [&](auto const& place) { return Game::PlayedGroups::HasLeft(game, place.UserId); };
        return isClosed(group) || (!players.empty() && std::ranges::all_of(players, hasLeft));
    };
    // IsCompleted is optional; comparing it with true makes an unset value count as not completed.
    // The any_of also keeps a round without groups from passing all_of.
    return round.IsCompleted == true || (std::ranges::any_of(groups, isClosed) && std::ranges::all_of(groups, isOver))
        || (game.IsCompleted && Game::GameTimeUtils::IsForgotten(round));
}

bool HasMannedTeam(Game::GameEvent const& game)
{
    return std::ranges::any_of(
        game.GetTeams(), [&](auto const& team) { return !game.GetPlayersByTeamId(team->Id).empty(); });
}

void AddPlayerToTeam(GameEventPtr const& game, Game::PlayerPtr const& player, Game::TeamPtr team, int order)
{
    if (!game || !player)
        return;
    if (!team)
        team = FindOrAddTeam(*game);
    if (!team)
        return;
    if (order == 0) {
        // The highest order counts, not the number of members: after orders 1 and 3 the newcomer
        // gets 4, and in an empty team 1.
        for (auto const& member : game->GetPlayersByTeamId(team->Id))
            order = std::max(order, member->Team.Order);
        ++order;
    }
    Game::TeamUtils::AddPlayerToTeam(*game, team->Id, player->UserId, order);
}

void RandomizeTeams(GameEventPtr const& game)
{
    if (!game || !game->RoundTemplate)
        return;
    auto const players = CollectionExtensions::Shuffle(Game::PlayedGroups::StillIn(game->GetPlayers()));
    // At least 1, as the next line divides by it.
    auto const teamSize = size_t(std::max(game->RoundTemplate->MaxPlayersInMultiroundTeam(), 1));
    // Rounds up: 10 players in teams of 4 give (10 + 3) / 4 = 3 teams, which are dealt 4, 3 and 3
    // players. Without players the count is 0, and the loops below, with their modulo, don't run.
    size_t const teamCount = (players.size() + teamSize - 1) / teamSize;
    auto teams = game->GetTeams();
    while (teams.size() < teamCount) {
        auto const team = game->AddTeam(/*group=*/nullptr, game->RoundTemplate, /*isMultiroundTeam=*/true);
        // No player has been moved yet, so the old line-up stays when a team can't be made.
        if (!team)
            return;
        teams.push_back(team);
    }
    // Everybody leaves before anybody is dealt, or the new orders would be counted on from members
    // who are about to go. Emptied teams are retained because `teams` still refers to them.
    for (auto const& player : players)
        Game::TeamUtils::RemovePlayerFromTeam(*game, player->UserId, /*retainEmptyTeam=*/true);
    // Deals in turn to the first teamCount teams; surplus teams get nobody.
    for (size_t index = 0; auto const& player : players)
        AddPlayerToTeam(game, player, teams[index++ % teamCount], /*order=*/0);
}

// A round that is over without a score doesn't fix the formats unless it is marked completed. The
// game must not be null.
bool HasFixedFormats(GameEventPtr const& game)
{
    return std::ranges::any_of(game->Rounds, [&](Game::EventRoundPtr const& round) {
        return round->IsCompleted == true
            || (IsOver(*game, *round) && GameSession::GameScoringUtils::IsScoringStarted(game, round));
    });
}

bool ShouldNotifyForScoreLoss(
    GameEventPtr const& game, Game::EventRoundPtr const& roundTemplate, bool isPrimary, int64_t formatId)
{
    // Rounds that are over don't count, since ResetRounds leaves their scores alone.
    auto const wouldLose = [&](Game::EventRoundPtr const& round) {
        return !IsOver(*game, *round) && GameSession::GameScoringUtils::IsScoringStarted(game, round);
    };
    return game && roundTemplate && isPrimary && !KeepsScores(roundTemplate->PrimaryGame(), formatId)
        && std::ranges::any_of(game->Rounds, wouldLose);
}

bool ShouldResetRoundGroups(
    GameEventPtr const& game, Game::EventRoundPtr const& roundTemplate, bool isPrimary, int64_t formatId)
{
    if (!game || game->Rounds.empty() || !roundTemplate)
        return false;
    auto const primary = roundTemplate->PrimaryGame();
    auto const side = roundTemplate->SecondaryGame();
    // A new primary format may rule out the present side game, which then counts as none in the
    // comparison. This is used only when the primary format changes; a new side game is compared
    // together with the present primary.
    int64_t const keptSide = Setup::FormatChoice::AllowsSide(formatId, side) ? side : GameFormat::NoSide;
    if (Formats::GetSupersedingPlayersMode(primary, side)
        != Formats::GetSupersedingPlayersMode(formatId, isPrimary ? keptSide : primary))
        return true;
    // Even with the same mode, groups can't stay if the format needs more players in a team than a
    // multiround team can have.
    auto const format = Formats::Get(formatId);
    return format && format->MinPlayersInTeam > Formats::MULTIROUND_MAX_TEAM_SIZE;
}

// Rounds that are over keep their groups and scores whatever the flags say.
void ResetRounds(Game::GameEvent& game, bool groups, bool scores)
{
    bool hasFinished = false;
    for (auto const& round : game.Rounds) {
        if (IsOver(game, *round)) {
            hasFinished = true;
            continue;
        }
        if (scores)
            ClearScores(game, round->Id());
        if (groups)
            game.DeleteGroups(round, /*ignoreEvent=*/true);
    }
    // Teams belong to the whole game, so a single round that is over keeps them all. This can be
    // decided only after the loop has seen each round.
    if (groups && !hasFinished)
        game.DeleteTeams(/*ignoreEvent=*/true);
}

// Scores and groups aren't touched here, so ResetRounds has to be called separately where they no
// longer fit.
void SetRoundTemplateGameFormat(GameEventPtr const& game, bool isPrimary, GameFormatConfig const& config)
{
    if (!game || !game->RoundTemplate)
        return;
    ++game->RoundTemplate->Version;
    auto const type = isPrimary ? GameFormatConfig::Type::PrimaryGame : GameFormatConfig::Type::SecondaryGame;
    game->RoundTemplate->SetGameFormatConfig(type, config, /*ignoreEvent=*/true);
    for (auto const& round : game->Rounds) {
        // Both formats are copied, not just the changed one, so an open round that differed from
        // the template falls into line with it.
        if (!IsOver(*game, *round))
            TakeFormats(*round, *game->RoundTemplate);
    }
    game->OnPropertyChanged();
}

void SetRoundTemplateGameFormatWithDefaultOptions(GameEventPtr const& game, bool isPrimary, int64_t formatId)
{
    SetRoundTemplateGameFormat(game, isPrimary, Formats::GetDefaultConfig(formatId));
}

Task<> OpenDeleteConfirmation(int64_t roundId, int64_t eventId, TournamentDeletion::OnDone onDone)
{
    // Round 12 would lead to "/multiround/roundmanagement/12".
    return TournamentDeletion::OfferChoice("/multiround/roundmanagement/", roundId, eventId, std::move(onDone));
}

}

#include "Lark/Results/Screens/Summary/RoundSummaryWidgets.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Labels/TextElement.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Lark/Results/Screens/Cards/ScorecardRows.h"
#include "Lark/Results/Screens/PlayerAvatarsComponent.h"
#include "Lark/Results/Screens/RoundSummaryMatchPlayScorecard.h"
#include "Lark/Results/Screens/RoundSummaryScorecard.h"
#include "Lark/Results/Screens/ScoringWidgetInfo.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>
#include <ranges>

namespace Lark::Results {

using namespace Game;
using namespace GameSession;
using namespace Stage;
using Handicaps::Handicap;
using Shell::Router;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

namespace {

PlayerRef GetEntry(GameEvent const& game, EventRound const& round, int64_t userId)
{
    auto const group = game.GetGroupByUserId(round.Id(), userId);
    return group ? group->GetPlayer(userId) : PlayerRef();
}

std::string GetPlayingHcp(PlayerRef const& entry, bool isPrimaryGame)
{
    return Handicap::PlayingHcpToString(float(
        isPrimaryGame ? PlayerExtensions::PlayingHcpPrimary(entry) : PlayerExtensions::PlayingHcpSecondary(entry)));
}

std::string DescribeResult(GameEvent const& game, EventRound const& round, MatchplayData const& match)
{
    using namespace GameLocalizationExtensions;
    if (!IsDecided(game, round, match) || match.Winner == MatchPlayWinner::Tied)
        return Get("Summary_Result");
    auto const winner = match.Winner == MatchPlayWinner::Left ? match.LeftPlayerId : match.RightPlayerId;
    auto const members = GetMemberNames(game, round.Id(), winner);
    return Get("Summary_MatchWon", "{0} won", Outside(members.empty() ? GetFirstName(game, winner) : members));
}

}

void RoundSummaryViewRoundInfo::Setup(GameEventPtr const& game, EventRoundPtr const& round)
{
    auto const found = game->GetCourseById(round->CourseId());
    auto const course = found ? *found : Courses::GameCourse();
    _courseId = course.Id;
    auto const name = GameLocalizationExtensions::GetDisplayName(*game, round);
    auto const date = Texts::Globalization::ToLocalizedDate(GameTimeUtils::GetAdjustedTimeForRound(*game, round), "d");
    _name->SetText(Outside(name));
    _roundDate->SetText(Text::ContainsIgnoringCase(name, date) ? "" : date);
    _golfClub->SetText(Outside(course.ClubName));
    _golfClub->GetNode()->SetActive(name != course.ClubName);
    _details->SetText(Format::Text("<color=#098F50><u>{0},</u></color> {1} {2}", Outside(course.Name),
        round->HolesType() == HolesType::Full18 ? 18 : 9, Get("n_Holes")));
    _hcpTag->SetActive(Services::Need<Handicaps::WHSService>().GameUtils.IsOwnHCPRound(game, round->Id()));
    _privateTag->SetActive(game->IsPrivate());
    _simulatorTag->SetActive(round->IsSimulator());
}

void RoundSummaryViewRoundInfo::OnClick_ShowCourse()
{
    if (_courseId > 0)
        Router::Next(Format::Text("/courses/show/{0}", _courseId));
}

void RoundSummaryViewScoresWidget::Setup(GameEvent const& game, ScorecardsData const& data, EventRound const& round,
    bool isPrimaryGame, std::string const& placeInRound)
{
    bool const isMatch = data.Matches.size() == 1;
    bool const isStrokePlay = !isMatch && data.Cards.size() == 1;
    GetNode()->SetActive(isStrokePlay || isMatch);
    _strokePlayParent->SetActive(isStrokePlay);
    _matchPlayParent->SetActive(isMatch);
    if (isMatch) {
        auto const& match = *data.Matches.front();
        bool const hasBegun = match.Thru != "0"; // Else nobody has halved it: an opponent may never have come.
        _winner->SetText(DescribeResult(game, round, match));
        _result->SetText(hasBegun ? ScorecardRows::Compact(match.WinScore) : "-");
        _result->SetColor(RoundSummaryMatchPlayScorecard::GetWinnerColor(match.Winner));
    }
    if (!isStrokePlay)
        return;

    ScoringWidgetInfo const info(*data.Cards.front(), round, isPrimaryGame, game);
    _scoreLabel->SetText(info.ScoreTitle);
    _scoreElement->SetText(info.ScoreValue);
    _scoreElement->SetFontSize(info.ScoreValue.size() < 4 ? 104 : 76);
    _netScoreElement->SetActive(info.DisplayNetElement);
    _netScoreLabel->SetText(info.NetTitle);
    _netScore->SetText(info.NetValue);
    auto const showPlace = [&](Handle<Label> const& label, std::string const& place) {
        if (game.Competition.IsActive()) // It ranks the players of many games.
            return label->SetText("-");
        label->SetText(ScoringWidgetInfo::IsRanked(place)
                ? Format::Text("<size=81><b>{0}</b></size><size=52>/{1}</size>", place, info.PositionComparisonValue)
                : Text::IsBlank(place) ? "-"
                                       : place);
    };
    showPlace(_position, placeInRound.empty() ? info.PositionValue : ScoringWidgetInfo::ShowPosition(placeInRound));
    showPlace(_tournamentPosition, info.PositionValue);
    _tournamentElement->SetActive(!placeInRound.empty());
    _scoreDiffElement->GetNode()->SetActive(info.ToParElement == ToParElementLocation::AfterScore);
    _netDiffElement->GetNode()->SetActive(info.ToParElement == ToParElementLocation::AfterNet);
    for (auto const& badge : {_scoreDiffElement, _netDiffElement})
        badge->Setup(info.ToParValue, info.ToParElementColor);
}

void RoundSummaryTeamInfoWidget::Setup(
    int64_t userId, GameEvent const& game, EventRound const& round, bool isPrimaryGame)
{
    _load.Cancel();
    auto const team =
        game.GetTeamById(userId) ? game.GetTeamById(userId) : PlayedGroups::GetTeam(game, round.Id(), userId);
    if (team
        && Lark::Game::GameFormatSettings::IsTeamGame({isPrimaryGame ? round.PrimaryGame() : round.SecondaryGame()}))
        SetupTeam(game, round, *team, isPrimaryGame);
    else if (auto const player = game.GetPlayer(userId); player && game.HasPlayerInRound(userId, round.Id()))
        SetupPlayer(game, round, player, isPrimaryGame);
    else
        TaskUtils::Forget(SetupEmpty(userId));
}

void RoundSummaryTeamInfoWidget::SetupTeam(
    GameEvent const& game, EventRound const& round, Team const& team, bool isPrimaryGame)
{
    auto const& config = isPrimaryGame ? round.PrimaryConfig : round.SecondaryConfig;
    bool const isIndividual = Lark::Game::GameFormatSettings::ShowIndividualHandicaps(config.Id);
    auto name = Outside(GameLocalizationExtensions::GetLocalizedName(&team));
    if (config.UseHandicaps && !isIndividual)
        name += Format::Text(" (HCP {0})", Lark::Setup::GameHelper::GetPlayingHcpForTeam(team.Id, isPrimaryGame));
    _name->SetText(name);

    auto const members = PlayedGroups::GetMembers(game, round.Id(), team.Id);
    std::string details;
    for (auto const& member : members) {
        auto const& shownName = Text::IsBlank(member->LastName) ? member->FirstName : member->LastName;
        if (Text::IsBlank(shownName))
            continue;
        details += (details.empty() ? "" : ", ") + Outside(shownName);
        if (config.UseHandicaps && isIndividual)
            details += Format::Text(" ({0})", GetPlayingHcp(GetEntry(game, round, member->UserId), isPrimaryGame));
    }
    _details->SetText(details);
    _avatars->SetAvatars(members);
}

void RoundSummaryTeamInfoWidget::SetupPlayer(
    GameEvent const& game, EventRound const& round, PlayerPtr const& player, bool isPrimaryGame)
{
    auto const entry = GetEntry(game, round, player->UserId);
    auto const course = game.GetCourseById(round.CourseId());
    _avatars->SetAvatars(std::vector{player});
    _name->SetText(Outside(player->FullName()));
    _details->SetText(Format::Text("HCP {0} (PHCP {1})\n{2}: {3}", Handicap::HcpToUserString(float(entry.Hcp), "N1"),
        GetPlayingHcp(entry, isPrimaryGame), Get("Teebox"),
        course ? Outside(Courses::TeeName(course->GetTeeboxById(entry.TeeboxId).Name)) : ""));
}

Task<> RoundSummaryTeamInfoWidget::SetupEmpty(int64_t userId)
{
    _avatars->ResetAvatars();
    _name->SetText("");
    _details->SetText(Get("Tallis_Notification_NotIncluded_Title"));
    auto const user = co_await _load.Only(Services::Need<Api::UserAPI>().GetByID(userId));
    if (user.HasError() || !user.Value())
        co_return;
    _avatars->SetAvatars(std::vector{user.Value()});
    _name->SetText(Outside(user.Value()->FullName()));
}

void RoundSummaryPlayersWidget::Setup(GameEvent const& game)
{
    auto players = game.GetPlayersByRoundId(GameManager::CurrentRoundId());
    std::ranges::stable_sort(players, {}, [](PlayerPtr const& player) {
        using namespace Social::CommunityAPI;
        int const rank = IsFavorite(player->UserId) ? 0 : IsFriend(player->UserId) ? 1 : 2;
        return std::pair(rank, Text::ToUpper(player->FirstName));
    });
    _playersLabel->SetText(Format::Text("{0} ({1})", Get("Players"), players.size()));

    constexpr std::size_t MostWithoutViewAll = 7;
    _viewAllPlayersButton->SetActive(players.size() > MostWithoutViewAll);
    PoolingSystem::ReleaseChildren(_contentRoot.Get());
    for (auto const& player : players | std::views::take(_playerCount)) {
        auto const row = PoolingExtensions::AddChildren(_contentRoot.Get(), _playerTemplate.Get())
                             ->GetComponent<Social::UserElement>();
        row->SetUserData(
            *player, /*hcp=*/{}, /*teeboxName=*/{}, {.ShowOrganizerLabel = player->UserId == game.CreatorId});
    }
}

void RoundSummaryPlayersWidget::OnClick_OpenPlayersList()
{
    Storage::MemoryCache::Set("PlayerList", GameManager::Current()->GetPlayersByRoundId(GameManager::CurrentRoundId()));
    Router::Next("/players/PlayerList");
}

void RoundSummaryScorecardsElement::Setup(
    ScorecardsData const& data, GameEvent const& game, EventRound const& round, int64_t userId)
{
    _userId = userId;
    _roundId = round.Id();
    bool const isMatch = !data.Matches.empty();
    bool const isStrokePlay = !isMatch && !data.Cards.empty();
    GetNode()->SetActive(isMatch || isStrokePlay);
    _matchplayScorecard->GetNode()->SetActive(isMatch);
    _scorecard->GetNode()->SetActive(isStrokePlay);
    if (isMatch) {
        _matchplayScorecard->Refresh(&game, *data.Matches.front());
    } else if (isStrokePlay) {
        auto const& card = *data.Cards.front();
        auto const course = game.GetCourseById(round.CourseId());
        _scorecard->Refresh(card, card.IsTeam ? HoleScores() : game.GetHoleScoresByUserId(_roundId, userId),
            course ? *course : Courses::GameCourse(), userId);
    } else {
        Services::Need<GameService>().Analytics.Log(
            "GameSummaryScorecardsElement_FailedToSetup", {{"reason", "InvalidScorecardsData"}});
    }
}

void RoundSummaryScorecardsElement::OnClick_ShareScorecard()
{
    Router::Next(Format::Text("/scorecard/{0}/{1}/false/false", _userId, _roundId));
}

MemberTable const& RoundSummaryViewRoundInfo::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryViewRoundInfo>({
        Field<&RoundSummaryViewRoundInfo::_name>(),
        Field<&RoundSummaryViewRoundInfo::_golfClub>(),
        Field<&RoundSummaryViewRoundInfo::_details>(),
        Field<&RoundSummaryViewRoundInfo::_roundDate>(),
        Field<&RoundSummaryViewRoundInfo::_hcpTag>(),
        Field<&RoundSummaryViewRoundInfo::_privateTag>(),
        Field<&RoundSummaryViewRoundInfo::_simulatorTag>(),
        Handler<&RoundSummaryViewRoundInfo::OnClick_ShowCourse>(),
    });
    return table;
}

MemberTable const& RoundSummaryViewScoresWidget::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryViewScoresWidget>({
        Field<&RoundSummaryViewScoresWidget::_strokePlayParent>(),
        Field<&RoundSummaryViewScoresWidget::_scoreLabel>(),
        Field<&RoundSummaryViewScoresWidget::_scoreElement>(),
        Field<&RoundSummaryViewScoresWidget::_scoreDiffElement>(),
        Field<&RoundSummaryViewScoresWidget::_netScoreElement>(),
        Field<&RoundSummaryViewScoresWidget::_netScoreLabel>(),
        Field<&RoundSummaryViewScoresWidget::_netScore>(),
        Field<&RoundSummaryViewScoresWidget::_netDiffElement>(),
        Field<&RoundSummaryViewScoresWidget::_position>(),
        Field<&RoundSummaryViewScoresWidget::_tournamentElement>(),
        Field<&RoundSummaryViewScoresWidget::_tournamentPosition>(),
        Field<&RoundSummaryViewScoresWidget::_matchPlayParent>(),
        Field<&RoundSummaryViewScoresWidget::_winner>(),
        Field<&RoundSummaryViewScoresWidget::_result>(),
    });
    return table;
}

MemberTable const& RoundSummaryTeamInfoWidget::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryTeamInfoWidget>({
        Field<&RoundSummaryTeamInfoWidget::_name>(),
        Field<&RoundSummaryTeamInfoWidget::_details>(),
        Field<&RoundSummaryTeamInfoWidget::_avatars>(),
    });
    return table;
}

MemberTable const& RoundSummaryPlayersWidget::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryPlayersWidget>({
        Field<&RoundSummaryPlayersWidget::_playerCount>(),
        Field<&RoundSummaryPlayersWidget::_contentRoot>(),
        Field<&RoundSummaryPlayersWidget::_playerTemplate>(),
        Field<&RoundSummaryPlayersWidget::_playersLabel>(),
        Field<&RoundSummaryPlayersWidget::_viewAllPlayersButton>(),
        Handler<&RoundSummaryPlayersWidget::OnClick_OpenPlayersList>(),
    });
    return table;
}

MemberTable const& RoundSummaryScorecardsElement::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryScorecardsElement>({
        Field<&RoundSummaryScorecardsElement::_scorecard>(),
        Field<&RoundSummaryScorecardsElement::_matchplayScorecard>(),
        Handler<&RoundSummaryScorecardsElement::OnClick_ShareScorecard>(),
    });
    return table;
}

static Stage::ComponentType const Registered[] = {
    Stage::ComponentType::Add<RoundSummaryViewRoundInfo>("RoundSummaryViewRoundInfo"),
    Stage::ComponentType::Add<RoundSummaryViewScoresWidget>("RoundSummaryViewScoresWidget"),
    Stage::ComponentType::Add<RoundSummaryTeamInfoWidget>("RoundSummaryTeamInfoWidget"),
    Stage::ComponentType::Add<RoundSummaryPlayersWidget>("RoundSummaryPlayersWidget"),
    Stage::ComponentType::Add<RoundSummaryScorecardsElement>("RoundSummaryScorecardsElement"),
};

}

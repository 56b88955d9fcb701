/*
 * Fills one card in either of two layouts. SetData shows the scorecard of a player or a team, with
 * a line about its owner above it and the statistics below; SetDataMatchplay shows the match's own
 * list element and scorecard instead. Both begin with ShowRound, which switches between the
 * layouts and writes the name, the club and the date of the round. The parts that only one layout
 * uses are then filled or hidden by the method that was called, so a card can be filled again with
 * something else.
 */
#include "Lark/Results/Screens/Cards/BetterSendScorecard.h"

#include "Core/Format.h"
#include "Core/Text.h"
#include "Lark/Courses/Model/TeeName.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Results/Model/DeviceRoundStats.h"
#include "Lark/Results/Screens/Leaderboard/MatchplayElements.h"
#include "Lark/Results/Screens/RoundSummaryMatchPlayScorecard.h"
#include "Lark/Results/Screens/RoundSummaryScorecard.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

using namespace Stage;
using Handicaps::Handicap;
using Texts::Outside;
namespace GameHelper = Setup::GameHelper;

// The PlayerId of the scorecard is the id of whoever owns the card: a team's if IsTeam is set,
// otherwise a user's. It is passed on as cardId or playerId accordingly.
void BetterSendScorecard::SetData(BoardContext const& board, Game::Scorecard const& scorecard)
{
    bool const isTeam = scorecard.IsTeam; // In a match of pairs, the partners have a card each.
    ShowRound(board, /*isMatch=*/false);
    _avatar->GetNode()->SetActive(!isTeam);
    // Hidden first, as ShowTeam never shows it and ShowPlayer does so only if it finds the tee's
    // name.
    _tee->SetActive(false);
    if (isTeam)
        ShowTeam(board, scorecard.PlayerId);
    else
        ShowPlayer(board, scorecard.PlayerId);

    auto const roundId = board.Round->Id();
    // Hole scores are looked up by user, and a team's id is not a user's, so a team goes on with
    // an empty set.
    auto const holeScores =
        isTeam ? Game::HoleScores() : board.Game->GetHoleScoresByUserId(roundId, scorecard.PlayerId);
    auto const course = board.Game->GetCourseByRoundId(roundId);
    // The statistics are summed up below the card, so it gets no rows for them.
    _scorecard->Refresh(scorecard, {}, course ? *course : Courses::GameCourse(), scorecard.PlayerId);
    // The shots by par need the course; without one the hole scores are summed up as they are.
    RefreshStatistics(course ? WithShotsByPar(holeScores, *course) : holeScores, scorecard.PlayerId);
}

// The match is dereferenced unchecked, so it must not be null.
void BetterSendScorecard::SetDataMatchplay(BoardContext const& board, Game::MatchplayDataPtr const& match)
{
    ShowRound(board, /*isMatch=*/true);
    _leaderBoardMatchPlayListElement->SetData(board, *match);
    _matchPlayScorecard->Refresh(board.Game.get(), *match);
    // ShowRound leaves the statistics alone, so those of an earlier SetData would stay on the
    // card.
    _statistics->SetActive(false);
}

void BetterSendScorecard::ShowRound(BoardContext const& board, bool isMatch)
{
    _owner->SetActive(!isMatch);
    _scorecard->GetNode()->SetActive(!isMatch);
    _matchPlayScorecard->GetNode()->SetActive(isMatch);
    _leaderBoardMatchPlayListElement->GetNode()->SetActive(isMatch);

    auto const course = board.Game->GetCourseByRoundId(board.Round->Id());
    auto const start = Game::GameTimeUtils::GetAdjustedTimeForRound(*board.Game, board.Round);
    auto const name = Game::GameLocalizationExtensions::GetDisplayName(*board.Game, board.Round);
    auto const date = Texts::Globalization::ToLocalizedDate(start, "d");
    _gameName->SetText(Outside(name));
    // A game that bears the club's name already shows it in the title, so only the course is named
    // here. Otherwise the club and the course get a line each.
    _golfClub->SetText(!course         ? ""
            : name == course->ClubName ? Outside(course->Name)
                                       : Outside(course->ClubName) + "\n" + Outside(course->Name));
    // The date is left out if the game's name contains it, whatever the case of the letters.
    _roundDate->SetText(Text::ContainsIgnoringCase(name, date) ? "" : date);
}

void BetterSendScorecard::ShowPlayer(BoardContext const& board, int64_t playerId)
{
    using namespace GameSession::PlayerExtensions;
    // Deleted players are included, so that someone who has since been removed still has a name on
    // the card.
    auto const player = board.Game->GetPlayer(playerId, /*includeDeleted=*/true);
    _avatar->Setup(player);
    _title->SetText(player ? Outside(player->FullName()) : "");

    auto const group = board.Game->GetGroupByUserId(board.Round->Id(), playerId);
    auto const course = board.Game->GetCourseByRoundId(board.Round->Id());
    // Cleared before the early return, so that a card used before does not keep the handicaps of
    // another player.
    _subtitle->SetText("");
    if (!group || !course)
        return;

    auto const entry = group->GetPlayer(playerId);
    // The same entry has a playing handicap for each of two games, and the board tells which of
    // them this card belongs to.
    int const playingHcp = board.IsPrimary ? PlayingHcpPrimary(entry) : PlayingHcpSecondary(entry);
    auto const tee = Courses::TeeName(course->GetTeeboxById(entry.TeeboxId).Name);
    _subtitle->SetText(Format::Text("HCP {0} (PHCP {1})", Handicap::HcpToUserString(float(entry.Hcp), "N1"),
        Handicap::PlayingHcpToString(float(playingHcp))));
    _teebox->SetText(Outside(tee));
    _tee->SetActive(!tee.empty());
}

void BetterSendScorecard::ShowTeam(BoardContext const& board, int64_t cardId)
{
    auto const game = board.Game.get();
    // The id may be that of a team of the game. If there is none, the team is looked up among the
    // groups that played this round.
    auto const team = game->GetTeamById(cardId) ? game->GetTeamById(cardId)
                                                : Game::PlayedGroups::GetTeam(*game, board.Round->Id(), cardId);
    _title->SetText(
        GameHelper::BuildFormatTitle(game, board.Round.get(), board.IsPrimary, cardId, !board.Config().UseHandicaps));
    // The format decides the wording: where individual handicaps are shown, the subtitle is built
    // from the card's id, and otherwise from the team found above, without a handicap.
    _subtitle->SetText(Outside(Game::GameFormatSettings::ShowIndividualHandicaps(board.Format())
            ? GameHelper::BuildFormatSubtitleForTeamGame(game, board.Round->Id(), cardId, "", board.IsPrimary,
                  /*isHandicapsDisabled=*/false, /*addFirstName=*/false, ", ")
            : GameHelper::BuildSubtitleForCombinedTeamGame(
                  game, board.Round->Id(), team.get(), /*includeHandicap=*/false, board.IsPrimary)));
}

// The labels are filled even if the block is hidden. The fairways read left, hit and right in that
// order, and the greens read as hit out of counted, such as 9/18.
void BetterSendScorecard::RefreshStatistics(Game::HoleScores const& holeScores, int64_t playerId)
{
    using namespace Game::HoleScoreExtensions;
    using enum Game::FairwayHitType;
    _statistics->SetActive(HasStats(holeScores, playerId));
    _fairways->SetText(Format::Text("{0}|{1}|{2}", FairwayStats(holeScores, Left), FairwayStats(holeScores, Fairway),
        FairwayStats(holeScores, Right)));
    _putts->SetText(std::to_string(Putts(holeScores)));
    _gir->SetText(Format::Text("{0}/{1}", Girs(holeScores), RoundSummaryScorecard::CountGreens(holeScores)));
}

MemberTable const& BetterSendScorecard::Members()
{
    // Built once, on the first call. The handles are not assigned anywhere in this class, so a new
    // one needs its entry here.
    static auto const table = MemberTable::Of<BetterSendScorecard>({
        Field<&BetterSendScorecard::_owner>(),
        Field<&BetterSendScorecard::_avatar>(),
        Field<&BetterSendScorecard::_title>(),
        Field<&BetterSendScorecard::_subtitle>(),
        Field<&BetterSendScorecard::_tee>(),
        Field<&BetterSendScorecard::_teebox>(),
        Field<&BetterSendScorecard::_gameName>(),
        Field<&BetterSendScorecard::_golfClub>(),
        Field<&BetterSendScorecard::_roundDate>(),
        Field<&BetterSendScorecard::_scorecard>(),
        Field<&BetterSendScorecard::_matchPlayScorecard>(),
        Field<&BetterSendScorecard::_leaderBoardMatchPlayListElement>(),
        Field<&BetterSendScorecard::_statistics>(),
        Field<&BetterSendScorecard::_fairways>(),
        Field<&BetterSendScorecard::_putts>(),
        Field<&BetterSendScorecard::_gir>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<BetterSendScorecard>("BetterSendScorecard");

}

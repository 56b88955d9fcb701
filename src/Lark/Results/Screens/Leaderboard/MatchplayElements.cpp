/*
 * Fills the rows of a match play leaderboard and the card that opens below each.
 * LeaderBoardMatchPlayListElement hands the match to its header and gives the ScorecardController
 * callbacks to fill the card and to remember whether it is open. The header fills both sides and
 * then sets the result between them. Colours come from the game's leaderboard style, red for the
 * left side and blue for the right. Whether a match is decided changes the icons, the result's
 * colours and the text below the score.
 */
#include "Lark/Results/Screens/Leaderboard/MatchplayElements.h"

#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Results/Screens/Cards/ScorecardRows.h"
#include "Lark/Results/Screens/Leaderboard/ScorecardExtraButtons.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

using namespace Stage;
using Game::HolesType;
using Game::MatchplayData;
using Game::MatchPlayWinner;
using Shell::ColorManager;
using Texts::ScriptLocalization::Get;
namespace GameHelper = Setup::GameHelper;

namespace {

// An empty text also hides the label's node, so a row that is filled again shows no line left from
// its former match.
void ShowIfAny(Label& label, std::string const& text)
{
    label.SetText(Texts::Outside(text));
    label.GetNode()->SetActive(!text.empty());
}

}

void BetterLeaderboardMatchplayListElementSide::SetData(
    BoardContext const& board, MatchplayData const& match, MatchPlayWinner side)
{
    auto const game = board.Game.get();
    bool const isLeft = side == MatchPlayWinner::Left;
    auto const id = isLeft ? match.LeftPlayerId : match.RightPlayerId;

    // A team that shares its ball has one handicap; otherwise each player has their own.
    bool const hasTeamHcp = board.Config().UseHandicaps && board.IsOneBall();
    // At most one of the two flags is true: a shared ball sets hasTeamHcp, separate balls set
    // hasOwnHcps, and without handicaps both are false.
    bool const hasOwnHcps = board.Config().UseHandicaps && !board.IsOneBall();
    if (board.IsTeamGame()) {
        auto const team = GameHelper::GetTeamNameAndHCPValue(game, board.Round->Id(), board.IsPrimary, id, hasTeamHcp);
        auto const players =
            GameHelper::GetTeamPlayersAndHcpValues(game, board.Round->Id(), id, !hasOwnHcps, board.IsPrimary);
        // Name and handicap are joined before the check, so a line is hidden only if both are
        // empty, as for a team without a second player's texts.
        ShowIfAny(*_title, team.Name + team.Hcp);
        ShowIfAny(*_firstLine, players.Player1Name + players.Player1Hcp);
        ShowIfAny(*_secondLine, players.Player2Name + players.Player2Hcp);
    } else {
        ShowIfAny(*_title, Game::GameLocalizationExtensions::GetPlayerName(game, id, game->NameDisplayMode()));
        // A single player has the handicap on the first line, where a team has its first player.
        // The second line is cleared, as the row may have shown a team before.
        ShowIfAny(*_firstLine, GameHelper::BuildPlayerHCP(game, board.Round.get(), board.IsPrimary, id, !hasOwnHcps));
        ShowIfAny(*_secondLine, "");
    }

    auto const& style = ColorManager::GetGameLeaderboardStyle(game);
    auto const color = isLeft ? style.RedTeamColor : style.BlueTeamColor;
    _title->SetColor(color);
    // Both marks get colour and icon, but at most one is shown. In a team game that is _teamMark,
    // otherwise _playerMark, and only on the side that equals match.Winner. A tied match therefore
    // shows no mark on either side.
    for (auto const& mark : {_teamMark, _playerMark}) {
        mark->SetColor(color);
        mark->SetIcon(IsDecided(*game, *board.Round, match) ? "emoji_events" : "arrow_upward");
        mark->GetNode()->SetActive(match.Winner == side && (mark == _teamMark) == board.IsTeamGame());
    }
}

void BetterLeaderboardMatchplayListElement::SetData(BoardContext const& board, MatchplayData const& match)
{
    auto const& game = board.Game;
    auto const& round = board.Round;
    bool const isDecided = IsDecided(*game, *round, match);
    _leftSide->SetData(board, match, MatchPlayWinner::Left);
    _rightSide->SetData(board, match, MatchPlayWinner::Right);
    _resultText->SetText(ScorecardRows::Compact(match.WinScore));
    // A decided match has a fixed text here. Otherwise the label is followed by match.Thru, so a
    // Thru of "5" ends the line with 5.
    _thruText->SetText(
        isDecided ? Get("LeaderboardScoreCardScript_12") : Get("LeaderboardScoreCardScript_13") + " " + match.Thru);
    // The left player's id is enough to find the group for the tee time.
    auto const group = game->GetGroupByUserId(round->Id(), match.LeftPlayerId);
    // Replaces the score and the progress set above with the group's adjusted, localized start
    // time and its caption. If no group is found, those earlier texts stay.
    if (match.Thru == "0" && group) { // Nothing is played yet.
        _resultText->SetText(
            Texts::Globalization::ToLocalizedTime(Game::GameTimeUtils::GetAdjustedTimeForGroup(*game, group)));
        _thruText->SetText(Get("TeeTime"));
    }

    auto const& style = ColorManager::GetGameLeaderboardStyle(game.get());
    bool const isTied = match.Winner == MatchPlayWinner::Tied;
    // A tie has one background while it is open and another once it is decided. Without a tie the
    // leading side gives the colour: Left is red, anything else blue.
    if (isTied)
        _resultBg->SetColor(isDecided ? style.FinalTieColor : style.TieColor);
    else
        _resultBg->SetColor(match.Winner == MatchPlayWinner::Left ? style.RedTeamColor : style.BlueTeamColor);
    // An open tie has its text in FinalTieColor on a TieColor background. Once the tie is decided,
    // FinalTieColor becomes the background, so the text has to change to TitleTextColor to stay
    // visible.
    auto const textColor = isTied && !isDecided ? style.FinalTieColor : style.TitleTextColor;
    _resultText->SetColor(textColor);
    _thruText->SetColor(textColor);
}

void LeaderBoardMatchPlayListElement::SetData(
    BoardContext const& board, Game::MatchplayDataPtr const& match, std::function<void(float)> onOpened)
{
    _header->SetData(board, *match);
    // The callbacks run after this method has returned, so they capture the board by value and the
    // match by its shared pointer, not by the references passed in.
    _scorecardController->Init({
        .IsOpen = match->KeepOpen,
        .Fill = [this, board, match] { FillCard(board, *match); },
        .OnToggled =
            [match, onOpened = std::move(onOpened)](bool isOpen, float height) {
                // The open state is kept in the match and not in the row, so a row that is given
                // the same match again starts with the card as the golfer left it.
                match->KeepOpen = isOpen;
                // Closing isn't reported to onOpened, and neither is a card that Init opens by
                // itself, since Init doesn't call OnToggled.
                if (isOpen)
                    onOpened(height);
            },
    });
}

void LeaderBoardMatchPlayListElement::FillCard(BoardContext const& board, MatchplayData const& match)
{
    // Each nine gets its rows only if Begin accepts it for the holes of this card, so a card of
    // nine holes needn't fill both builders.
    if (ScorecardRows::Begin(*_out, match.Card.HolesType, HolesType::Front9))
        ScorecardRows::AddMatchPlay(*_out, board.Game.get(), match, HolesType::Front9);
    if (ScorecardRows::Begin(*_in, match.Card.HolesType, HolesType::Back9))
        ScorecardRows::AddMatchPlay(*_in, board.Game.get(), match, HolesType::Back9);
    // The two different ids tell the buttons that this card belongs to a match and not to one
    // player or team.
    _buttons->Setup(board, match.LeftPlayerId, match.RightPlayerId);
}

MemberTable const& BetterLeaderboardMatchplayListElementSide::Members()
{
    static auto const table = MemberTable::Of<BetterLeaderboardMatchplayListElementSide>({
        Field<&BetterLeaderboardMatchplayListElementSide::_title>(),
        Field<&BetterLeaderboardMatchplayListElementSide::_firstLine>(),
        Field<&BetterLeaderboardMatchplayListElementSide::_secondLine>(),
        Field<&BetterLeaderboardMatchplayListElementSide::_teamMark>(),
        Field<&BetterLeaderboardMatchplayListElementSide::_playerMark>(),
    });
    return table;
}

MemberTable const& BetterLeaderboardMatchplayListElement::Members()
{
    static auto const table = MemberTable::Of<BetterLeaderboardMatchplayListElement>({
        Field<&BetterLeaderboardMatchplayListElement::_leftSide>(),
        Field<&BetterLeaderboardMatchplayListElement::_rightSide>(),
        Field<&BetterLeaderboardMatchplayListElement::_resultBg>(),
        Field<&BetterLeaderboardMatchplayListElement::_resultText>(),
        Field<&BetterLeaderboardMatchplayListElement::_thruText>(),
    });
    return table;
}

MemberTable const& LeaderBoardMatchPlayListElement::Members()
{
    static auto const table = MemberTable::Of<LeaderBoardMatchPlayListElement>({
        Field<&LeaderBoardMatchPlayListElement::_header>(),
        Field<&LeaderBoardMatchPlayListElement::_scorecardController>(),
        Field<&LeaderBoardMatchPlayListElement::_out>(),
        Field<&LeaderBoardMatchPlayListElement::_in>(),
        Field<&LeaderBoardMatchPlayListElement::_buttons>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<BetterLeaderboardMatchplayListElementSide>("BetterLeaderboardMatchplayListElementSide"),
    ComponentType::Add<BetterLeaderboardMatchplayListElement>("BetterLeaderboardMatchplayListElement"),
    ComponentType::Add<LeaderBoardMatchPlayListElement>("LeaderBoardMatchPlayListElement"),
};

}

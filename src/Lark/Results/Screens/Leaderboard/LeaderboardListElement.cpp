/*
 * Fills the row of a player or a team and the scorecard that opens below it. SetData writes the
 * columns at once but leaves the card to a callback of the scorecard controller, which runs
 * ScorecardElement::Init. Opening and closing is written back to KeepOpen of the scorecard, so the
 * state outlives the row. The free functions make the texts; in a team game the PlayerId of a card
 * is the id of a team, which is why they keep asking IsTeamGame.
 */
#include "Lark/Results/Screens/Leaderboard/LeaderboardListElement.h"

#include "Lark/Handicaps/Screens/Rounds/PlayerBadge.h"
#include "Core/Text.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Labels/CountryFlagImage.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/ScoreUtils.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/GameSession/Model/ScorecardExtensions.h"
#include "Lark/Handicaps/Model/Handicap.h"
#include "Lark/Play/Screens/Keyboard/RudevIndicators.h"
#include "Lark/Results/Screens/Cards/ScorecardBuilder.h"
#include "Lark/Results/Screens/Cards/ScorecardRows.h"
#include "Lark/Results/Screens/Leaderboard/ScorecardExtraButtons.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

#include <algorithm>

namespace Lark::Results {

using namespace Stage;
using Game::HolesType;
using Game::Scorecard;
using Texts::ScriptLocalization::Get;
namespace GameHelper = Setup::GameHelper;
namespace Names = Game::GameLocalizationExtensions;
namespace Totals = GameSession::ScorecardExtensions;

namespace {

constexpr int LargeField = 15;

std::string TitleOf(BoardContext const& board, Scorecard const& card)
{
    if (board.IsTeamGame())
        return Names::GetLocalizedName(board.Game->GetTeamById(card.PlayerId).get());
    return Names::GetPlayerName(board.Game.get(), card.PlayerId, board.Game->NameDisplayMode());
}

// The first case that fits decides, so their order matters. An empty result makes SetData hide the
// line.
std::string SubtitleOf(BoardContext const& board, Scorecard const& card)
{
    // The builder's flag means the opposite, to leave handicaps out, hence the negation.
    auto const members = [&](bool withHandicaps) {
        return GameHelper::BuildFormatSubtitleForTeamGame(board.Game.get(), board.Round->Id(), card.PlayerId, "",
            board.IsPrimary, !withHandicaps, /*addFirstName=*/false, ", ");
    };
    // Tested before UseHandicaps, so this format lists its members with handicaps whatever its
    // configuration says.
    if (board.Format() == Game::GameFormat::StrokePlayLowScratchNet)
        return members(/*withHandicaps=*/true);
    if (!board.Config().UseHandicaps)
        return board.IsTeamGame() ? members(/*withHandicaps=*/false) : "";

    auto const handicap = "HCP " + Handicaps::Handicap::PlayingHcpToString(float(card.PlayingHandicap));
    if (!board.IsTeamGame())
        return handicap;
    auto const team = board.Game->GetTeamById(card.PlayerId);
    // With one ball the handicap belongs to the team, so the card's own figure is handed on.
    if (board.IsOneBall()) {
        return GameHelper::BuildSubtitleForCombinedTeamGame(board.Game.get(), board.Round->Id(), team.get(),
            /*includeHandicap=*/true, board.IsPrimary, float(card.PlayingHandicap));
    }
    if (Game::GameFormatSettings::ShowIndividualHandicaps(board.Format()))
        return members(/*withHandicaps=*/true);
    // What is left are teams whose members' handicaps are not shown: the name of the team, then
    // the handicap of the card.
    return Names::GetLocalizedName(team.get(), "-") + " | " + handicap;
}

// Only a large field marks the golfer and the golfer's friends.
bool IsMarked(BoardContext const& board, int64_t cardId)
{
    auto const& settings = Services::Need<Settings::AppSettingsService>();
    auto const& game = *board.Game;
    // Here cardId is the id of a user and can be compared directly; for a team the members have to
    // be looked up. With a limit of 15, a field of 14 marks nobody and one of 15 does.
    if (!board.IsTeamGame()) {
        return (Social::CommunityAPI::IsFriend(cardId) || cardId == Shell::SignedInUserId())
            && int(game.Players.size()) >= settings.GetInt("MinimumFriendCountForIndicator", LargeField);
    }
    // The size is tested first, so in a small field the members are not gathered for each row.
    return int(game.Teams.size()) >= settings.GetInt("MinimumTeamCountForIndicator", LargeField)
        && std::ranges::any_of(Game::PlayedGroups::GetMembers(game, board.Round->Id(), cardId),
            [](auto const& player) { return Social::CommunityAPI::IsFriend(player->UserId); });
}

// Until the group has ended its round.
std::string TeeTimeOf(BoardContext const& board, int64_t playerId)
{
    // A player without a group gets an empty text, like one whose group is closed.
    auto const group = board.Game->GetGroupByUserId(board.Round->Id(), playerId);
    return group && group->Status != Game::RoundGroupStatus::Closed
        ? Texts::Globalization::ToLocalizedTime(Game::GameTimeUtils::GetAdjustedTimeForGroup(*board.Game, group))
        : "";
}

std::string TotalOf(Scorecard const& card)
{
    // Has to come first, since the cases below take it that there is a score to show.
    if (Text::IsBlank(Totals::TotalScore(card))) // Nothing has been played.
        return "-";
    if (card.HasNetScores)
        return Totals::TotalScoreWithNet(card);
    // The score of the engine is preferred, and the net total stands in when that is blank. A
    // Score of "72" is shown as it is.
    return Text::IsBlank(card.Score) ? Totals::TotalNetScore(card) : card.Score;
}

}

void ScorecardElement::Init(BoardContext const& board, Scorecard const& card)
{
    // Begin is called for both nines, whatever the round has, and rows follow only where it
    // returns true.
    if (ScorecardRows::Begin(*_out, card.HolesType, HolesType::Front9))
        ScorecardRows::AddStrokePlay(*_out, card, HolesType::Front9);
    if (ScorecardRows::Begin(*_in, card.HolesType, HolesType::Back9))
        ScorecardRows::AddStrokePlay(*_in, card, HolesType::Back9);

    int const par = Totals::TotalPar(card);
    _score->SetText(Get("Leaderboard_Total", "Total {0}", Text::ToUpper(TotalOf(card))));
    // Without a position only the par is shown. In the default texts a par of 72 gives "Par 72",
    // and with position 3 "Pos 3, par 72".
    _position->SetText(Text::IsBlank(card.Position)
            ? Get("Leaderboard_Par", "Par {0}", par)
            : Get("Leaderboard_PositionAndPar", "Pos {0}, par {1}", ScorecardRows::Compact(card.Position), par));
    _buttons->Setup(board, card.PlayerId, card.PlayerId);
}

// Sets the visibility of each optional part both ways, so a row that is filled again keeps nothing
// of the entry before.
void LeaderboardListElement::SetData(
    BoardContext const& board, Game::ScorecardPtr const& card, std::function<void(float)> onOpened)
{
    auto const subtitle = SubtitleOf(board, *card);
    _position->SetText(ScorecardRows::Compact(card->Position));
    _title->SetText(Texts::Outside(TitleOf(board, *card)));
    _subTitle->SetText(Texts::Outside(subtitle));
    _subTitle->GetNode()->SetActive(!subtitle.empty());
    // A blank Thru leaves the column free for the tee time.
    _thru->SetText(Text::IsBlank(card->Thru) ? TeeTimeOf(board, card->PlayerId) : card->Thru);
    _friendIndicator->SetActive(IsMarked(board, card->PlayerId));
    ShowScore(board, *card);
    _lives->GetNode()->SetActive(card->RudevMax > 0);
    // A maximum of 3 with 1 used passes 2 of 3. With a maximum of 0 the indicators are hidden by
    // the line above.
    _lives->SetValue(card->RudevMax - card->RudevsUsed, card->RudevMax);

    bool const hasFlag = board.Round->GenericConfig.ShowFlags && !card->CountryCode.empty();
    _flag->GetNode()->SetActive(hasFlag);
    if (hasFlag)
        _flag->Setup(card->CountryCode);
    _badge->Setup(*board.Game, *board.Round, card->PlayerId);

    // The callbacks run after SetData has returned, so they hold copies of the board and of the
    // pointer to the card, not the references passed in.
    _scorecardController->Init({
        .IsOpen = card->KeepOpen,
        .Fill = [this, board, card] { _scorecard->Init(board, *card); },
        .OnToggled =
            [card, onOpened = std::move(onOpened)](bool isOpen, float height) {
                // Stored on closing too, otherwise a refresh would open the card again. The flag
                // is set before onOpened runs, which happens only on opening; an empty function
                // would throw there.
                card->KeepOpen = isOpen;
                if (isOpen)
                    onOpened(height);
            },
    });
}

// Over several rounds, to par is that of the event and the score column has that of this round.
void LeaderboardListElement::ShowScore(BoardContext const& board, Scorecard const& card)
{
    bool const isMultiround = board.Game->IsMultiround;
    // With -5 over the event and -2 in this round, several rounds show -5 here and -2 in the score
    // column. A single round shows -2 here and its Score there.
    auto const& toPar = isMultiround ? card.TotalToPar : card.ActiveToPar;
    _toPar->SetText(toPar);
    _toPar->SetColor(Game::ScoreUtils::ToParStringToColor(toPar));
    // Skins are tested first, so 3 skins won show as 3, over several rounds as well.
    _score->SetText(card.IsSkins ? std::to_string(card.SkinsWon) : isMultiround ? card.ActiveToPar : card.Score);
    _skinsImage->SetActive(card.IsSkins);
    _hiddenHolesIcon->SetActive(card.HasHiddenHoles);
}

MemberTable const& ScorecardElement::Members()
{
    static auto const table = MemberTable::Of<ScorecardElement>({
        Field<&ScorecardElement::_out>(),
        Field<&ScorecardElement::_in>(),
        Field<&ScorecardElement::_score>(),
        Field<&ScorecardElement::_position>(),
        Field<&ScorecardElement::_buttons>(),
    });
    return table;
}

MemberTable const& LeaderboardListElement::Members()
{
    // Built on the first call and kept for good, so the reference handed out stays valid.
    static auto const table = MemberTable::Of<LeaderboardListElement>({
        Field<&LeaderboardListElement::_position>(),
        Field<&LeaderboardListElement::_title>(),
        Field<&LeaderboardListElement::_subTitle>(),
        Field<&LeaderboardListElement::_toPar>(),
        Field<&LeaderboardListElement::_thru>(),
        Field<&LeaderboardListElement::_score>(),
        Field<&LeaderboardListElement::_lives>(),
        Field<&LeaderboardListElement::_skinsImage>(),
        Field<&LeaderboardListElement::_hiddenHolesIcon>(),
        Field<&LeaderboardListElement::_friendIndicator>(),
        Field<&LeaderboardListElement::_flag>(),
        Field<&LeaderboardListElement::_badge>(),
        Field<&LeaderboardListElement::_scorecardController>(),
        Field<&LeaderboardListElement::_scorecard>(),
    });
    return table;
}

// One array registers both types, in the order in which they are listed.
static ComponentType const Registered[] = {
    ComponentType::Add<ScorecardElement>("ScorecardElement"),
    ComponentType::Add<LeaderboardListElement>("LeaderboardListElement"),
};

}

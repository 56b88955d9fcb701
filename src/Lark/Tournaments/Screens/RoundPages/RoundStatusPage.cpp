/*
 * Shows one round to a player or organiser, and chooses which buttons and which group card fit.
 * Show resolves the user's status first and stores it; the helpers then read it from _status
 * instead of working it out again. Show also changes shared state, as it moves GameManager to the
 * user's group and hole. The loading cover is handled apart from this: Open removes it and Close
 * restores it, so filling the page does not reveal it.
 */
#include "Lark/Tournaments/Screens/RoundPages/RoundStatusPage.h"

#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Screens/Share/ShareEventMenu.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/Groups/GroupCard.h"
#include "Stage/Controls/Control.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Game::EventRoundPtr;
using Game::GameEventPtr;
namespace GameManager = GameSession::GameManager;

void RoundStatusPage::Open()
{
    _loading->SetActive(false);
    // Back to the top, as the page may have been left scrolled down.
    _scrollRect->SetVerticalPosition(1);
}

void RoundStatusPage::Close()
{
    _loading->SetActive(true);
    // These two buttons stay hidden until the next Show decides who may use them.
    _editButton->SetActive(false);
    _shareButton->SetActive(false);
}

void RoundStatusPage::Show(GameEventPtr const& game, EventRoundPtr const& round, Options const& options)
{
    // Must come first: the group card and the bottom button below are both derived from the stored
    // status.
    _status = UserRoundStatus::Resolve(game, round);
    // Without a group of the user's, the current group and hole are left as they were.
    if (auto const group = _status.Group) {
        GameManager::SetCurrentGroupId(group->Id());
        GameManager::SetCurrentHole(GameSession::GameScoringUtils::GetFirstHoleWithoutScore(game, round, group));
    }
    bool const isWaiting = _status.Status == RoundStatus::NoAssignedGroup;
    bool const canEdit = options.CanEdit;
    // Needed before SetOpenGameButtonState, which disables the button for a round without players.
    _hasPlayers = !game->GetPlayersByRoundId(round->Id()).empty();

    _roundStatus->SetText(_status.Text());
    PopulateRoundInfo(*game, round);
    PopulateGroupInfo(game, round, options.HasMatches);
    SetOpenGameButtonState(canEdit);
    _groupingsButton->Setup(options.Groupings);
    _groupingsButton->GetNode()->SetActive(canEdit);
    _editButton->SetActive(canEdit);
    // Sharing is open to players as well, whereas editing needs the right to edit.
    _shareButton->SetActive(canEdit || game->HasPlayer(Shell::SignedInUserId()));
    _viewTournamentButton->SetActive(!canEdit);
    // Hidden from editors, and from a user without a group when the groups are matches.
    _viewAllButton->SetActive(!canEdit && !(options.HasMatches && isWaiting));
    _noGroupElements->SetActive(!canEdit && isWaiting);
}

void RoundStatusPage::PopulateRoundInfo(Game::GameEvent const& game, EventRoundPtr const& round)
{
    using namespace Texts::Globalization;
    auto const course = game.GetCourseByRoundId(round->Id());
    auto const start = Game::GameTimeUtils::GetAdjustedTimeForRound(game, round);
    _tournamentName->SetText(EventScreens::NameOf(game, round));
    _courseAndClubName->SetText(course ? EventScreens::CourseAndClub(course->Name, course->ClubName) : "");
    _dateText->SetText(ToLocalizedDate(start, "d") + "  ·  " + ToLocalizedTime(start));
    _gameFormatName->SetText(EventScreens::FormatTitle(round->PrimaryGame()));
}

void RoundStatusPage::PopulateGroupInfo(GameEventPtr const& game, EventRoundPtr const& round, bool hasMatches)
{
    // Hides the whole card area without a group; the return below then leaves the cards untouched.
    _groupElements->SetActive(_status.Group != nullptr);
    if (!_status.Group)
        return;
    bool const isTeamGame = Game::GameFormatSettings::IsTeamGame({round->PrimaryGame(), round->SecondaryGame()});
    // Matches take precedence: a team game with matches uses the match card, not the team card.
    auto const shown = hasMatches ? _matchesCard : isTeamGame ? _teamsCard : _playersCard;
    // Each card is switched explicitly, because an earlier Show may have left another one visible.
    for (auto const& card : {_playersCard, _teamsCard, _matchesCard})
        card->GetNode()->SetActive(card == shown);
    shown->Setup(game, round, _status.Group);
    // Measured after Setup, once the card has its content. The holder needs the scaled size: a
    // card 400 high at a scale of 0.5 takes up 200.
    _cardHolder->SetPreferredHeight(shown->GetNode()->Height() * shown->GetNode()->LocalScale().Y);
}

void RoundStatusPage::SetOpenGameButtonState(bool canEdit)
{
    bool const isWaiting = _status.Status == RoundStatus::NoAssignedGroup;
    // A user without a group also reads "JoinRound", though the next line lets only an editor
    // press it. A finished round, or one whose group is closed, reads "ViewRound".
    _bottomButtonText->SetTerm(_status.IsPlayable() || isWaiting ? "JoinRound" : "ViewRound");
    _bottomButton->SetInteractable(_hasPlayers && (canEdit || !isWaiting));
}

void RoundStatusPage::OfferViewing()
{
    // Replaces what Show chose for the button, so it has to be called after Show, and again after
    // each further one. Unlike there, a user without a group can press it as long as the round has
    // players.
    _bottomButtonText->SetTerm("ViewRound");
    _bottomButton->SetInteractable(_hasPlayers);
}

void RoundStatusPage::OnClick_Share() { _shareEventMenu->Open(GameManager::Current()); }

MemberTable const& RoundStatusPage::Members()
{
    // Besides the handles, the table carries the share handler; the other buttons have no handler
    // in this class.
    static auto const table = MemberTable::Of<RoundStatusPage>({
        Field<&RoundStatusPage::_loading>(),
        Field<&RoundStatusPage::_scrollRect>(),
        Field<&RoundStatusPage::_roundStatus>(),
        Field<&RoundStatusPage::_tournamentName>(),
        Field<&RoundStatusPage::_courseAndClubName>(),
        Field<&RoundStatusPage::_dateText>(),
        Field<&RoundStatusPage::_gameFormatName>(),
        Field<&RoundStatusPage::_editButton>(),
        Field<&RoundStatusPage::_shareButton>(),
        Field<&RoundStatusPage::_viewTournamentButton>(),
        Field<&RoundStatusPage::_viewAllButton>(),
        Field<&RoundStatusPage::_groupingsButton>(),
        Field<&RoundStatusPage::_noGroupElements>(),
        Field<&RoundStatusPage::_groupElements>(),
        Field<&RoundStatusPage::_cardHolder>(),
        Field<&RoundStatusPage::_playersCard>(),
        Field<&RoundStatusPage::_teamsCard>(),
        Field<&RoundStatusPage::_matchesCard>(),
        Field<&RoundStatusPage::_bottomButton>(),
        Field<&RoundStatusPage::_bottomButtonText>(),
        Field<&RoundStatusPage::_shareEventMenu>(),
        Handler<&RoundStatusPage::OnClick_Share>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundStatusPage>("RoundStatusPage");

}

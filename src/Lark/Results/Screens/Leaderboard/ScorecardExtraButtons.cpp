/*
 * Runs the buttons at the foot of a scorecard: friend requests, chat, statistics, players,
 * comments and the round summary. Setup stores the board and the two ids, decides which buttons
 * are visible and starts loading the user behind the friend buttons. The click handlers work later
 * from those stored values. A row can be set up again while a request is still running, so the
 * asynchronous steps either go through _userLoad or compare the player's id afterwards.
 */
#include "Lark/Results/Screens/Leaderboard/ScorecardExtraButtons.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Results/Screens/Leaderboard/ScorecardReactions.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Results/Screens/TeamPlayersListPopup.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Setup/Model/GameHelper.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Relationships.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;
namespace CommunityAPI = Social::CommunityAPI;

namespace {

void LogEvent(std::string_view name) { Services::Need<Analytics::AnalyticsService>().Log(name); }

// A team that shares its ball has its handicap after its name.
std::string FormatTeamNameWithHcp(BoardContext const& board, int64_t teamId)
{
    auto const name = Game::GameLocalizationExtensions::GetLocalizedName(board.Game->GetTeamById(teamId).get());
    // Without a shared ball or without handicaps the plain name is enough.
    if (!board.IsOneBall() || !board.Config().UseHandicaps)
        return Texts::Outside(name);
    // The handicap is smaller and grey. For a team "Eagles" with a playing handicap of 12 the line
    // reads "Eagles", then the localized abbreviation and 12 in brackets.
    return Format::Text("{0} <color=#8A8A8E><size=43>({1} {2})</size></color>", Texts::Outside(name),
        Texts::ScriptLocalization::Get("HCPAbbrv"), Setup::GameHelper::GetPlayingHcpForTeam(teamId, board.IsPrimary));
}

// Only its organiser corrects an ended round, on its summary. An organiser who hasn't played it has no other way there
// than the cards.
bool IsCorrectedFromOutside(BoardContext const& board)
{
    return board.Round->IsCompleted == true && board.Game->IsCreator(SignedInUserId())
        && !board.Game->GetGroupByUserId(board.Round->Id(), SignedInUserId());
}

}

void ScorecardExtraButtons::Setup(BoardContext const& board, int64_t playerId, int64_t player2Id)
{
    // Copied, since the click handlers need the board long after this call.
    _board = board;
    _playerId = playerId;
    _player2Id = player2Id;
    _reactions->Init(board, playerId);

    // True for the card of one player outside match play. In a match the ids differ, say 7 and 9,
    // and a team card may have the same id twice but belongs to a team game.
    bool const isIndividual = !board.IsTeamGame() && !board.IsMatchPlay() && playerId == player2Id;
    bool const isCorrector = IsCorrectedFromOutside(board);
    // For an organiser who corrects the round from outside, the summary button takes the place of
    // the statistics on an individual card.
    _statsButton->SetActive(isIndividual && !isCorrector);
    _playersButton->SetActive(!isIndividual);
    // A match has its summary here for everybody; a card with a single id has it only for that
    // organiser.
    _summaryButton->SetActive(playerId != player2Id || isCorrector);
    _startConversationButton->SetActive(isIndividual && CommunityAPI::IsFriend(playerId));

    // The order matters: the load for the former player is cancelled first, then both friend
    // buttons are hidden until the new player's user is known.
    _userLoad.Cancel();
    SetAddFriendButtons(nullptr);
    auto const player = board.Game->GetPlayer(playerId);
    // Temporary players are left out, so their cards keep both friend buttons hidden.
    if (isIndividual && player && !player->IsTemporary)
        TaskUtils::Forget(ShowFriendButtons());
}

Task<> ScorecardExtraButtons::ShowFriendButtons()
{
    auto& users = Services::Need<Api::UserAPI>();
    // A cached user sets the buttons at once, without a wait in which they would be missing.
    if (auto const cached = users.GetByIDNoFetch(_playerId)) {
        SetAddFriendButtons(cached.get());
        co_return;
    }
    auto const user = co_await _userLoad.Only(users.GetByID(_playerId));
    // After a failed load both buttons stay hidden, as Setup left them.
    if (!user.HasError())
        SetAddFriendButtons(user.Value().get());
}

void ScorecardExtraButtons::SetAddFriendButtons(Api::UserObject const* user)
{
    // Without a user this is false, and so is everything derived from it, which hides both
    // buttons. The golfer's own card and those of friends end the same way.
    bool const isStranger = user && user->UserId != SignedInUserId() && !CommunityAPI::IsFriend(user->UserId);
    bool const isRequested = isStranger && CommunityAPI::HasFriendRequest(user->UserId);
    // At most one of the two buttons is visible: an open request offers to cancel it, and without
    // one the user must also be friendable.
    _sendFriendRequestButton->SetActive(isStranger && !isRequested && CommunityAPI::IsFriendable(user));
    _cancelFriendRequestButton->SetActive(isRequested);
}

Task<> ScorecardExtraButtons::ChangeFriendRequest(bool isRequested)
{
    auto const show = [this](bool isSent) {
        _sendFriendRequestButton->SetActive(!isSent);
        _cancelFriendRequestButton->SetActive(isSent);
    };
    // The buttons change before the server answers, so the click has an immediate effect.
    show(isRequested);
    // Setup may give the row another player during the wait, so the id is kept to compare with
    // afterwards.
    auto const playerId = _playerId;
    auto const action = isRequested ? Social::RelationshipAction::Request : Social::RelationshipAction::Cancel;
    auto const changed = co_await Social::Relationships::Change(action, playerId, "ScorecardExtraButtons");
    // A failure puts the former button back, but only if the row still shows the same player.
    // Otherwise it would change the buttons of somebody else.
    if (changed.HasError() && playerId == _playerId)
        show(!isRequested);
}

void ScorecardExtraButtons::OnClick_SendFriendRequest()
{
    LogEvent("ScorecardSendFriendRequestButton");
    TaskUtils::Forget(ChangeFriendRequest(/*isRequested=*/true));
}

void ScorecardExtraButtons::OnClick_CancelFriendRequest()
{
    LogEvent("ScorecardCancelFriendRequestButton");
    TaskUtils::Forget(ChangeFriendRequest(/*isRequested=*/false));
}

void ScorecardExtraButtons::OnClick_OpenStats()
{
    LogEvent("ScorecardGameStatsButton");
    Router::Next(Format::Text(
        "/statistics/{0}/round/{1}/{2}", _playerId, _board.Round->Id(), _board.IsPrimary ? "primary" : "side"));
}

void ScorecardExtraButtons::OnClick_OpenGameSummary()
{
    // Leaving the new summary must not lead back into an older one.
    if (Router::History().GetPreviousEntry().Uri.starts_with("/roundsummaryview")) {
        // Takes off two entries: the latest one, and then the older summary that the check found
        // before it.
        Router::History().RemoveLatest();
        Router::History().RemoveLatest();
    }
    // The summary opens for the side the golfer belongs to, either by their own id or by the id of
    // their card, as for a member of a team. With sides 7 and 9, a golfer whose card is 9 opens 9;
    // anybody else, spectators included, opens 7.
    bool const isOnTheRight = SignedInUserId() == _player2Id || _board.CardId(SignedInUserId()) == _player2Id;
    Services::Need<GameSession::GameService>().Analytics.Log("ScorecardGameSummaryButton");
    Router::Next(Format::Text("/roundsummaryview/{0}/{1}", _board.Round->Id(), isOnTheRight ? _player2Id : _playerId));
}

void ScorecardExtraButtons::OnClick_Comment()
{
    constexpr auto Event = "ScorecardCommentGameButton";
    // Two different ids mean a match, which is commented on as a whole. With a single id the
    // comment is about that team or player.
    if (_playerId != _player2Id) {
        Services::Need<GameSession::GameService>().Analytics.Log(Event);
        Social::PostUtils::CommentMatch();
        return;
    }
    LogEvent(Event);
    if (_board.IsTeamGame())
        Social::PostUtils::CommentTeam(_playerId);
    else
        Social::PostUtils::CommentUser(_playerId);
}

void ScorecardExtraButtons::OnClick_ShowPlayers()
{
    // Gives the people behind an id: the one player in an individual game, or the members that
    // played the round. An id without a player also takes the second way.
    auto const playersOf = [&](int64_t id) {
        if (auto const player = _board.Game->GetPlayer(id); player && !_board.IsTeamGame())
            return std::vector{player};
        return Game::PlayedGroups::GetMembers(*_board.Game, _board.Round->Id(), id);
    };
    // Individual opponents are listed without headings. Teams have their names above the players,
    // one list for a team card and two for a match.
    if (!_board.IsTeamGame()) {
        TeamPlayersListPopup::Open(playersOf(_playerId), playersOf(_player2Id));
    } else if (_playerId == _player2Id) {
        TeamPlayersListPopup::Open(FormatTeamNameWithHcp(_board, _playerId), playersOf(_playerId));
    } else {
        TeamPlayersListPopup::Open(FormatTeamNameWithHcp(_board, _playerId), playersOf(_playerId),
            FormatTeamNameWithHcp(_board, _player2Id), playersOf(_player2Id));
    }
}

Task<> ScorecardExtraButtons::OnClick_OpenConversation()
{
    auto& chat = Services::Need<Chat::ConversationManager>();
    // The route history is kept, so the golfer can go back from the chat to the leaderboard.
    auto const opened = co_await chat.OpenConversation(_playerId, /*clearRouteHistory=*/false);
    if (!opened.HasError()) {
        // Logged only once the conversation is open; a failure is logged as an error with its
        // position and shown to the golfer.
        LogEvent("ScorecardOpenConversationButton");
        co_return;
    }
    chat.Analytics.LogError(
        chat.ActiveConversation(), opened.Error(), {{"position", "LeaderboardScorecard::OpenConversation"}});
    Shell::PopupManager::Error(opened.Error());
}

MemberTable const& ScorecardExtraButtons::Members()
{
    static auto const table = MemberTable::Of<ScorecardExtraButtons>({
        Field<&ScorecardExtraButtons::_reactions>(),
        Field<&ScorecardExtraButtons::_sendFriendRequestButton>(),
        Field<&ScorecardExtraButtons::_cancelFriendRequestButton>(),
        Field<&ScorecardExtraButtons::_startConversationButton>(),
        Field<&ScorecardExtraButtons::_statsButton>(),
        Field<&ScorecardExtraButtons::_playersButton>(),
        Field<&ScorecardExtraButtons::_summaryButton>(),
        Handler<&ScorecardExtraButtons::OnClick_OpenStats>(),
        Handler<&ScorecardExtraButtons::OnClick_OpenGameSummary>(),
        Handler<&ScorecardExtraButtons::OnClick_SendFriendRequest>(),
        Handler<&ScorecardExtraButtons::OnClick_CancelFriendRequest>(),
        Handler<&ScorecardExtraButtons::OnClick_Comment>(),
        Handler<&ScorecardExtraButtons::OnClick_ShowPlayers>(),
        Handler<&ScorecardExtraButtons::OnClick_OpenConversation>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ScorecardExtraButtons>("ScorecardExtraButtons");

}

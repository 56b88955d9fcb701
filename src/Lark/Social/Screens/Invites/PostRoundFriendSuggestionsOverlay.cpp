/*
 * Picks the strangers out of a round group, queues the overlay for them and keeps its rows up to
 * date while it is open. Two subscriptions, to the route history and to the user's community, both
 * lead to UpdatePlayers, which decides whether to step aside, refresh or close. Row i belongs to
 * player i, so the rows must exist before the first update. The overlay reports to the ActionQueue
 * under the same ActionId it was queued with.
 */
#include "Lark/Social/Screens/Invites/PostRoundFriendSuggestionsOverlay.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/RoundGroup.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/UserElement.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;
namespace ActionQueue = Shell::ActionQueue;

namespace {

constexpr char ActionId[] = "PostRoundFriendSuggestionsOverlay";
constexpr int DelayMilliseconds = 500; // Before it closes by itself.

// Used both to choose the players and to notice that nobody is left; a friend request or a follow
// counts as much as a friendship.
bool IsStranger(Game::PlayerPtr const& player)
{
    auto const id = player->UserId;
    return id != SignedInUserId() && !player->IsTemporary && !CommunityAPI::IsFriend(id)
        && !CommunityAPI::HasFriendRequest(id) && !CommunityAPI::IsFollowed(id);
}

}

bool PostRoundFriendSuggestionsOverlay::TryOpen(
    Game::GameEvent const& game, Game::RoundGroup const& group, std::string activeView)
{
    std::vector<Game::PlayerPtr> players;
    for (auto const& member : group.GetPlayers()) {
        if (auto const player = game.GetPlayer(member.UserId); player && IsStranger(player))
            players.push_back(player);
    }
    if (players.empty())
        return false;
    // The lambda may run long after this call, so it holds copies rather than the references to
    // game and group.
    auto const open = [players, activeView] {
        Take<PostRoundFriendSuggestionsOverlay>("UI/Overlays/PostRoundFriendSuggestionsOverlay")
            ->Setup(players, activeView);
    };
    ActionQueue::Enqueue(ActionId, open, /*priority=*/-1);
    return true;
}

void PostRoundFriendSuggestionsOverlay::Setup(std::vector<Game::PlayerPtr> players, std::string activeView)
{
    _players = std::move(players);
    _activeView = std::move(activeView);
    PoolingSystem::ReleaseChildren(_content.Get());
    for (std::size_t i = 0; i < _players.size(); ++i)
        PoolingExtensions::AddChildren(_content.Get(), _friendElement.Get());
    _events += Router::History().OnHistoryUpdated.Add([this](auto const&, bool) { UpdatePlayers(); });
    _events += CommunityAPI::OnUserCommunityChanged().Add([this](int64_t, auto const&) { UpdatePlayers(); });
    UpdatePlayers();
    SlideIn();
}

void PostRoundFriendSuggestionsOverlay::UpdatePlayers()
{
    bool const isOnTop = Router::History().GetLatestEntry().Uri == _activeView;
    SetAside(!isOnTop);
    // Neither rows nor closing matter while another route is on top; the history event brings an
    // update when the user returns.
    if (!isOnTop)
        return;
    for (std::size_t i = 0; i < _players.size(); ++i)
        _content->Children()[i]->GetComponent<UserElement>()->SetUserData(*_players[i], /*hcp=*/{}, /*teeboxName=*/{});
    // Players stay in the list once asked: with three shown, it stays open until the last of them
    // is no stranger any more.
    if (std::ranges::none_of(_players, IsStranger))
        TaskUtils::Forget(CloseSoon());
}

Task<> PostRoundFriendSuggestionsOverlay::CloseSoon()
{
    co_await _closing.Only(MainLoop::Delay(DelayMilliseconds));
    Close();
}

void PostRoundFriendSuggestionsOverlay::OnClosed()
{
    // Comes first, because none_of holds for an empty list: an update after _players is cleared
    // would start another closing.
    _events.Clear();
    _players.clear();
    ActionQueue::ActionFinished(ActionId);
}

MemberTable const& PostRoundFriendSuggestionsOverlay::Members()
{
    static auto const table = MemberTable::Of<PostRoundFriendSuggestionsOverlay, SheetOverlay>({
        Field<&PostRoundFriendSuggestionsOverlay::_content>(),
        Field<&PostRoundFriendSuggestionsOverlay::_friendElement>(),
    });
    return table;
}

static auto const Registered =
    ComponentType::Add<PostRoundFriendSuggestionsOverlay>("PostRoundFriendSuggestionsOverlay");

}

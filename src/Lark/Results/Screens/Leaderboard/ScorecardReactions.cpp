/*
 * Shows and changes the reactions to a scorecard. Init turns the board and the player into a key,
 * and Refresh shows the cached reactions for it before fetching current ones. A tap on the like
 * button or a choice in the reaction bar goes to Send, whose answer passes through SetState like
 * fetched data. SetState updates the button, the row and the total. The key can change during a
 * request, so Send compares it before touching the display, while loads go through _load.
 */
#include "Lark/Results/Screens/Leaderboard/ScorecardReactions.h"

#include "Core/Log.h"
#include "Core/TaskUtils.h"
#include "Device/Haptics.h"
#include "Lark/Analytics/AnalyticsService.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Screens/Reactions/BottomMenuReactionsOverlay.h"
#include "Lark/Social/Screens/Reactions/ReactionBar.h"
#include "Lark/Social/Screens/Reactions/ReactionsRow.h"
#include "Lark/Social/Services/ReactionService.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Input/Gestures.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Results {

using namespace Stage;
using Analytics::AnalyticsService;
using Social::ReactionService;
namespace ReactionTypes = Social::ReactionTypes;

namespace {

constexpr float HoldSeconds = 0.4f;

std::string KeyOf(BoardContext const& board, int64_t playerId)
{
    auto const roundId = board.Round->Id();
    // An id of 0 or below gives an empty key, for which Init hides the whole component. Round 12
    // with player 0 is such a case.
    auto const key = [&](auto create, int64_t id) { return roundId > 0 && id > 0 ? create(roundId, id) : ""; };
    // Outside match play the id already names what is reacted to, a team or a user.
    if (!board.IsMatchPlay())
        return key(
            board.IsTeamGame() ? ReactionService::CreateRoundTeamKey : ReactionService::CreateRoundUserKey, playerId);
    // In a team match the reactions belong to the group, so the cards of both sides share them if
    // they played in the same group.
    if (board.IsTeamGame()) {
        auto const group = board.Game->GetGroupByUserId(roundId, playerId);
        return key(ReactionService::CreateRoundGroupKey, group ? group->Id() : 0);
    }
    // In a match between individuals the key is made from the team that the player belongs to in
    // this round. Without one the id is 0 and the key empty.
    auto const team = Game::PlayedGroups::GetTeam(*board.Game, roundId, playerId);
    return key(ReactionService::CreateRoundTeamKey, team ? team->Id : 0);
}

}

void ScorecardLikeButton::OnCreate()
{
    auto const longPress = GetNode()->AddComponent<LongPressGesture>();
    longPress->Duration = HoldSeconds;
    // Only the start of the gesture counts, so one long press calls OnHeld once, however long it
    // lasts.
    _longPresses = longPress->OnGesture.Add([this](Gesture const& press) {
        if (press.Phase == GesturePhase::Started)
            OnHeld();
    });
}

void ScorecardLikeButton::ShowLoading()
{
    // SetState comes first, as it stops a running animation but also shows the button and hides
    // the loading icon. The two lines after it reverse that.
    SetState("", /*animate=*/false);
    _buttonRoot->SetActive(false);
    _loadingIcon->SetActive(true);
}

void ScorecardLikeButton::SetState(std::string const& reactionType, bool animate)
{
    // A running animation would still set its own, older icon halfway through.
    _tween.Kill();
    _loadingIcon->SetActive(false);
    _buttonRoot->SetActive(true);
    // A killed animation can leave the button at any scale between 0.1 and 1.
    _buttonRoot->SetLocalScale(1);
    if (!animate) {
        SetIcon(reactionType);
        return;
    }
    // The icon changes while the button is at a tenth of its size, so the swap is hardly seen.
    _tween = Tweens::NewSequence()
                 ->Append(Tweens::Scale(_buttonRoot.Get(), 0.1f, _shrinkDuration)->SetEase(Ease::OutCubic))
                 ->AppendCallback([this, reactionType] { SetIcon(reactionType); })
                 ->Append(Tweens::Scale(_buttonRoot.Get(), 1, _enlargeDuration)->SetEase(Ease::OutCubic));
}

void ScorecardLikeButton::SetIcon(std::string const& reactionType)
{
    // A like has no emoji here and uses the like icon instead. Any reaction with an emoji hides
    // that icon.
    auto const emoji = reactionType == ReactionTypes::Like ? "" : ReactionTypes::EmojiOf(reactionType);
    _emoji->SetText(emoji);
    _likeIcon->GetNode()->SetActive(emoji.empty());
    // An empty type means that the golfer hasn't reacted, which shows as the outline colour.
    _likeIcon->SetColor(Shell::ColorManager::GetColor(reactionType.empty() ? "OUTLINE" : "CVGREEN"));
}

void ScorecardReactions::Init(BoardContext const& board, int64_t playerId)
{
    // A load for the former card must not fill this one.
    _load.Cancel();
    auto const key = KeyOf(board, playerId);
    // The exchange stores the new key and compares the former one with it, so the bar is set up
    // again only for a different card.
    if (std::exchange(_key, key) != key) // A new score of the same player leaves the bar open.
        _reactionBar->Init([this](std::string const& type) { TaskUtils::Forget(Send(type, /*isAdding=*/true)); });
    _gameFormatId = board.Format();
    GetNode()->SetActive(!_key.empty());
    if (!_key.empty())
        TaskUtils::Forget(Refresh());
}

Task<> ScorecardReactions::Refresh()
{
    auto& reactions = Services::Need<ReactionService>();
    auto const cached = reactions.GetCached(_key);
    // Without a cached value an empty aggregate clears what the former card showed, and the
    // loading icon then covers the button.
    SetState(cached.value_or(Social::Aggregate()), /*animate=*/false);
    if (!cached)
        _likeButton->ShowLoading();

    auto const fetched = co_await _load.Only(reactions.GetReactionsForKey(_key));
    if (!fetched.HasError()) {
        SetState(fetched.Value(), /*animate=*/false);
        co_return;
    }
    // Takes the button out of its loading state and shows the last known reaction, which is none
    // if nothing was cached.
    _likeButton->SetState(_currentReactionType, /*animate=*/false);
    Services::Need<AnalyticsService>().LogError(fetched.Error());
    Log::Warning("ScorecardReactions::Init: "
        + Texts::ScriptLocalization::FormatMessage(fetched.Error(), /*includeExtraInfo=*/true));
    // Waits for the connection and then starts over. The wait goes through _load as well, which
    // Init cancels when the row is set up again.
    co_await _load.Also(Api::Connection::UntilBack());
    TaskUtils::Forget(Refresh());
}

void ScorecardReactions::SetState(Social::Aggregate const& aggregate, bool animate)
{
    auto const& own = aggregate.Viewer.Reactions;
    // Only the first of the viewer's own reactions is used, for the button as well as for the next
    // toggle.
    _currentReactionType = own.empty() ? "" : own.front();
    // Gaining or changing a reaction can animate; removing it changes the icon at once.
    _likeButton->SetState(_currentReactionType, animate && !own.empty());

    _reactionsRow->Refresh(&aggregate);
    // The total covers all types: 3 likes and 2 of another reaction give 5.
    _reactionCount = 0;
    for (auto const& [type, data] : aggregate.Reactions)
        _reactionCount += data.Count;
}

// Adding a reaction replaces the golfer's former one.
Task<> ScorecardReactions::Send(std::string type, bool isAdding)
{
    auto& reactions = Services::Need<ReactionService>();
    // Both are copied before the wait, during which Init or Refresh can change the members.
    auto const key = _key;
    auto const former = _currentReactionType;
    auto const request = isAdding ? reactions.PutReactionForKey(key, type) : reactions.DeleteReactionForKey(key, type);
    auto const changed = co_await request;
    if (changed.HasError()) {
        Services::Need<AnalyticsService>().LogError(changed.Error());
        Shell::PopupManager::Error(changed.Error());
        co_return;
    }

    // The change has been made by now, so it is logged even if the row has moved on. Replacing a
    // reaction logs a deletion and then an addition; removing one logs just the deletion.
    if (!former.empty())
        LogReaction("ScorecardReactionDelete", former);
    if (isAdding)
        LogReaction("ScorecardReactionAdd", type);
    if (key != _key)
        co_return; // The row shows somebody else by now.
    // A fetch begun before the change could still arrive and put the former reactions back.
    _load.Cancel();
    SetState(changed.Value(), /*animate=*/true);
}

void ScorecardReactions::LogReaction(std::string_view event, std::string const& type) const
{
    Services::Need<AnalyticsService>().Log(
        event, {{"reactionType", type}, {"gameFormat", Game::GameFormatSettings::GetName(_gameFormatId)}});
}

Task<> ScorecardReactions::OnClick_ToggleLike()
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Rigid);
    // A tap adds a like only if there is no reaction yet. Otherwise it removes the present one,
    // whatever its type.
    bool const isAdding = _currentReactionType.empty();
    return Send(isAdding ? ReactionTypes::Like : _currentReactionType, isAdding);
}

void ScorecardReactions::OnClick_ActivateReactionBar()
{
    if (!_reactionBar->IsActive)
        _reactionBar->Open();
}

void ScorecardReactions::OnClick_OpenLikes()
{
    Services::Need<AnalyticsService>().Log("ScorecardReactorListOpen");
    // Without reactions there is nobody to list, so the overlay stays closed.
    if (_reactionCount > 0)
        Social::BottomMenuReactionsOverlay::Open(
            ReactionService::GetReactorPagerForKey(_key), {.Count = int(_reactionCount)});
}

MemberTable const& ScorecardLikeButton::Members()
{
    static auto const table = MemberTable::Of<ScorecardLikeButton>({
        Field<&ScorecardLikeButton::_buttonRoot>(),
        Field<&ScorecardLikeButton::_likeIcon>(),
        Field<&ScorecardLikeButton::_emoji>(),
        Field<&ScorecardLikeButton::_loadingIcon>(),
        Field<&ScorecardLikeButton::_shrinkDuration>(),
        Field<&ScorecardLikeButton::_enlargeDuration>(),
        Field<&ScorecardLikeButton::OnHeld>(),
    });
    return table;
}

MemberTable const& ScorecardReactions::Members()
{
    static auto const table = MemberTable::Of<ScorecardReactions>({
        Field<&ScorecardReactions::_likeButton>(),
        Field<&ScorecardReactions::_reactionsRow>(),
        Field<&ScorecardReactions::_reactionBar>(),
        Handler<&ScorecardReactions::OnClick_ActivateReactionBar>(),
        Handler<&ScorecardReactions::OnClick_OpenLikes>(),
        Handler<&ScorecardReactions::OnClick_ToggleLike>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<ScorecardLikeButton>("ScorecardLikeButton"),
    ComponentType::Add<ScorecardReactions>("ScorecardReactions"),
};

}

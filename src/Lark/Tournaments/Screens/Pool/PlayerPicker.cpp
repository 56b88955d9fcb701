/*
 * Lets the user collect players for an event from a searchable list, and keeps the picks in a
 * strip until the caller takes them. Open starts loading the candidates and goes on to Show, which
 * binds the event and draws. Adding or removing a pick redraws through RefreshUI too, so the
 * count, the strip and the picked marks in the rows agree. TakeNewPlayers marks picks as taken
 * without dropping them, and Close releases the event but keeps the picks.
 */
#include "Lark/Tournaments/Screens/Pool/PlayerPicker.h"

#include <algorithm>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Setup/Screens/Players/AddTemporaryPlayerElement.h"
#include "Lark/Setup/Screens/Players/GroupPlayersContainer.h"
#include "Lark/Setup/Screens/Players/ManagePlayersPlayerElement.h"
#include "Lark/Setup/Services/GamePolicyUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/Pool/RowStrip.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Tournaments {

using Game::PlayerPtr;
using Setup::Candidate;
using Texts::ScriptLocalization::Get;

namespace {

constexpr char TempPlayerDataKey[] = "poolplayer";

}

void PlayerPicker::Open(EventPtr event, bool beginsAnew)
{
    // Close leaves _eventId as it is, so opening the same event again finds its picks; another
    // event clears them.
    if (event->Id() != _eventId)
        ClearPicks();
    if (beginsAnew)
        _searchInput->SetTextWithoutNotify("");
    // A player made on the temporary-player page comes back under this key, which
    // OnClick_AddTemporaryPlayer puts into the route. The two checks keep out anyone already
    // picked or in the event.
    auto const created = Storage::MemoryCache::Consume<PlayerPtr>(TempPlayerDataKey);
    if (created && !IsPicked(created->UserId) && !event->HasPlayer(created->UserId))
        _recentlyAdded.push_back({created});
    _list->ScrollToStart();
    // Not awaited: the page is drawn at once with what the source has, while the candidates load.
    TaskUtils::Forget(LoadCandidates());
    _candidates.Search(_searchInput->Text());
    Show(std::move(event));
}

Task<> PlayerPicker::LoadCandidates()
{
    // Lives in the coroutine's frame, so input stays blocked until loading ends, even if it ends
    // with an exception.
    Shell::LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    co_await _candidates.Open();
}

void PlayerPicker::Show(EventPtr event)
{
    _event = std::move(event);
    _eventId = _event->Id();
    RefreshUI();
}

void PlayerPicker::Close()
{
    _event = nullptr;
    _candidates.Close();
    _list->ShowLoading();
}

std::vector<PlayerPtr> PlayerPicker::TakeNewPlayers()
{
    std::vector<PlayerPtr> players;
    for (auto& pick : _recentlyAdded) {
        // The caller gets copies, so changing them leaves the strip's players alone. IsNew reads
        // IsTaken, so the mark must come after it; a second call then returns nobody until someone
        // new is picked.
        if (IsNew(pick))
            players.push_back(std::make_shared<Game::Player>(*pick.Player));
        pick.IsTaken = true;
    }
    return players;
}

bool PlayerPicker::IsNew(Pick const& pick) const { return !pick.IsTaken && !_event->HasPlayer(pick.Player->UserId); }

bool PlayerPicker::IsPicked(int64_t userId) const
{
    return std::ranges::any_of(_recentlyAdded, [userId](Pick const& pick) { return pick.Player->UserId == userId; });
}

int PlayerPicker::PlayerCount() const
{
    // A pick the event already has is counted once: 10 players still in and 3 picks, one of them
    // among the 10, give 10 + 2 = 12. A taken pick counts only through the event's own players.
    return int(std::ssize(Game::PlayedGroups::StillIn(_event->GetPlayers()))
        + std::ranges::count_if(_recentlyAdded, [this](Pick const& pick) { return IsNew(pick); }));
}

void PlayerPicker::RefreshUI()
{
    if (!_event)
        return;
    _playerPoolFullElement->SetActive(IsFull());
    _playerCountText->SetText(Format::Text("{0}/{1}", PlayerCount(), _event->PlayerLimit()));
    ShowPicks();
    ShowCandidates();
}

void PlayerPicker::ShowPicks()
{
    _noPlayersIndicator->SetActive(_recentlyAdded.empty());
    _strip->GetNode()->SetActive(!_recentlyAdded.empty());
    int const countBefore = _strip->Scroll().ItemCount();
    int const count = int(_recentlyAdded.size());
    // The strip draws from a copy of the picks, so an index stays valid after a removal shortens
    // the list.
    _strip->Show<Setup::GroupPlayerElement>(
        count, [this, picks = _recentlyAdded](Setup::GroupPlayerElement& element, int index) {
            auto const& player = picks[size_t(index)].Player;
            element.Setup(player, [this, userId = player->UserId] { RemovePlayerFromPool(userId); });
        });
    auto& scroll = _strip->Scroll();
    // Scrolls to the end only when a pick was added and there is something left to scroll to; a
    // removal starts no scroll.
    if (count > countBefore && scroll.SpaceBelow() > 0) {
        _stripScroll = Stage::Tweens::Value(scroll.HorizontalPosition(), 1.f, _animDuration, [&scroll](float position) {
            scroll.SetHorizontalPosition(position);
        })->SetOwner(&scroll);
    }
}

void PlayerPicker::ShowCandidates()
{
    Controls::RowList rows;
    auto const add = [&](Candidate const& candidate) {
        // The row shares ownership of the event, so it can still be filled after Close has let go
        // of it.
        rows.AddWith(_userElementPrefab, [this, event = _event, candidate](Setup::ManagePlayersPlayerElement& row) {
            row.SetUserData(*event, candidate, IsPicked(candidate.Player->UserId),
                [this](PlayerPtr const& player) { AddOrRemovePlayer(player); });
        });
    };
    // Search results replace the usual sections, the temporary-player row included.
    if (auto const& found = _candidates.SearchResults()) {
        std::ranges::for_each(*found, add);
    } else {
        rows.Add(_temporaryPlayerElement, [this] { OnClick_AddTemporaryPlayer(); });
        std::ranges::for_each(Setup::CandidateSource::GetOwn(*_event), add);
        auto const recent = _candidates.GetRecent(*_event);
        for (auto const& candidate : recent) {
            rows.AddHeader(Get("RecentlyPlayedWith"));
            add(candidate);
        }
        for (auto const& candidate : _candidates.Friends()) {
            auto const isSame = [&](Candidate const& other) {
                return other.Player->UserId == candidate.Player->UserId;
            };
            // Someone already listed as a recent player isn't repeated among the friends.
            if (std::ranges::any_of(recent, isSame))
                continue;
            rows.AddHeader(Get("Friends"));
            add(candidate);
        }
    }
    _list->Show(std::move(rows));
}

void PlayerPicker::AddOrRemovePlayer(PlayerPtr const& player)
{
    // A tap on a picked player removes them, even with the event full; adding needs both the
    // policy's consent and room.
    if (IsPicked(player->UserId)) {
        RemovePlayerFromPool(player->UserId);
    } else if (Setup::GamePolicyUtils::IsAllowedToAddPlayerToGame(*player) && !IsFull()) {
        _recentlyAdded.push_back({player});
        RefreshUI();
    }
}

void PlayerPicker::RemovePlayerFromPool(int64_t userId)
{
    std::erase_if(_recentlyAdded, [userId](Pick const& pick) { return pick.Player->UserId == userId; });
    RefreshUI();
}

void PlayerPicker::OnClick_AddTemporaryPlayer()
{
    if (!IsFull())
        Shell::Router::Next(Format::Text("/multiround/addtemp/{0}", TempPlayerDataKey));
}

MemberTable const& PlayerPicker::Members()
{
    static auto const table = MemberTable::Of<PlayerPicker>({
        Field<&PlayerPicker::_strip>(),
        Field<&PlayerPicker::_noPlayersIndicator>(),
        Field<&PlayerPicker::_playerPoolFullElement>(),
        Field<&PlayerPicker::_playerCountText>(),
        Field<&PlayerPicker::_searchInput>(),
        Field<&PlayerPicker::_list>(),
        Field<&PlayerPicker::_temporaryPlayerElement>(),
        Field<&PlayerPicker::_userElementPrefab>(),
        Field<&PlayerPicker::_animDuration>(),
        Handler<&PlayerPicker::SearchInputTextChanged>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<PlayerPicker>("PlayerPicker");

}

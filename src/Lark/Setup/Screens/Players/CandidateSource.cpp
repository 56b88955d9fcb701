#include "Lark/Setup/Screens/Players/CandidateSource.h"

#include <algorithm>

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Model/UserPlayers.h"
#include "Lark/Api/UntilLoaded.h"
#include "Lark/Api/UserExtensions.h"
#include "Lark/Api/UserObjectExtensions.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Setup/Model/GameCommunityUtils.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/SearchAPI.h"

namespace Lark::Setup {

using namespace Game;
using namespace Social;

namespace {

Candidate ToCandidate(Api::UserObject const& user)
{
    return {MakePlayer(user), Api::UserObjectExtensions::GetHomeClubName(user)};
}

std::vector<Candidate> ToCandidates(CommunityListPtr const& list, bool isSearch)
{
    std::vector<Candidate> candidates;
    for (auto const& user : GameCommunityUtils::BuildPlayerListFromCommunity(list.get(), isSearch))
        candidates.push_back(ToCandidate(*user));
    return candidates;
}

}

CandidateSource::CandidateSource(Stage::Component const* owner, std::function<void()> onChanged)
    : _onChanged(std::move(onChanged)), _recentLoad(owner), _search(owner)
{
}

Task<> CandidateSource::Open()
{
    _search.Cancel();
    _recentLoad.Cancel();
    _searchResults.reset();
    _recentList.clear();
    auto const me = Shell::SignedInUserId();
    auto const community = CommunityAPI::UserCommunityByIDNoFetch(me);
    _friendsList = ToCandidates(community, /*isSearch=*/false);
    _communityChanged =
        CommunityAPI::OnUserCommunityChanged().Add([this, me](int64_t userId, CommunityListPtr const& list) {
            if (userId != me)
                return;
            _friendsList = ToCandidates(list, /*isSearch=*/false);
            _onChanged();
        });
    // Friends change their handicaps, and the round takes those in the list.
    TaskUtils::Forget(CommunityAPI::UserCommunityByID(me, /*forceRefresh=*/true));

    co_await LoadRecent();
}

Task<> CandidateSource::LoadRecent()
{
    auto& games = Services::Need<Results::UserRoundsService>().GamesAPI;
    auto recent = games.GetPlayedWithNoFetch(/*failIfExpired=*/true);
    if (!recent) {
        auto const fetched = co_await _recentLoad.Also(games.GetPlayedWith());
        if (fetched.HasError()) { // Whoever opens the page doesn't wait for the network.
            fetched.Error()->DebugLog("CandidateSource::LoadRecent", /*isWarning=*/true);
            TaskUtils::Forget(LoadRecentOnceBack());
            co_return;
        }
        recent = fetched.Value();
    }
    for (auto const& user : *recent)
        _recentList.push_back({MakePlayer(user), Api::UserExtensions::GetHomeClubName(user)});
    _onChanged();
}

Task<> CandidateSource::LoadRecentOnceBack()
{
    co_await _recentLoad.Also(Api::Connection::UntilBack());
    co_await LoadRecent();
}

void CandidateSource::Search(std::string text)
{
    if (!Text::IsBlank(text) && Text::Length(text) > 1) {
        TaskUtils::Forget(StartUserSearch(std::move(text)));
        return;
    }
    _search.Cancel();
    _searchResults.reset();
    _onChanged();
}

Task<> CandidateSource::StartUserSearch(std::string text)
{
    auto& search = Services::Need<SearchAPI>();
    // The friends stay in the list meanwhile, and can be added without a network.
    auto const found =
        co_await Api::UntilLoaded(_search, [&search, text] { return search.SearchUser(text, UserSearchType::All); });
    _searchResults = ToCandidates(found.Value(), /*isSearch=*/true);
    OnFound();
    _onChanged();
}

std::vector<Candidate> CandidateSource::GetOwn(EventBase const& event)
{
    std::vector<Candidate> own;
    if (auto const me = Shell::SignedInUser(); me && !event.HasPlayer(me->UserId))
        own.push_back(ToCandidate(*me));
    for (auto const& player : event.GetPlayers()) {
        if (player->IsTemporary)
            own.push_back({.Player = player});
    }
    return own;
}

std::vector<Candidate> CandidateSource::GetRecent(EventBase const& event) const
{
    auto recent = _recentList;
    std::erase_if(recent, [&](Candidate const& candidate) {
        auto const player = event.GetPlayer(candidate.Player->UserId);
        return player && player->IsTemporary;
    });
    for (auto& candidate : recent) { // The friends' list is the newer one.
        auto const userId = candidate.Player->UserId;
        auto const friendEntry =
            std::ranges::find(_friendsList, userId, [](Candidate const& other) { return other.Player->UserId; });
        if (friendEntry != _friendsList.end())
            candidate = *friendEntry;
    }
    return recent;
}

}

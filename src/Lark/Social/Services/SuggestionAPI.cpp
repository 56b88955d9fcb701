#include "Lark/Social/Services/SuggestionAPI.h"

#include <algorithm>
#include <charconv>
#include <sstream>

#include "Core/IdExtensions.h"
#include "Core/MemberTable.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Api/UserExtensions.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Social {

using namespace Api;

namespace {

// {"IDs":[1001,1002]}
struct IDWrapper {
    std::vector<int64_t> IDs;

    static MemberTable const& Members();
};

MemberTable const& IDWrapper::Members()
{
    static auto const table = MemberTable::Of<IDWrapper>({Field<&IDWrapper::IDs>()});
    return table;
}

template<typename Predicate>
SuggestionAPI::Users Without(SuggestionAPI::Users users, Predicate const& predicate)
{
    std::erase_if(users, predicate);
    return users;
}

}

SuggestionAPI::SuggestionAPI(
    ISession& session, Settings::RemoteConfigManager& remoteConfigManager, UserAPI& userAPI, Storage::AppData& appData)
    : _session(session), _remoteConfig(remoteConfigManager), _userAPI(userAPI), _appData(appData)
{
}

Task<Result<SuggestionAPI::Users>> SuggestionAPI::GetUserSuggestions(int64_t userId)
{
    return Fetch(userId, "/community/suggestions", &State::UserSuggestions);
}

Task<Result<SuggestionAPI::Users>> SuggestionAPI::GetClubSuggestions(int64_t userId)
{
    if (auto const user = _userAPI.GetByIDNoFetch(userId)) {
        std::erase_if(_state->ClubSuggestions,
            [&](User const& member) { return member.HomeClub.Id != user->HomeClubId; }); // Of a former club.
    }
    return Fetch(userId, "/homeclub/suggestions", &State::ClubSuggestions);
}

Task<Result<SuggestionAPI::Users>> SuggestionAPI::Fetch(int64_t userId, std::string path, Users State::* list)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (userId < 1)
        co_return Error::InvalidParameters();
    auto const state = _state.Hold();
    auto& kept = (*state).*list;
    if (auto const open = StillOpen(kept); !open.empty())
        co_return open;
    auto const users = co_await APIRequest::Get("user/" + std::to_string(userId) + path, 3).Do<Users>();
    if (!users.HasError())
        kept = users.Value();
    co_return users;
}

Task<Result<SuggestionAPI::Users>> SuggestionAPI::GetStarSuggestions(
    StarUserSuggestionType starUserSuggestionType, bool forceRefresh)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (!_remoteConfig.GetBool(StarUserSuggestionsEnabledKey)) {
        _state->ShowStarsSuggestion = false;
        co_return Users();
    }
    switch (starUserSuggestionType) {
    case StarUserSuggestionType::UserSuggestions:
        co_return co_await GetStarUserSuggestions(forceRefresh);
    case StarUserSuggestionType::ViewAll:
        co_return co_await GetStarsForViewAll(forceRefresh);
    case StarUserSuggestionType::None:
        break;
    }
    co_return Error::InvalidParameters();
}

SuggestionAPI::Users SuggestionAPI::StillOpen(Users const& users) const
{
    return Without(users, [this](User const& user) { return IsBlocked(user) || CommunityAPI::IsFriend(user.Id); });
}

// Nobody knows whether a user without a stored record is blocked; then the server's word of the first time counts.
bool SuggestionAPI::IsBlocked(User const& user) const
{
    auto const stored = _userAPI.GetByIDNoFetch(user.Id);
    return stored && stored->IsBlocked();
}

Task<Result<SuggestionAPI::Users>> SuggestionAPI::FetchStars(bool forceRefresh)
{
    auto const json = _remoteConfig.GetJson(StarUserSuggestionsKey, "{}");
    if (json.empty())
        co_return Error::RemoteSettingsServiceError();
    auto const wrapper = Json::Read<IDWrapper>(json);
    if (wrapper.HasError())
        co_return Error::JsonParsingError()->Wrap(wrapper.Error());
    auto const& ids = wrapper.Value().IDs;
    auto const state = _state.Hold();
    auto const community = CommunityAPI::UserCommunityByID(_session.Data().UserId); // Tells who is followed already.
    auto const fetched = co_await _userAPI.GetByIDs(ids, forceRefresh);
    if (fetched.HasError())
        co_return fetched.Error();
    (void)co_await community;
    if (!state.IsCurrent())
        co_return SessionErrors::Ended();

    Users stars;
    for (auto const id : ids) {
        auto const user = UIdExtensions::FindById(fetched.Value(), id);
        if (user && !user->IsBlocked() && id != _session.Data().UserId && !CommunityAPI::IsFriend(id)
            && !IdExtensions::HasId(stars, id))
            stars.push_back(UserExtensions::ConvertToUser(*user));
    }
    state->StarsForViewAll = stars;
    co_return stars;
}

Task<Result<SuggestionAPI::Users>> SuggestionAPI::GetStarsForViewAll(bool forceRefresh)
{
    if (forceRefresh || _state->StarsForViewAll.empty())
        return FetchStars(/*forceRefresh=*/false);
    return Task<Result<Users>>::FromValue(StillOpen(_state->StarsForViewAll));
}

Task<Result<SuggestionAPI::Users>> SuggestionAPI::GetStarUserSuggestions(bool forceRefresh)
{
    auto const isHidden = [this](
                              User const& user) { return std::ranges::count(HiddenStarSuggestionIDs(), user.Id) > 0; };
    auto const state = _state.Hold();
    if (!forceRefresh && !state->StarUserSuggestions.empty())
        co_return Without(
            state->StarUserSuggestions, [&](User const& user) { return isHidden(user) || IsBlocked(user); });
    auto const stars = co_await FetchStars(forceRefresh);
    if (stars.HasError())
        co_return stars;
    state->StarUserSuggestions =
        Without(stars.Value(), [&](User const& user) { return isHidden(user) || CommunityAPI::IsFollowed(user.Id); });
    state->StarsUpdated = true;
    state->ShowStarsSuggestion = !state->StarUserSuggestions.empty();
    co_return state->StarUserSuggestions;
}

void SuggestionAPI::AddHideStarSuggestionID(int64_t id)
{
    auto hidden = HiddenStarSuggestionIDs();
    if (id < 1 || std::ranges::count(hidden, id) > 0)
        return;
    hidden.push_back(id);
    std::string text;
    for (auto const one : hidden)
        text += (text.empty() ? "" : ",") + std::to_string(one);
    _appData.Set(StarUserSuggestionsBlockListKey, text);
    std::erase_if(_state->StarUserSuggestions, [id](User const& user) { return user.Id == id; });
    _state->ShowStarsSuggestion = !_state->StarUserSuggestions.empty();
}

std::vector<int64_t> SuggestionAPI::HiddenStarSuggestionIDs() const
{
    std::vector<int64_t> ids;
    std::istringstream text(_appData.Get<std::string>(StarUserSuggestionsBlockListKey));
    for (std::string part; std::getline(text, part, ',');) {
        int64_t id = 0;
        auto const end = part.data() + part.size();
        if (std::from_chars(part.data(), end, id).ptr == end && id > 0)
            ids.push_back(id);
    }
    return ids;
}

void SuggestionAPI::ClearHiddenStarSuggestionIDs()
{
    _appData.Set(StarUserSuggestionsBlockListKey, std::string());
    _state->StarsUpdated = false;
}

bool SuggestionAPI::IsAllSuggestionFollowed() const
{
    return std::ranges::all_of(
        _state->StarsForViewAll, [](User const& user) { return CommunityAPI::IsFollowed(user.Id); });
}

}

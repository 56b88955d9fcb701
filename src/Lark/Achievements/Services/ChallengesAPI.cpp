/*
 * Keeps the signed-in user's challenges in a key-value store, one entry for each id, next to one
 * entry with the promotion timers. Fetch asks a cache that holds no more than a success flag, and
 * that runs Load when needed. Load replaces the stored challenges and raises OnChallengesLoaded.
 * Join, Leave and the seen calls go to the server first and change the shared objects and the
 * store only if that worked and the user is still the same. While _isOutdated is set, Get prefers
 * the server to the store.
 */
#include "Lark/Achievements/Services/ChallengesAPI.h"

#include <algorithm>

#include "Core/Format.h"
#include "Core/QueryUtils.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Api/Session.h"
#include "Lark/Base/Happenings.h"
#include "Lark/Base/SessionErrors.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Storage/KeyValueStore.h"
#include "Lark/Texts/Languages.h"
#include "Stage/Text/Terms.h"

namespace Lark::Achievements {

using namespace ChallengeExtensions;
using Api::APIRequest;

namespace {

// The timers lie in the same store as the challenges, so code that reads challenges by key has to
// leave this one out.
constexpr char ChallengePromoKey[] = "challengepromos_v1";

std::string ChallengePath(int64_t userId, std::string const& id)
{
    return Format::Text("user/{0}/challenge/{1}", userId, QueryUtils::UrlEncode(id));
}

void LogEvent(char const* name, Challenge const& challenge)
{
    Analytics::Log(name, {{"challengeName", challenge.Name}, {"challengeId", challenge.Id}});
}

int64_t UnixNow() { return int64_t(Device::Clock::Get().UtcNow().UnixSeconds()); }

}

ChallengesAPI::ChallengesAPI(Api::ISession& session, std::shared_ptr<Storage::KeyValueStore> store)
    : _session(session), _store(std::move(store))
{
    // Without a valid session this fetch ends in an error that is dropped, and the handler below
    // tries again after the sign-in.
    Refresh(/*forceRefresh=*/false);
    _authenticated = session.OnAuthenticated.Add([this](Api::SessionData const&) { Refresh(/*forceRefresh=*/false); });
    // The texts come in the language of the request, so the stored ones no longer fit. They are
    // marked first, because the success of the fetch is what removes the mark. The fetch is
    // forced, as a recent success would otherwise keep it from being sent.
    _languageChanged = Stage::Terms::OnLanguageChanged.Add([this] {
        OnOutdated();
        ForceRefresh();
    });
}

void ChallengesAPI::ClearStore() { _store->Clear(); }

void ChallengesAPI::ClearStoredChallenges()
{
    // Clear removes the timers as well, so they are read before and written back after. Without
    // them GetPromos would take challenges promoted a moment ago for new ones.
    auto const timers = ReadPromoTimers().value_or(PromoTimers());
    _store->Clear();
    _store->Set(ChallengePromoKey, timers);
}

ChallengesById ChallengesAPI::Challenges() const
{
    ChallengesById challenges;
    for (auto const& key : _store->GetKeys()) {
        if (key == ChallengePromoKey)
            continue;
        if (auto const challenge = _store->Get<ChallengePtr>(key).Value().Data)
            challenges.emplace(key, challenge);
    }
    return challenges;
}

// The store itself isn't touched: Challenges still returns the old entries, while Get asks the
// server first.
void ChallengesAPI::OnOutdated()
{
    _isOutdated = true;
    _state->Guard.OnChanged();
}

void ChallengesAPI::Refresh(bool) { TaskUtils::Forget(Fetch()); }

void ChallengesAPI::ForceRefresh() { TaskUtils::Forget(Fetch(/*forceRefresh=*/true)); }

Task<ErrorPtr> ChallengesAPI::Fetch(bool forceRefresh)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    auto const state = _state.Hold();
    // As long as the flag is valid Load doesn't run, so OnChallengesLoaded isn't raised either.
    auto const load = state->Loads.Get("challenges", [this] { return Load(); }, forceRefresh);
    auto const result = co_await load;
    co_return result.Error();
}

Task<Result<bool>> ChallengesAPI::Load()
{
    auto const state = _state.Hold();
    auto const list = co_await state->Guard.Fetch([] {
        return APIRequest::Get("user/me/challenges", 2)
            .SetQuery("status", "all")
            .SetQuery("language", Texts::Languages::Current())
            .Do<ChallengeList>();
    });
    // The store is that of the current user. An answer for someone who has signed out must neither
    // be written there nor announced.
    if (!state.IsCurrent())
        co_return SessionErrors::Ended();
    if (!list.HasError()) {
        std::vector<Storage::KeyValueStore::Pair> entries;
        for (auto const& challenge : list.Value()) {
            if (challenge)
                entries.emplace_back(challenge->Id, challenge);
        }
        // Clearing first drops challenges that the server no longer lists. It happens only after a
        // good answer, so a failed request leaves the old ones in place.
        ClearStoredChallenges();
        _store->Set(std::move(entries));
        _isOutdated = false;
    }
    OnChallengesLoaded(Challenges());
    co_return list.Convert([](auto const&) { return true; });
}

Task<Result<ChallengePtr>> ChallengesAPI::Get(std::string id, bool forceRefresh)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    // The key of the timers is refused as an id, since its entry isn't a challenge.
    if (Text::IsBlank(id) || id == ChallengePromoKey)
        co_return Error::InvalidParameters();
    // A forced call leaves this null, which also turns off the fallback below, so it returns the
    // error instead of an older copy.
    auto const stored = forceRefresh ? nullptr : _store->Get<ChallengePtr>(id).Value().Data;
    if (stored && !_isOutdated)
        co_return stored;
    auto const state = _state.Hold();
    auto const challenge = co_await APIRequest::Get(ChallengePath(_session.Data().UserId, id), 2)
                               .SetQuery("language", Texts::Languages::Current())
                               .Do<ChallengePtr>();
    // The answer replaces the stored object, so later changes to it don't show in a copy that a
    // caller got earlier.
    if (challenge.Value() && state.IsCurrent())
        _store->Set(id, challenge.Value());
    // An outdated copy is better than an error: without a connection after a change of language,
    // the golfer still sees the old text.
    if (challenge.HasError() && stored)
        co_return stored;
    co_return challenge;
}

Task<ErrorPtr> ChallengesAPI::Join(ChallengePtr challenge, std::optional<OptInAnswers> data)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (!challenge)
        co_return Error::InvalidParameters();
    auto request = APIRequest::Put(ChallengePath(_session.Data().UserId, challenge->Id) + "/subscription", 2);
    if (data)
        request.SetBodyJSON(*data);
    auto const state = _state.Hold();
    auto const error = co_await request.DoError();
    // If only the user has changed, the error is null: the server did its part and the caller sees
    // success, but nothing is changed or reported here.
    if (error || !state.IsCurrent())
        co_return error;
    challenge->HasJoined = true;
    // The caller's object may not be the stored one. Storing it makes it the one that readers get
    // from now on.
    _store->Set(challenge->Id, challenge);
    LogEvent("ChallengeJoined", *challenge);
    // This service listens to it too: the store is marked as outdated and the cached success flag
    // no longer counts, so the next Fetch sends a request.
    Happenings::Report(Happening::Challenge);
    co_return nullptr;
}

Task<ErrorPtr> ChallengesAPI::Leave(int64_t userId, ChallengePtr challenge)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    // The id goes into the path as given, unlike in Join, which takes it from the session, so it
    // has to be checked here.
    if (!challenge || userId < 1)
        co_return Error::InvalidParameters();
    auto const state = _state.Hold();
    auto const error = co_await APIRequest::Delete(ChallengePath(userId, challenge->Id) + "/subscription", 2).DoError();
    if (error || !state.IsCurrent())
        co_return error;
    challenge->HasJoined = false;
    _store->Set(challenge->Id, challenge);
    LogEvent("ChallengeResigned", *challenge);
    Happenings::Report(Happening::Challenge);
    co_return nullptr;
}

Task<ErrorPtr> ChallengesAPI::MarkAsSeen(ChallengePtr challenge)
{
    if (!_session.Data().IsValid())
        return Task<ErrorPtr>::FromValue(Error::InvalidSession());
    // There is nothing to send for a null or already seen challenge, and the null result counts as
    // success.
    if (!challenge || challenge->HasSeen)
        return Task<ErrorPtr>::FromValue(nullptr);
    return SendSeen({challenge});
}

Task<ErrorPtr> ChallengesAPI::MarkAllAsSeen()
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    auto const unseen = NotSeen(All(Challenges()));
    if (unseen.empty())
        co_return nullptr;
    auto const state = _state.Hold();
    auto const error = co_await SendSeen(unseen);
    // SendSeen raises no event, so listeners hear of the new state from here. After MarkAsSeen
    // they aren't told.
    if (!error && state.IsCurrent())
        OnChallengesLoaded(Challenges());
    co_return error;
}

Task<ErrorPtr> ChallengesAPI::SendSeen(ChallengeList challenges)
{
    std::string ids;
    // Each id is escaped on its own, so the commas between them stay separators: the ids a and b
    // give a,b.
    for (auto const& challenge : challenges)
        ids += (ids.empty() ? "" : ",") + QueryUtils::UrlEncode(challenge->Id);
    auto const state = _state.Hold();
    auto const error = co_await APIRequest::Put("user/me/challenges/seen?ids=" + ids, 2).DoError();
    if (error || !state.IsCurrent())
        co_return error;
    for (auto const& challenge : challenges) {
        // A fetch may have brought newer figures meanwhile.
        auto const stored = _store->Get<ChallengePtr>(challenge->Id).Value().Data;
        // If a fetch has replaced the stored object, there are two now. Both get the flag, the
        // caller's for whoever still shows it, but only the newer one is stored.
        auto const& latest = stored ? stored : challenge;
        challenge->HasSeen = latest->HasSeen = true;
        _store->Set(latest->Id, latest);
    }
    co_return nullptr;
}

Task<ErrorPtr> ChallengesAPI::RefreshProgress() { return APIRequest::Post("user/me/challenges/refresh", 2).DoError(); }

Task<Result<ChallengeList>> ChallengesAPI::CheckCompleted(int64_t userId)
{
    if (!_session.Data().IsValid())
        co_return Error::InvalidSession();
    if (userId < 1)
        co_return Error::InvalidParameters();
    auto const path = Format::Text(
        "user/{0}/challenges?status=latest-completions&limit=3&language={1}", userId, Texts::Languages::Current());
    auto completed = co_await APIRequest::Get(path, 2).Do<ChallengeList>();
    // Nulls have to go before the loop, which dereferences each entry.
    std::erase(completed.Value(), nullptr);
    for (auto const& challenge : completed.Value())
        LogEvent("ChallengeCompleted", *challenge);
    co_return completed;
}

Task<> ChallengesAPI::UpdateChallengeStates()
{
    (void)co_await RefreshProgress();
    // Runs even if the recount failed. It is forced because a success in the last five minutes
    // would hold it back, and the task ends without waiting for it.
    ForceRefresh();
}

std::optional<ChallengesAPI::PromoTimers> ChallengesAPI::ReadPromoTimers() const
{
    // The entries of the store expire after 15 minutes, but the timers have to last for days, so
    // their age is ignored.
    auto const item = _store->GetEvenIfExpired<PromoTimers>(ChallengePromoKey).Value();
    return item.HasData ? std::optional(item.Data) : std::nullopt;
}

ChallengeList ChallengesAPI::GetPromos()
{
    auto const candidates = NotJoined(Active(All(Challenges())));
    auto const timers = ReadPromoTimers();
    // With the default of 14 days a timer runs for 14 * 86400 = 1209600 seconds: a challenge
    // promoted at 1000000 is due again from 2209600 on.
    int64_t const days = Services::Need<Settings::AppSettingsService>().GetInt("ChallengePromoPeriodInDays", 14);

    ChallengeList promos; // Those whose turn has come again, even if they are hidden by now.
    // These have no timer yet. Hidden ones are left out, and those that can't be joined are left
    // out only while no timers are stored at all.
    ChallengeList fresh;
    for (auto const& challenge : candidates) {
        if (timers && timers->contains(challenge->Id)) {
            if (UnixNow() - timers->at(challenge->Id) >= days * 86400)
                promos.push_back(challenge);
        } else if (!challenge->IsHidden && (timers || !challenge->CannotJoin)) {
            fresh.push_back(challenge);
        }
    }
    // The sides of the first field are swapped, so the later start comes first: 200 before 100.
    // With equal starts, a challenge not yet completed goes before a completed one, and remaining
    // ties keep their order.
    std::ranges::stable_sort(fresh, [](ChallengePtr const& a, ChallengePtr const& b) {
        return std::pair(b->StartTime, a->HasCompleted()) < std::pair(a->StartTime, b->HasCompleted());
    });
    promos.insert(promos.end(), fresh.begin(), fresh.end());
    // Reading the promos restarts their timers, so a second call right away doesn't return them
    // again. Call this only when they will be shown.
    SetPromoTimers(promos);
    return promos;
}

void ChallengesAPI::SetPromoTimers(ChallengeList const& challenges)
{
    // Returns before writing, so an empty list doesn't create an entry for the timers.
    if (challenges.empty())
        return;
    // The new times are merged into the stored ones, as Set replaces the whole entry and would
    // drop the timers of the other challenges.
    auto timers = ReadPromoTimers().value_or(PromoTimers());
    for (auto const& challenge : challenges)
        timers[challenge->Id] = UnixNow();
    _store->Set(ChallengePromoKey, timers);
}

}

#include "Lark/Social/Services/UserMediaAPI.h"

#include <map>

#include "Core/Text.h"
#include "Lark/Base/PerUser.h"

namespace Lark::Social::UserMediaAPI {

namespace {

constexpr int PageSize = 21;

PerUser<std::map<std::string, PostPagerPtr>> s_pagers; // By endpoint.

std::string UserPath(int64_t userId) { return "user/" + std::to_string(userId) + "/media"; }
std::string UserRoundsPath(int64_t userId) { return "user/" + std::to_string(userId) + "/roundmedia"; }
std::string RoundPath(int64_t roundId) { return "round/" + std::to_string(roundId) + "/media"; }

PostPagerPtr Get(int64_t id, std::string const& endpoint, bool forceRefresh)
{
    if (id < 1)
        return nullptr;
    auto& pager = (*s_pagers)[endpoint];
    if (!pager || forceRefresh)
        pager = std::make_shared<PostPager>(endpoint, PageSize, /*apiVersion=*/3);
    return pager;
}

// Null until its first page has come, which brings any change by itself.
PostPagerPtr FindLoaded(std::string const& endpoint)
{
    auto const found = s_pagers->find(endpoint);
    if (found == s_pagers->end())
        return nullptr;
    auto const& pager = found->second;
    return pager->FetchedCount() > 0 || (!pager->HasNext() && !pager->HasError()) ? pager : nullptr;
}

}

PostPagerPtr UserMedia(int64_t userId, bool forceRefresh) { return Get(userId, UserPath(userId), forceRefresh); }
PostPagerPtr UserRoundMedia(int64_t userId, bool forceRefresh)
{
    return Get(userId, UserRoundsPath(userId), forceRefresh);
}
PostPagerPtr RoundMedia(int64_t roundId, bool forceRefresh) { return Get(roundId, RoundPath(roundId), forceRefresh); }

void InjectPost(int64_t userId, PostPtr const& post, bool isRoundMedia, int64_t roundId)
{
    if (userId < 1 || !post || (post->Type != PostTypes::Image && !post->IsVideo()))
        return;
    if (auto const media = FindLoaded(UserPath(userId)))
        media->AddItem(post);
    if (!isRoundMedia)
        return;
    if (auto const rounds = FindLoaded(UserRoundsPath(userId))) {
        auto const round = std::ranges::find_if(
            rounds->Data(), [&](PostPtr const& item) { return item && item->Round.Id == roundId; });
        if (round == rounds->Data().end())
            rounds->AddItem(post);
        else
            (*round)->Media.Data.insert((*round)->Media.Data.begin(), post);
    }
    if (auto const media = FindLoaded(RoundPath(roundId)))
        media->AddItem(post);
}

void RemoveCachedMediaObject(int64_t userId, int64_t roundId, std::string const& mediaId)
{
    if (Text::IsBlank(mediaId))
        return;
    auto const isGone = [&](PostPtr const& post) { return !post || post->Id == mediaId; };
    for (auto const& path : {UserPath(userId), RoundPath(roundId)}) {
        if (auto const media = FindLoaded(path))
            media->RemoveAll(isGone);
    }
    auto const rounds = FindLoaded(UserRoundsPath(userId));
    if (!rounds)
        return;
    std::vector<PostPtr> emptied;
    for (auto const& round : rounds->Data()) {
        // An injected post stands for its round by itself.
        bool const hasLost = !round || std::erase_if(round->Media.Data, isGone) > 0 || isGone(round);
        if (hasLost && (!round || round->Media.Data.empty()))
            emptied.push_back(round);
    }
    rounds->RemoveAll([&](PostPtr const& round) { return std::ranges::find(emptied, round) != emptied.end(); });
}

}

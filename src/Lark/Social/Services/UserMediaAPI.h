#pragma once

#include <cstdint>
#include <string>

#include "Lark/Social/Services/SocialAPI.h"

// The paged lists of the galleries. Each is kept until the user goes, so a gallery opens with what it had loaded.
namespace Lark::Social::UserMediaAPI {

// Nothing is fetched here. Null for an id below 1.
PostPagerPtr UserMedia(int64_t userId, bool forceRefresh = false);
PostPagerPtr UserRoundMedia(int64_t userId, bool forceRefresh = false); // A post for each round, with its media.
PostPagerPtr RoundMedia(int64_t roundId, bool forceRefresh = false);

// Both change the lists that have been loaded.
void InjectPost(int64_t userId, PostPtr const& post, bool isRoundMedia, int64_t roundId);
void RemoveCachedMediaObject(int64_t userId, int64_t roundId, std::string const& mediaId);

}

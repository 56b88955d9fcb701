#include "Lark/Achievements/Screens/Challenges/ChallengeScreens.h"

#include <algorithm>

#include "Core/QueryUtils.h"
#include "Device/Clock.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"
#include "Stage/Text/Label.h"

namespace Lark::Achievements {

using Shell::PopupManager;
using Shell::Router;

namespace {

void OpenRoute(std::string const& route)
{
    if (!Router::Next(route))
        PopupManager::Error(Error::ChallengeInvalid());
}

}

int DaysLeft(Challenge const& challenge)
{
    return std::max(0, int((challenge.EndTime.Date() - Device::Clock::Get().UtcNow()).TotalDays()));
}

void ShowDaysLeft(Challenge const& challenge, Stage::Label& number, Stage::Label& caption)
{
    int const days = DaysLeft(challenge);
    number.SetText(std::to_string(days));
    caption.SetTerm(days == 1 ? "Challenges_DayRemaining" : "Challenges_DaysRemaining");
}

bool CanJoin(Challenge const& challenge)
{
    auto const user = Shell::SignedInUser();
    return !challenge.HasJoined && !challenge.CannotJoin && user && !user->IsBusinessUser();
}

void OpenChallengeDetails(std::string const& id) { OpenRoute("/challenges/details/" + QueryUtils::UrlEncode(id)); }

void OpenChallengeInfo(std::string const& id, std::string const& callbackKey, ChallengeCallback onLeft)
{
    Storage::MemoryCache::Set(callbackKey, std::move(onLeft));
    OpenRoute("/challenges/info/" + QueryUtils::UrlEncode(id) + "/" + callbackKey);
}

void ShowPicture(Media::MediaCacheImage& image, std::string const& url)
{
    if (url.empty())
        image.Clear();
    else
        image.SetImage(url);
}

}

#pragma once

#include <functional>
#include <string>

#include "Lark/Achievements/Model/Challenge.h"
#include "Lark/Media/Screens/MediaCacheImage.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Achievements {

using ChallengeCallback = std::function<void(ChallengePtr const&)>;

int DaysLeft(Challenge const& challenge); // Whole days until its last day begins.
void ShowDaysLeft(Challenge const& challenge, Stage::Label& number, Stage::Label& caption);
bool CanJoin(Challenge const& challenge); // The signed-in user. Businesses don't take part.

void OpenChallengeDetails(std::string const& id);
// The callback goes through the MemoryCache under the key, and is called when the golfer has left the challenge.
void OpenChallengeInfo(std::string const& id, std::string const& callbackKey = {}, ChallengeCallback onLeft = {});

void ShowPicture(Media::MediaCacheImage& image, std::string const& url); // None for an empty address.

}

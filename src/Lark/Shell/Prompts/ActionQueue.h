#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Lark::Shell {

// A queue of the prompts that the application shows unasked, one at a time: by priority, then in the order in which
// they were added, and only once the signed-in user's data is loaded and nothing lies over the page. A prompt must report
// when it has closed, or that it won't be shown:
//
//     ActionQueue::EnqueueForHome(ActionQueue::FriendRequestPopupOverlay, [] { FriendRequestOverlay::Open(); });
//     ...
//     ActionQueue::ActionFinished(ActionQueue::FriendRequestPopupOverlay);
namespace ActionQueue {

constexpr char SplashScreenAd[] = "splashscreenad";
constexpr char StarsFeaturePromo[] = "starsfeaturepromo";
constexpr char WhatsNew[] = "whatsnew";
constexpr char HandicapUpdated[] = "hcpupdate";
constexpr char AchievementsUncollected[] = "achievementsuncollected";
constexpr char FriendRequestPopupOverlay[] = "friendrequestpopupoverlay";
constexpr char LandingPageOnboarding[] = "landingpageonboarding";

// Does nothing for a prompt that waits already or shows.
void Enqueue(std::string id, std::function<void()> action, int priority = 0);
// A prompt of the home page: whoever has gone on before its turn is asked at the next visit.
void EnqueueForHome(std::string id, std::function<void()> action, int priority = 0);
void ActionFinished(std::string_view id);
void Clear(); // Forgets all prompts, the open one too.
bool IsRunning(); // Something shows or waits.

void StartService(); // The application is ready.

}

}

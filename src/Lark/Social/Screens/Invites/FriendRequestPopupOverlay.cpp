/*
 * Decides whether the pending requests may be offered, queues the overlay for the home page and
 * fills it with one pooled row for each requester. WhyNotDue is asked twice, in TryOpen and again
 * in Open, because time can pass in the queue. The flags in s_state carry what happened from one
 * opening to the next, so that a visit to a profile can bring the overlay back. Once Open has been
 * called, the queue must hear ActionFinished, either at once or from OnClosed.
 */
#include "Lark/Social/Screens/Invites/FriendRequestPopupOverlay.h"

#include <string>

#include "Core/Format.h"
#include "Core/Log.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Base/Services.h"
#include "Lark/Settings/AppSettingsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/ActionQueue.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Invites/FriendRequestPopupUserElement.h"
#include "Lark/Social/Services/Relationships.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Shell::SignedInUserId;
namespace ActionQueue = Shell::ActionQueue;

namespace {

struct State {
    bool IsShownOnThisSession = false;
    // Lifts both the once-a-session rule and the MaxRequests limit for the next opening; Open
    // clears it again.
    bool IsVisitingProfile = false;
};

PerUser<State> s_state;

// Empty when it is.
std::string WhyNotDue()
{
    if (!Services::Need<Settings::AppSettingsService>().GetBool(FriendRequestPopupOverlay::IsEnabledKey))
        return "Disabled via remote settings.";
    if (SignedInUserId() == 0)
        return "No valid session.";
    if (s_state->IsShownOnThisSession && !s_state->IsVisitingProfile)
        return "Showed already on this session.";
    if (!CommunityAPI::SessionUserCommunity())
        return "Community not found.";
    auto const count = Relationships::Requesters().size();
    if (count == 0)
        return "No friend requests.";
    // The limit itself still passes: 10 requests open the overlay, 11 give this reason, unless the
    // user went to a profile from it.
    if (count > FriendRequestPopupOverlay::MaxRequests && !s_state->IsVisitingProfile) {
        return Format::Text(
            "Too many friend requests ({0}), popup not shown automatically. User can still access them manually.",
            int(count));
    }
    return {};
}

}

void FriendRequestPopupOverlay::TryOpen()
{
    if (auto const reason = WhyNotDue(); !reason.empty())
        Log::Info("FriendRequestPopupOverlay::TryOpen: " + reason);
    else
        ActionQueue::EnqueueForHome(ActionQueue::FriendRequestPopupOverlay, Open);
}

void FriendRequestPopupOverlay::Open()
{
    if (!WhyNotDue().empty()) // Other prompts may have come first.
        return ActionQueue::ActionFinished(ActionQueue::FriendRequestPopupOverlay);
    // Coming back from a profile continues the same showing, so it isn't counted again. This has
    // to be read before the assignment below, which puts the flag back to false.
    if (!s_state->IsVisitingProfile)
        Analytics::Log("FriendRequestPopupOverlay");
    *s_state = {.IsShownOnThisSession = true};
    auto const overlay = Take<FriendRequestPopupOverlay>("UI/Overlays/FriendRequestPopup");
    overlay->UpdateList();
    overlay->SlideIn();
}

void FriendRequestPopupOverlay::UpdateList()
{
    PoolingSystem::ReleaseChildren(_content.Get());
    // A row calls this after it has released itself, so the last one to go closes the overlay.
    auto const closeIfEmpty = [this] {
        if (_content->Children().empty())
            Close();
    };
    for (auto const& user : Relationships::Requesters()) {
        PoolingExtensions::AddChildren(_content.Get(), _rowTemplate.Get())
            ->GetComponent<FriendRequestPopupUserElement>()
            ->SetupForUser(
                user, {.OnViewProfile = [this, id = user->UserId] { ViewProfile(id); }, .OnGone = closeIfEmpty});
    }
}

void FriendRequestPopupOverlay::ViewProfile(int64_t userId)
{
    // Takes the router's answer, so that a refused navigation doesn't earn a second opening.
    // Stored before Close, since closing hands the turn back to the queue.
    s_state->IsVisitingProfile = Router::Next("/profile/" + std::to_string(userId));
    Close();
}

void FriendRequestPopupOverlay::OnClosed() { ActionQueue::ActionFinished(ActionQueue::FriendRequestPopupOverlay); }

MemberTable const& FriendRequestPopupOverlay::Members()
{
    static auto const table = MemberTable::Of<FriendRequestPopupOverlay, SheetOverlay>({
        Field<&FriendRequestPopupOverlay::_content>(),
        Field<&FriendRequestPopupOverlay::_rowTemplate>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FriendRequestPopupOverlay>("FriendRequestPopupOverlay");

}

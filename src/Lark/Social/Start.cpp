#include "Lark/Social/Start.h"

#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Lark/Api/Session.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Developers/Screens/CheatMenu.h"
#include "Lark/ServerEvents/RemoteHappenings.h"
#include "Lark/Settings/RemoteConfigManager.h"
#include "Lark/Shell/AppManager.h"
#include "Lark/Shell/FocusManager.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/PostParser.h"
#include "Lark/Social/Screens/Invites/InviteFriendsOverlay.h"
#include "Lark/Social/Screens/Stars/StarsFeaturePromoOverlay.h"
#include "Lark/Social/Services/ActivityService.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Social/Services/ReactionService.h"
#include "Lark/Social/Services/SearchAPI.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Lark/Storage/AppData.h"

namespace Lark::Social {

namespace {

Task<> LoadCommunity(int64_t userId, bool /*fullRefresh*/) { (void)co_await CommunityAPI::UserCommunityByID(userId); }

Task<> ResumeUploads(int64_t /*userId*/, bool /*fullRefresh*/) { return SocialAPI::ResumeUploads(); }

// Conversations hide what these say.
Task<> LoadBlocks(int64_t userId, bool /*fullRefresh*/) { (void)co_await CommunityAPI::BlocksByID(userId); }

Task<> LoadSuggestions(int64_t userId, bool fullRefresh)
{
    if (!fullRefresh)
        co_return;
    auto& suggestions = Services::Need<SuggestionAPI>();
    auto const users = suggestions.GetUserSuggestions(userId);
    auto const members = suggestions.GetClubSuggestions(userId);
    (void)co_await users;
    (void)co_await members;
}

}

void Start(Shell::Startup& app)
{
    app.AddReset(CommunityAPI::ResetAll);
    app.AddReset(SocialAPI::ResetAll);
    app.AddReset(Feed::Clear);
    auto& session = Services::Need<Api::ISession>();
    app.Add<ActivityService>(session, Services::Need<Shell::FocusManager>());
    app.Add<SearchAPI>(session);
    app.Add<ReactionService>(session);
    app.Add<SuggestionAPI>(session, Services::Need<Settings::RemoteConfigManager>(), Services::Need<Api::UserAPI>(),
        Services::Need<Storage::AppData>());
    Developers::CheatMenu::AddElement("STARS MVP", "Clear stars suggestions ignore list", "Clear",
        [] { Services::Need<SuggestionAPI>().ClearHiddenStarSuggestionIDs(); });
    Developers::CheatMenu::AddElement("STARS MVP", "Stars promo", "Open", [] {
        Developers::CheatMenu::TryClose();
        StarsFeaturePromoOverlay::ForceOpen();
    });
    Developers::CheatMenu::AddElement(
        "STARS MVP", "Forget that the stars promo was seen", "Clear", StarsFeaturePromoOverlay::ClearSeenKey);
    Services::Need<Shell::DeeplinkManager>().AddOpener([](std::string const& route, auto const& /*query*/) {
        bool const isInvitation = route.find("invitefriends") != std::string::npos;
        if (isInvitation)
            InviteFriendsOverlay::Open();
        return isInvitation;
    });

    // What somebody else has changed isn't in the list yet.
    app.Listen(Services::Need<ServerEvents::RemoteHappenings>().OnReceived, [](Happening happening) {
        if (happening != Happening::Relationship)
            return;
        TaskUtils::Forget(CommunityAPI::UserCommunityByID(Shell::SignedInUserId(), /*forceRefresh=*/true));
        TaskUtils::Forget(CommunityAPI::BlocksByID(Shell::SignedInUserId())); // Made on another device of the golfer.
    });

    // Compiling the patterns of links would hold up the first post.
    app.AfterLoading([] { MainLoop::RunOnWorker([] { PostParser::ParseBody(""); }); });

    auto& manager = Services::Need<Shell::AppManager>();
    manager.AddLoader(LoadCommunity);
    manager.AddLoader(LoadBlocks);
    manager.AddLoader(LoadSuggestions);
    manager.AddLoader(ResumeUploads);
}

}

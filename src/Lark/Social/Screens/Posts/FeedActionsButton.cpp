/*
 * Builds the menu of one post from the actions that are allowed for it, and carries out the one
 * that is chosen. Sharing is always asked for, while reporting and deleting depend on the post.
 * Deleting runs as a task of its own: it asks first, then calls the server, and clears cached
 * media last.
 */
#include "Lark/Social/Screens/Posts/FeedActionsButton.h"

#include <functional>
#include <vector>

#include "Core/Format.h"
#include "Core/QueryUtils.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Model/UserConfig.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Controls/Overlays/Menus/ButtonListButtonConfig.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/PostSource.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::ScriptLocalization::Get;

namespace {

Task<> Delete(PostPtr post)
{
    auto const question = post->Type == PostTypes::Comment ? Get("DeleteComment_Confirm") : Get("DeletePost_Confirm");
    bool const isConfirmed = co_await PopupManager::Confirm(Get("DeletePost"), question, Get("DeletePost"));
    if (!isConfirmed)
        co_return;
    // Lasts until the coroutine ends, by either way out. It starts only after the question, so it
    // does not cover the prompt.
    LoadingIndicator::Scope const loading;
    if (auto const error = co_await SocialAPI::PostDelete(post)) {
        PopupManager::Error(error);
        Analytics::LogError(error);
        co_return;
    }
    // Reached only when the server has deleted the post; after an error the cached media stays.
    UserMediaAPI::RemoveCachedMediaObject(SignedInUserId(), post->Round.Id, post->Id);
}

bool CanReport(Post const& post)
{
    // The test for a creator must come first, since the last one reads through it. The report
    // action relies on it too when it puts the creator's id into the route.
    return post.Creator && !post.IsCreatorAndViewerSame() && post.Type != PostTypes::Highlight
        && post.Creator->GetUserType() != Api::UserType::SpecialBusiness;
}

}

void FeedActionsButton::OnClick_ShowPostActions()
{
    using enum Controls::ButtonListType;
    std::vector<Controls::ButtonListButtonConfig> rows;
    auto const add = [&rows](Controls::ButtonListType type, std::function<void(bool)> action) {
        // Get may return nothing for a type, and the menu then simply lacks that row.
        if (auto row = Controls::ButtonListHelper::Get(type, std::move(action)))
            rows.push_back(std::move(*row));
    };
    // Each action holds its own pointer to the post. A later Setup can give the button another
    // post without changing what an open menu acts on.
    add(SharePost, [post = _post](bool) {
        TaskUtils::Forget(Media::SharingService::SharePost(*post, "feedpost", Get("SharePost_Subject")));
    });
    if (CanReport(*_post)) {
        add(ReportPost, [post = _post](bool) {
            Router::Next(Format::Text("/issuereport/{0}/Post/{1}", post->Creator->Id, QueryUtils::UrlEncode(post->Id)));
        });
    }
    if (_post->CanDelete())
        add(DeletePost, [post = _post](bool) { TaskUtils::Forget(Delete(post)); });
    Controls::BottomMenuOverlay::Open("", /*showCloseButton=*/true, rows);
}

MemberTable const& FeedActionsButton::Members()
{
    static auto const table = MemberTable::Of<FeedActionsButton>({
        Handler<&FeedActionsButton::OnClick_ShowPostActions>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FeedActionsButton>("FeedActionsButton");

}

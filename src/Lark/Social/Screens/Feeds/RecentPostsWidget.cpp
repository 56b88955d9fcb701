/*
 * Shows a user's newest posts by fetching from their feed and filling a container with pooled
 * elements. ShowProfile sets the user and the number of posts, then starts a load; a post that is
 * made or removed while the widget is enabled starts another. Reset cancels the load, empties the
 * container and sets the user id to 0, which stands for no profile.
 */
#include "Lark/Social/Screens/Feeds/RecentPostsWidget.h"

#include <utility>

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Social/Model/PostSource.h"
#include "Lark/Social/Screens/Posts/SocialFeedElementBase.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;

void RecentPostsWidget::ShowProfile(Controls::ShownProfile const& profile)
{
    auto const user = profile.IsPublic ? profile.User : nullptr;
    // The same user again skips the reset, so the present posts stay in view until Load replaces
    // them. Reset zeroes _userId, so it must run before the new id is stored.
    if (!user || user->UserId != _userId)
        Reset();
    if (!user)
        return;
    _userId = user->UserId;
    _postCount = user->IsBusinessUser() ? 3 : 1;
    TaskUtils::Forget(Load());
}

void RecentPostsWidget::OnEnable()
{
    auto const reload = [this](PostPtr const&) {
        if (_userId != 0)
            TaskUtils::Forget(Load());
    };
    _changes += SocialAPI::OnPostRemoved().Add(reload);
    _changes += SocialAPI::OnPosted().Add(reload); // It may be a comment on one of these.
}

void RecentPostsWidget::Reset()
{
    _load.Cancel();
    _userId = 0;
    PoolingSystem::ReleaseChildren(_container.Get());
    GetNode()->SetActive(false);
}

Task<> RecentPostsWidget::Load()
{
    auto const pager = SocialAPI::CreateFeedPagerByIdAndSource(PostSource::UserFeed, _userId);
    co_await _load.Only(pager->Next());
    // Released only after the wait, so that the old posts don't leave a gap while the new ones
    // load.
    PoolingSystem::ReleaseChildren(_container.Get());
    GetNode()->SetActive(pager->FetchedCount() > 0);
    // _postCount is an upper limit: with a count of 3 and no post at index 2, two elements are
    // added.
    for (int i = 0; i < _postCount; ++i) {
        if (auto const post = pager->GetItemByIndex(i))
            SocialFeedElementBase::AddTo(_container.Get(), post);
    }
}

void RecentPostsWidget::OnClick_Posts() { Router::Next(Format::Text("/profile/{0}/history", _userId)); }

MemberTable const& RecentPostsWidget::Members()
{
    static auto const table = MemberTable::Of<RecentPostsWidget>({
        Field<&RecentPostsWidget::_container>(),
        Handler<&RecentPostsWidget::OnClick_Posts>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<RecentPostsWidget>("RecentPostsWidget");

}

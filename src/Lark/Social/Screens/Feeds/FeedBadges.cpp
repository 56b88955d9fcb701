#include <algorithm>
#include <string>

#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Social/Model/PostSource.h"
#include "Lark/Social/Services/Feed.h"
#include "Stage/Component.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;

// Follows the feed of a source, also when that is dropped and made anew.
class FeedBadge : public Component {
protected:
    virtual PostSource Source() const = 0;
    virtual void SetBadge(Feed const* feed) = 0;

    void OnEnable() override
    {
        _instanceChanged = Feed::OnInstanceChanged().Add([this](PostSource source, FeedPtr const& feed) {
            if (source == Source())
                SetFeed(feed.get());
        });
        SetFeed(Feed::GetInstance(Source()).get());
    }

    void OnDisable() override
    {
        _instanceChanged.End();
        _postsChanged.End();
    }

private:
    void SetFeed(Feed* feed)
    {
        _postsChanged = feed ? feed->OnPostsChanged.Add([this, feed] { SetBadge(feed); }) : Subscription();
        SetBadge(feed);
    }

    Subscription _instanceChanged;
    Subscription _postsChanged;
};

// A dot while the social feed has posts that the golfer hasn't seen.
class FeedNotificationBadge final : public FeedBadge, public IRefreshable {
public:
    static MemberTable const& Members();

    void Refresh() override { TaskUtils::Forget(Feed::GetInstance(Source())->SyncLatestPost()); }

private:
    PostSource Source() const override { return PostSource::SocialFeed; }
    void SetBadge(Feed const* feed) override { _notification->SetActive(feed && feed->HasNewPosts()); }

    Handle<Node> _notification;
};

// The number of posts about the current round.
class GameFeedCountBadge final : public FeedBadge {
public:
    static MemberTable const& Members();

private:
    PostSource Source() const override { return PostSource::RoundFeed; }

    void SetBadge(Feed const* feed) override
    {
        // Until its posts have come, the feed has those of the round before.
        bool const isCurrent = feed && feed->TargetId() == GameSession::GameManager::CurrentRoundId();
        int const count = isCurrent && feed->Pager() ? feed->Pager()->TotalCount() : 0;
        _count->SetText(std::to_string(std::clamp(count, 0, 99)));
        _badge->SetActive(count > 0);
    }

    Handle<Node> _badge;
    Handle<Label> _count;
};

MemberTable const& FeedNotificationBadge::Members()
{
    static auto const table = MemberTable::Of<FeedNotificationBadge>({
        Field<&FeedNotificationBadge::_notification>(),
    });
    return table;
}

MemberTable const& GameFeedCountBadge::Members()
{
    static auto const table = MemberTable::Of<GameFeedCountBadge>({
        Field<&GameFeedCountBadge::_badge>(),
        Field<&GameFeedCountBadge::_count>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<FeedNotificationBadge>("FeedNotificationBadge"),
    ComponentType::Add<GameFeedCountBadge>("GameFeedCountBadge"),
};

}

#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/EnumNames.h"
#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Base/PerUser.h"
#include "Lark/Controls/Lists/IContentFiller.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Model/PostSource.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

class PageState;

}

namespace Lark::Social {

enum class PostElementType {
    None = 0, // Blank.
    New = 1, // Invites to write.
    Text = 3,
    Image = 4, // Videos too.
    Link = 6,
    Comment = 7,
    Highlight = 8,
    LoadingSpinner = 10,
    Advertisement = 11,
    Empty = 15,
    Upload = 16,
    StarsSuggestionScroller = 18,
    Failure = 19,
    SponsorElement = 50,
};
EnumNames const& NamesOf(PostElementType);

// The template of one kind of row.
struct PostElement {
    PostElementType Type = PostElementType::None;
    std::string AssetPath;

    static MemberTable const& Members();
};

// Shows the Feed of a source as a list, and makes it load: UI/Social/Feeds/List. The posts stay while the feed loads
// anew, and after that has failed. A screen calls Open and Close.
class FeedContentFiller final : public Stage::Component, public Controls::IContentFiller, public IRefreshable {
public:
    static constexpr float ScrollUpTweenLimit = 40000;

    static MemberTable const& Members();

    // The target is a user or a round. Open takes what the feed holds if that is current; Init always loads.
    void Open(int64_t targetId);
    void Init(int64_t targetId);
    void Close();
    void Refresh() override;
    void ScrollUp(bool reload);
    void SetExtraElementCount(int count) { _extraElements = count; } // 1 puts the row that invites to write on top.

    FeedPtr GetFeed() const { return Feed::GetInstance(_source); }
    int PostCount() const { return _pager ? _pager->FetchedCount() : 0; }
    Controls::ListScrollRect& ScrollRect() const { return *_scrollRect; }

    int GetItemCount() override;
    int GetItemType(int index) override;
    Stage::Node* GetListItem(int index, int itemType, Stage::Node* obj) override;

private:
    void Clear();
    void Subscribe();
    void OnFeedContentLoaded();
    void OnLoadFailed();
    void Rebuild();
    bool IsCurrent() const { return _pager && _pager == GetFeed()->Pager(); }
    bool HasNoticeOnTop() const { return _error && _pager && !_pager->HasError(); }
    bool IsNothingButFailure() const { return _error && !_pager; }
    int FirstPostRow() const { return _extraElements + HasNoticeOnTop(); }
    PostElementType GetRowType(int row) const;
    PostElementType GetPostElementType(Post const& post) const;
    void InitPostElement(Stage::Node& row, PostElementType type, PostPtr const& post);
    void LoadIfNeeded();

    Handle<Controls::ListScrollRect> _scrollRect;
    Handle<Stage::Node> _emptyState; // Of all but a round's feed, which has a row for it.
    Handle<Controls::PageState> _failure; // When the page has nothing else to show.
    std::vector<PostElement> _postElements;
    PostSource _source = PostSource::None;
    int _extraElements = 0;

    bool _isOpen = false;
    int64_t _targetId = 0;
    PostPagerPtr _pager; // The one that shows. Null until the first page of this target has come.
    ErrorPtr _error; // Of the latest load.
    bool _hasShownAd = false;
    Subscriptions _events;
    Stage::TweenSlot _scrolling;
    PerUser<> _user{[this] { Clear(); }};
};

}

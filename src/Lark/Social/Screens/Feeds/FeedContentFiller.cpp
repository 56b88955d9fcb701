#include "Lark/Social/Screens/Feeds/FeedContentFiller.h"

#include <algorithm>

#include "Core/DateTime.h"
#include "Core/TaskUtils.h"
#include "Core/UnhandledExceptions.h"
#include "Lark/Ads/Model/InHouseAdUnit.h"
#include "Lark/Ads/Model/PlacementLark.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Ads/Screens/NativeAdFeed.h"
#include "Lark/Ads/Services/AdManager.h"
#include "Lark/Api/Connection.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Feeds/FeedRows.h"
#include "Lark/Social/Screens/Posts/SocialFeedElementBase.h"
#include "Lark/Social/Screens/Stars/StarsSuggestionHorizontalScrollerWidget.h"
#include "Lark/Social/Services/SuggestionAPI.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

namespace Lark::Social {

using namespace Stage;

namespace {

constexpr TimeSpan LastSyncLimit = TimeSpan::FromSeconds(2);
constexpr TimeSpan ReactionsLimit = TimeSpan::FromMinutes(5); // After this, likes and comments may be missing.

Ads::InHouseAdUnit AdUnitOf(PostSource source)
{
    return source == PostSource::RoundFeed ? Ads::InHouseAdUnit::GameFeed : Ads::InHouseAdUnit::Feed;
}

}

// ---- Loading

void FeedContentFiller::Open(int64_t targetId)
{
    auto const feed = GetFeed();
    if (targetId != _targetId || targetId != feed->TargetId() || !feed->Pager() || feed->HasPagerErrorState())
        return Init(targetId);
    Subscribe();
    // A first page that was still on its way when the screen closed is announced to nobody.
    if (feed->HasNewPosts() || (feed->PostCount() == 0 && !feed->IsAllLoaded()))
        Refresh();
    else
        OnFeedContentLoaded();
    feed->TryLoadOrRefreshFeed(targetId, ReactionsLimit);
}

void FeedContentFiller::Init(int64_t targetId)
{
    Clear();
    _targetId = targetId;
    Subscribe();
    Refresh();
}

void FeedContentFiller::Clear()
{
    _targetId = 0;
    _pager = nullptr;
    _error = nullptr;
    _hasShownAd = false;
    _emptyState->SetActive(false);
    _failure->ShowContent();
    _scrollRect->StopMovement();
    _scrollRect->ResetToStart();
}

void FeedContentFiller::Close()
{
    _isOpen = false;
    GetFeed()->StopRetry();
    _events.Clear();
    _scrolling.Kill();
}

void FeedContentFiller::Refresh() { GetFeed()->LoadWithRetry(_targetId); }

void FeedContentFiller::Subscribe()
{
    _isOpen = true;
    _events.Clear();
    _events += GetFeed()->OnPostsChanged.Add([this] { OnFeedContentLoaded(); });
    _events += GetFeed()->OnLoadFailed.Add([this] { OnLoadFailed(); });
    _events += Api::Connection::OnBack().Add([this] {
        bool const isFarDown = _scrollRect->ViewportPosition() > _scrollRect->ViewportSize();
        if (!isFarDown) // Whoever reads there keeps the place.
            GetFeed()->TryLoadOrRefreshFeed(_targetId, ReactionsLimit);
    });
}

void FeedContentFiller::OnFeedContentLoaded()
{
    auto const& pager = GetFeed()->Pager();
    if (pager && !pager->HasError() && (pager->FetchedCount() > 0 || !pager->HasNext())) {
        _scrollRect->Pool.SortInUse();
        auto const& inUse = _scrollRect->Pool.InUse();
        bool const isReloaded = _pager && pager != _pager && !inUse.empty();
        // Further up than this, what is new shows at once.
        int const topIndex = isReloaded ? inUse.front()->Index - FirstPostRow() : 0;
        auto const top = topIndex > Feed::InjectIndexForStarsSuggestion ? _pager->GetItemByIndex(topIndex) : nullptr;
        auto const& posts = pager->Data();
        auto const found = std::ranges::find_if(posts, [&](PostPtr const& post) { return top && post->Id == top->Id; });
        if (top && found == posts.end() && pager->HasNext() && posts.back()->CreatedAt >= top->CreatedAt)
            return GetFeed()->LoadMoreIfNearEndOfPage(); // Whoever has scrolled far keeps the place.
        _pager = pager;
        _error = nullptr;
        if (found != posts.end() && !_scrollRect->IsRowPressed()) {
            float const offset = _scrollRect->ViewportPosition() - _scrollRect->GetItemPosition(inUse.front()->Index);
            _scrollRect->Rebuild(FirstPostRow() + int(found - posts.begin()), offset + _scrollRect->Padding.Top);
        }
    }
    Rebuild();
}

// To the feed an empty answer may be a failure too. To the golfer it is not.
void FeedContentFiller::OnLoadFailed()
{
    _error = GetFeed()->Pager()->Error();
    OnFeedContentLoaded();
}

void FeedContentFiller::Rebuild()
{
    _emptyState->SetActive(_source != PostSource::RoundFeed && _pager && PostCount() == 0 && !_error);
    if (IsNothingButFailure())
        _failure->ShowFailed(_error);
    else
        _failure->ShowContent();
    _scrollRect->LazyRebuild();
}

// When the last row shows. A feed that is in order goes on from where it is.
void FeedContentFiller::LoadIfNeeded()
{
    if (!_pager || !_isOpen)
        return;
    if (GetFeed()->HasPagerErrorState())
        GetFeed()->TryLoadOrRefreshFeed(_targetId, LastSyncLimit);
    else if (IsCurrent())
        GetFeed()->LoadMoreIfNearEndOfPage();
}

void FeedContentFiller::ScrollUp(bool reload)
{
    _scrollRect->StopMovement();
    if (_scrollRect->ViewportPosition() >= ScrollUpTweenLimit)
        return _scrollRect->ResetToStart();
    _scrolling = Tweens::Value(_scrollRect->VerticalPosition(), 1, 0.3f,
        [this](float position) { _scrollRect->SetVerticalPosition(position); })
                     ->SetEase(Ease::Linear)
                     ->SetOwner(this)
                     ->OnComplete([this, reload] {
                         _scrollRect->ResetToStart(); // The way up was only estimated.
                         if (reload)
                             GetFeed()->TryLoadOrRefreshFeed(_targetId, LastSyncLimit);
                     });
}

// ---- Rows

int FeedContentFiller::GetItemCount()
{
    bool const hasLastRow =
        !_pager || _pager->HasNext() || _pager->HasError() || (_source == PostSource::RoundFeed && PostCount() == 0);
    return FirstPostRow() + PostCount() + hasLastRow;
}

int FeedContentFiller::GetItemType(int index) { return int(GetRowType(index)); }

PostElementType FeedContentFiller::GetRowType(int row) const
{
    using enum PostElementType;
    int const index = row - FirstPostRow();
    if (index < 0)
        return row < _extraElements ? New : Failure;
    if (index < PostCount()) {
        auto const post = _pager->GetItemByIndex(index);
        return post ? GetPostElementType(*post) : None;
    }
    if (IsNothingButFailure())
        return None;
    if (_error && !HasNoticeOnTop())
        return Failure;
    if (!_pager || _pager->HasNext())
        return LoadingSpinner;
    return _source == PostSource::RoundFeed && index == 0 ? Empty : None;
}

PostElementType FeedContentFiller::GetPostElementType(Post const& post) const
{
    using enum PostElementType;
    static constexpr std::pair<char const*, PostElementType> Plain[] = {{PostTypes::Text, Text},
        {PostTypes::Link, Link}, {PostTypes::Comment, Comment}, {PostTypes::Highlight, Highlight},
        {PostTypes::StarsSuggestion, StarsSuggestionScroller}, {PostTypes::SponsorElement, SponsorElement}};
    for (auto const& [name, type] : Plain) {
        if (post.Type == name)
            return type;
    }
    if (post.Type == PostTypes::Image || post.Type == PostTypes::Video)
        return GetFeed()->GetUploader(post.Id) ? Upload : post.File.IsValid() ? Image : None;
    auto const user = Shell::SignedInUser();
    bool const isAd = post.Type == PostTypes::Ad && user && !user->HideAds;
    if (isAd && (_hasShownAd || Services::Need<Ads::AdManager>().HasAd(AdUnitOf(_source)))) // Showing one uses it up.
        return Advertisement;
    return None;
}

Node* FeedContentFiller::GetListItem(int index, int itemType, Node* obj)
{
    auto const type = PostElementType(itemType);
    auto const entry = std::ranges::find(_postElements, type, &PostElement::Type);
    auto const row = obj || entry == _postElements.end() ? obj : PoolingSystem::Get(entry->AssetPath);
    if (!row)
        return nullptr;
    int const postIndex = index - FirstPostRow();
    // Reading it from the feed fetches the next page and the next pictures.
    auto const post = IsCurrent() ? GetFeed()->GetPost(postIndex)
        : _pager                  ? _pager->GetItemByIndex(postIndex)
                                  : nullptr;
    try {
        InitPostElement(*row, type, post);
    } catch (...) {
        LogException("A row of the feed");
    }
    return row;
}

void FeedContentFiller::InitPostElement(Node& row, PostElementType type, PostPtr const& post)
{
    using enum PostElementType;
    switch (type) {
    case None:
    case Empty:
        break;
    case New:
        row.GetComponent<WriteFeedPostElement>()->Setup(_source);
        row.GetComponent<WriteFeedPostElement>()->SetInteractable(_pager || _error);
        break;
    case LoadingSpinner:
        LoadIfNeeded();
        break;
    case Failure:
        row.GetComponent<Controls::FailureNotice>()->Setup(_error, [this] { Refresh(); });
        LoadIfNeeded();
        break;
    case Advertisement:
        _hasShownAd = true;
        row.GetComponent<Ads::NativeAdFeed>()->Initialize(AdUnitOf(_source), {.OnForceRebuild = [this] { Rebuild(); }});
        break;
    case SponsorElement:
        row.GetComponentInChildren<Ads::AdElement>(/*includesInactive=*/true)
            ->TryShowAdFile(Ads::PlacementLark::appSponsorGameFeed, post->AdFile);
        break;
    case Upload:
        row.GetComponent<UploadIndicator>()->Setup(GetFeed()->GetUploader(post->Id));
        break;
    case StarsSuggestionScroller:
        TaskUtils::Forget(row.GetComponent<StarsSuggestionHorizontalScrollerWidget>()->Setup(
            {.SkipAnimation = true, .OnClose = [this, postId = post->Id] {
                 if (Services::Need<SuggestionAPI>().StarsUpdated())
                     GetFeed()->RemovePost(postId);
             }}));
        break;
    case Text:
    case Image:
    case Link:
    case Comment:
    case Highlight:
        row.GetComponent<SocialFeedElementBase>()->SetPost(post, _scrollRect.Get());
        break;
    }
}

EnumNames const& NamesOf(PostElementType)
{
    using enum PostElementType;
    static EnumNames const names{{"None", None}, {"New", New}, {"Text", Text}, {"Image", Image}, {"Link", Link},
        {"Comment", Comment}, {"Highlight", Highlight}, {"LoadingSpinner", LoadingSpinner},
        {"Advertisement", Advertisement}, {"Empty", Empty}, {"Upload", Upload},
        {"StarsSuggestionScroller", StarsSuggestionScroller}, {"Failure", Failure}, {"SponsorElement", SponsorElement}};
    return names;
}

MemberTable const& PostElement::Members()
{
    static auto const table = MemberTable::Of<PostElement>({
        Field<&PostElement::Type>(),
        Field<&PostElement::AssetPath>(),
    });
    return table;
}

MemberTable const& FeedContentFiller::Members()
{
    static auto const table = MemberTable::Of<FeedContentFiller>({
        Field<&FeedContentFiller::_scrollRect>(),
        Field<&FeedContentFiller::_emptyState>(),
        Field<&FeedContentFiller::_failure>(),
        Field<&FeedContentFiller::_postElements>(),
        Field<&FeedContentFiller::_source>(),
        Field<&FeedContentFiller::_extraElements>(),
        Handler<&FeedContentFiller::Refresh>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FeedContentFiller>("FeedContentFiller");

}

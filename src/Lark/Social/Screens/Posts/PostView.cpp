/*
 * Shows a single post and keeps it in step with the server while it is open. OnOpen clears what
 * the former visit left and fetches the post. OpenPost then draws the card and the comments that
 * came with it, and starts loads for the reactions and any comments still lacking. Whatever
 * arrives later, by a load or by an event of SocialAPI, is written into _post and drawn through
 * PopulateComments or ShowCounts, which also pass the counts on to the feeds. _post is null from
 * OnOpen until the first load succeeds, so code that can run in between has to check it.
 */
#include <algorithm>
#include <functional>
#include <string>
#include <utility>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/Log.h"
#include "Core/StringExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Ads/Screens/AdElement.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/Connection.h"
#include "Lark/Controls/Lists/PageState.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Screens/Posts/CommentElement.h"
#include "Lark/Social/Screens/Posts/ICommentHost.h"
#include "Lark/Social/Screens/Posts/PostLikesWidget.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Screens/Posts/SocialFeedElementBase.h"
#include "Lark/Social/Screens/Posts/WriteCommentElement.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"
#include "Stage/TweenSlot.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;

// One post with its likes and comments, and a field to write another.
class PostView final : public Shell::ViewBase, public IRefreshable, public ICommentHost {
public:
    static MemberTable const& Members();

    void Refresh() override;
    // An empty Answer names no thread, reply or row, so the field writes to the post itself and
    // nothing scrolls.
    void StartComment() override { StartAnswer({}); }
    void StartAnswer(Answer answer) override;

private:
    static constexpr float ContentInputFieldActivePadding = 2000; // Room to scroll even the last comment to the top.

    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool isRoutingBack) override;
    void OnLanguageChanged() override;

    void Reload();
    Task<> LoadFeedPost(bool opensKeyboard);
    void OpenPost(PostPtr post);
    void AddSponsorCard();
    Task<> LoadComments(std::string newId = {}); // Scrolls to that comment.
    Task<> LoadReactions();
    void ShowCounts();
    void PopulateComments();
    void RemoveCommentLocally(Post const& removed);
    void ScrollTo(Node const& comment);
    void SetBottomPadding(float padding);
    void OnSelectionChanged(bool isSelected);
    void OnClick_ShowLikesView() { PostUtils::OpenLikes(*_post); }
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Controls::PageState> _state;
    Handle<ScrollView> _scrollRect;
    Handle<VerticalLayoutGroup> _contentLayoutGroup;
    Handle<Node> _socialFeedElementRoot;
    Handle<PostLikesWidget> _likes;
    Handle<Node> _commentsBase;
    Handle<WriteCommentElement> _commentField;
    // Gap left above a comment that is being answered, so that it doesn't stick to the upper edge.
    float _focusedCommentOffset = 30;
    // Put back whenever the field loses the selection, in place of the large padding that ScrollTo
    // sets.
    float _contentOriginalBottomPadding = 250;
    float _scrollSnapAnimDuration = 0.24f;

    PostPtr _post;
    // Null for a sponsor's post and for a type without a card, hence the check in ShowCounts.
    Handle<SocialFeedElementBase> _socialElement;
    // Belongs to the answer being written. It is taken out of the field before it is called, so it
    // runs once per answer.
    std::function<void()> _onCloseKeyboard;
    TweenSlot _scrolling;
    Subscriptions _events;
    // One for each kind of request, so that a new load of comments doesn't displace one of
    // reactions.
    LatestLoad _postLoad{this};
    LatestLoad _commentsLoad{this};
    LatestLoad _reactionsLoad{this};
};

namespace {

void LogFailure(ErrorPtr const& error, char const* prefix)
{
    error->DebugLog(prefix);
    Analytics::LogError(error);
}

// Entries must not be null, which PopulateComments sees to. The count drops only when something
// was erased: with 5 of 12 comments loaded, a hit leaves 4 of 11, and a miss leaves both as they
// were.
bool RemoveComment(Post& parent, std::string const& id)
{
    if (std::erase_if(parent.Comments.Data, [&](PostPtr const& comment) { return comment->Id == id; }) == 0)
        return false;
    --parent.Comments.TotalCount;
    return true;
}

}

void PostView::OnCreate()
{
    ViewBase::OnCreate();
    _commentField->Input().OnSelectionChanged.Add(this, &PostView::OnSelectionChanged);
}

void PostView::OnOpen(Shell::ViewContext const& context, bool isPrevious)
{
    // LoadFeedPost takes a null post to mean that nothing is on the screen yet, and only then
    // shows a failure in its place.
    _post = nullptr;
    // Both loads write to _post when they resume, which is null now and will be another post
    // later. The load of the post needs no cancelling here, as LoadFeedPost starts a new one
    // below.
    _commentsLoad.Cancel();
    _reactionsLoad.Cancel();
    _commentField->Setup(nullptr);
    _scrollRect->StopMovement();
    _scrollRect->Content->SetAnchoredY(0);
    _state->ShowLoading();

    // Cleared before adding, so that opening again without a close between doesn't leave each
    // handler in twice.
    _events.Clear();
    // The event gives no sign here of what was commented on, so every new post reloads the
    // comments. LoadComments scrolls only if the new one turns up at the end.
    _events += SocialAPI::OnPosted().Add([this](PostPtr const& post) { TaskUtils::Forget(LoadComments(post->Id)); });
    _events += SocialAPI::OnPostReactedTo().Add([this](PostPtr const&) {
        if (_post)
            ShowCounts();
    });
    _events += SocialAPI::OnPostRemoved().Add([this](PostPtr const& post) { RemoveCommentLocally(*post); });
    // Going back to this page must not raise the keyboard again, though the parameter is still in
    // its address.
    TaskUtils::Forget(LoadFeedPost(!isPrevious && StringExtensions::AsBool(context.GetParamOrDefault("startpost"))));
}

void PostView::OnClose(bool /*isRoutingBack*/)
{
    _commentField->Close();
    _events.Clear();
}

void PostView::OnLanguageChanged()
{
    // The texts are fixed when card and rows are built, so they are built anew from the post at
    // hand. Before the first load there is nothing to translate.
    if (_post)
        OpenPost(_post);
}

void PostView::Reload() { TaskUtils::Forget(LoadFeedPost(/*opensKeyboard=*/false)); }

void PostView::Refresh() { Reload(); }

Task<> PostView::LoadFeedPost(bool opensKeyboard)
{
    auto const post = co_await _postLoad.Only(SocialAPI::PostGet(ViewContext().GetParamOrDefault("id")));
    // An answer without an error may still hold no post. It is treated as an unknown error, so
    // that the code below has one to log and show.
    if (post.HasError() || !post.Value()) {
        auto const error = post.HasError() ? post.Error() : Error::UnknownError();
        LogFailure(error, "PostView::LoadFeedPost: ");
        // A failed refresh leaves the older post on the screen. Only a first load goes on to the
        // empty or failed state.
        if (_post)
            co_return;
        if (Api::Connection::IsMissing(*error))
            _state->ShowEmpty();
        else
            _state->ShowFailed(error);
        co_return;
    }
    // Comes before StartComment, which hands _post to the field.
    OpenPost(post.Value());
    if (opensKeyboard)
        StartComment();
    else
        _commentField->ResumeAnswer();
}

void PostView::OpenPost(PostPtr post)
{
    _post = std::move(post);
    // This also runs on a refresh and on a change of language, when the former card is still
    // there.
    PoolingSystem::ReleaseChildren(_socialFeedElementRoot.Get());
    _socialElement = SocialFeedElementBase::AddTo(_socialFeedElementRoot.Get(), _post);
    // AddTo has no card for sponsors and returns null, so this test must come before the one for
    // an unknown type.
    if (_post->Type == PostTypes::SponsorElement) {
        AddSponsorCard();
    } else if (!_socialElement) {
        Log::Error("PostView.SetupFeedObject :: Social feed object type matching failure, type: " + _post->Type);
        return _state->ShowEmpty();
    }
    _state->ShowContent();
    _commentField->Setup(_post);
    PopulateComments();
    // PopulateComments has just dropped null entries, so they count as lacking. With 3 of 8
    // comments at hand the rest are fetched; with 8 of 8 no request is made.
    if (int(_post->Comments.Data.size()) < _post->CommentCount())
        TaskUtils::Forget(LoadComments());
    TaskUtils::Forget(LoadReactions());
}

void PostView::AddSponsorCard()
{
    auto const card =
        PoolingExtensions::AddChildren(_socialFeedElementRoot.Get(), "UI/Elements/SocialFeed/SocialFeedSponsorElement");
    card->SetActive(true);
    // The search takes in inactive nodes, as the ad's own node may be off though the card has just
    // been switched on.
    card->GetComponentInChildren<Ads::AdElement>(/*includesInactive=*/true)
        ->TryShowAdFile(Ads::PlacementLark::appSponsorGameFeed, _post->AdFile);
}

Task<> PostView::LoadComments(std::string newId)
{
    if (!_post)
        co_return;
    auto const comments = co_await _commentsLoad.Only(SocialAPI::PostLoadComments(_post->Id));
    if (comments.HasError())
        LogFailure(comments.Error(), "PostView::LoadComments: ");
    else
        _post->Comments = comments.Value();
    // Runs after a failure too, and then draws the comments that were there before.
    PopulateComments();
    // Left alone while the golfer is typing, and after a comment has just been sent.
    if (newId.empty() && !_commentField->Input().IsSelected())
        _commentField->ResumeAnswer();
    auto const& shown = _post->Comments.Data;
    // A reply sits inside its thread and isn't the last entry of this list, so it causes no
    // scrolling.
    if (newId.empty() || shown.empty() || shown.back()->Id != newId)
        co_return;
    // The new rows have no place yet. Without the rebuild, the lower end would be that of the old
    // content.
    Layout::Rebuild(_scrollRect->Content.Get());
    _scrollRect->SetNormalizedPosition({0, 0}); // The lower end.
}

Task<> PostView::LoadReactions()
{
    // Compared again after the wait. If this is false and the post is liked by then, a tap came in
    // between, and the whole answer is dropped.
    bool const wasLiked = _post->IsLiked();
    auto const reactions = co_await _reactionsLoad.Only(SocialAPI::ReactionsLoad(_post->Id));
    if (reactions.HasError()) {
        LogFailure(reactions.Error(), "PostView::SetupReactions: ");
    } else if (_post->IsLiked() == wasLiked) { // Else the answer is older than the golfer's tap.
        _post->Reactions = reactions.Value();
        ShowCounts();
    }
}

// Changes to likes or comments on this screen end here, so that the card, the likes widget and the
// feeds agree. Needs a post.
void PostView::ShowCounts()
{
    if (_socialElement)
        _socialElement->UpdateLikesOrComments();
    _likes->Setup(*_post);
    PostUtils::CopyCountsToFeeds(*_post);
}

void PostView::PopulateComments()
{
    std::erase(_post->Comments.Data, nullptr);
    PoolingSystem::ReleaseChildren(_commentsBase.Get());
    for (auto const& comment : _post->Comments.Data) {
        // RemoveCommentLocally looks through the replies as well and reads the Id of each.
        std::erase(comment->Comments.Data, nullptr);
        auto const row = PoolingExtensions::AddChildren(_commentsBase.Get(), "UI/Social/Posts/Comment");
        row->SetActive(true);
        // When the post on this screen is itself a comment, its rows are told so by getting it as
        // their second argument.
        row->GetComponent<CommentElement>()->SetData(comment, _post->Type == PostTypes::Comment ? _post : nullptr);
    }
    ShowCounts();
}

void PostView::RemoveCommentLocally(Post const& removed)
{
    if (!_post)
        return;
    // With the post itself gone there is nothing left to show.
    if (removed.Id == _post->Id)
        return OnClick_Back();
    // Removes as it searches. The replies are tried only if no direct comment had the Id, and
    // any_of stops at the first thread that held it. An unknown Id redraws nothing.
    auto const removeReply = [&](PostPtr const& comment) { return RemoveComment(*comment, removed.Id); };
    if (RemoveComment(*_post, removed.Id) || std::ranges::any_of(_post->Comments.Data, removeReply)) {
        _commentField->Setup(_post); // It may have been answering that one.
        PopulateComments();
    }
}

void PostView::StartAnswer(Answer answer)
{
    // Going from one answer straight to another need not take the selection off the field, so the
    // former one is told here and not by OnSelectionChanged. The new callback is already stored
    // when the former one runs.
    if (auto const former = std::exchange(_onCloseKeyboard, std::move(answer.OnCloseKeyboard)))
        former();
    _commentField->Setup(_post, answer.Thread, answer.Reply);
    if (answer.Focus)
        ScrollTo(*answer.Focus);
    _commentField->Input().Select();
    _commentField->Input().MoveCaretToEnd();
}

void PostView::ScrollTo(Node const& comment)
{
    // First, because it lays out the content again: the measuring below needs the final places,
    // and the last comment needs the room.
    SetBottomPadding(ContentInputFieldActivePadding);
    auto const content = _scrollRect->Content.Get();
    // How far the comment's upper edge lies below that of the content. At 400, the content moves
    // to 400 - 30 = 370, which leaves the comment 30 below the top of the view.
    auto const depth = content->LocalRect().Top() - content->ToLocal(comment.WorldRect().Max()).Y;
    // Otherwise a swipe still running out would pull against the tween.
    _scrollRect->StopMovement();
    _scrolling =
        Tweens::AnchoredY(content, depth - _focusedCommentOffset, _scrollSnapAnimDuration)->SetEase(Ease::OutCubic);
}

void PostView::SetBottomPadding(float padding)
{
    auto edges = _contentLayoutGroup->Padding();
    edges.Bottom = padding;
    _contentLayoutGroup->SetPadding(edges);
    // Done at once and not with the next frame's layout, since ScrollTo measures right after this.
    Layout::Rebuild(_scrollRect->Content.Get());
}

void PostView::OnSelectionChanged(bool isSelected)
{
    if (isSelected)
        return;
    // Emptied before the call, so a callback that starts another answer can't be called a second
    // time by StartAnswer.
    if (auto const callback = std::exchange(_onCloseKeyboard, {}))
        callback();
    // Stopped before the padding shrinks, or it would go on towards a place that the shorter
    // content may no longer have.
    _scrolling.Kill();
    SetBottomPadding(_contentOriginalBottomPadding);
}

MemberTable const& PostView::Members()
{
    static auto const table = MemberTable::Of<PostView, ViewBase>({
        Field<&PostView::_state>(),
        Field<&PostView::_scrollRect>(),
        Field<&PostView::_contentLayoutGroup>(),
        Field<&PostView::_socialFeedElementRoot>(),
        Field<&PostView::_likes>(),
        Field<&PostView::_commentsBase>(),
        Field<&PostView::_commentField>(),
        Field<&PostView::_focusedCommentOffset>(),
        Field<&PostView::_contentOriginalBottomPadding>(),
        Field<&PostView::_scrollSnapAnimDuration>(),
        Handler<&PostView::Reload>(),
        Handler<&PostView::OnClick_ShowLikesView>(),
        Handler<&PostView::OnClick_Back>(),
    });
    return table;
}

// Registers the view while the program's static objects are set up, so no other code has to call
// for it.
static auto const Registered = ComponentType::Add<PostView>("PostView");

}

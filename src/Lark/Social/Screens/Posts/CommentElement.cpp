/*
 * Fills one comment row and, through the same class, the rows of its replies. SetData is the
 * entry: it stores the comment and its thread, then draws the author, text, likes and replies from
 * them. Whether _thread is null decides most cases, since only a comment without a thread shows
 * replies, a reply count or something to fold. Taps on like and answer work on the stored comment,
 * so SetData must have run before them.
 */
#include "Lark/Social/Screens/Posts/CommentElement.h"

#include <string>
#include <utility>

#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Social/Screens/Posts/ICommentHost.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/ScrollView.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/TransformExtensions.h"

namespace Lark::Social {

using namespace Stage;
using Shell::ColorManager;
using Texts::ScriptLocalization::Get;

void CommentElement::SetData(PostPtr comment, PostPtr thread)
{
    // The rows come from a pool, so this one may still be waiting for a like on its former
    // comment. That wait would make OnClick_Like ignore taps on the new one.
    _like.Cancel();
    _comment = std::move(comment);
    _thread = std::move(thread);
    auto const& author = _comment->Creator;
    _title->SetText(author ? PostUtils::AuthorLink(*author) : "");
    _avatar->Setup(author ? &*author : nullptr);
    _date->SetText(PostUtils::TimeSinceLocalized(Device::Clock::Get().UtcNow() - _comment->CreatedAt));
    _text->SetText(_comment->GetParsedBody());
    _feedActionsButton->Setup(_comment);
    SetCommentBG(/*isActive=*/false);
    ShowLikes();
    SetReplies();
}

void CommentElement::ShowLikes()
{
    bool const isLiked = _comment->IsLiked();
    auto const color = ColorManager::GetColor(isLiked ? "CVGREEN" : "BB_INACTIVE");
    _likeButtonText->SetText(isLiked ? Get("CommentElementScript_1") : Get("CommentElementScript_2"));
    _likeButtonText->SetColor(color);
    _likeButtonIcon->SetIcon(isLiked ? "thumb_up" : "thumb_up_off_alt");
    _likeButtonIcon->SetColor(color);
    _likes->SetActive(_comment->LikeCount() > 0);
    _likeCount->SetText(std::to_string(_comment->LikeCount()));
}

void CommentElement::SetReplies()
{
    // Replies do not show a count of their own. For a comment, 0 gives no text, 1 the singular
    // term, and 4 the plural term with 4 filled in.
    int const count = _thread ? 0 : _comment->CommentCount();
    _replyCount->SetText(
        count == 0 ? "" : Get(count == 1 ? "Comment_OneReply" : "CommentElementScript_3", "{0}", count));

    // Comes before the early return, so that a reused row does not keep the replies of its former
    // comment.
    PoolingSystem::ReleaseChildren(_replies.Get());
    // Looks at the replies that are loaded, not at the count. A comment with a count of 3 and no
    // loaded data shows the number but has nothing to unfold.
    bool const hasReplies = !_thread && !_comment->Comments.Data.empty();
    _connectingLine->SetActive(hasReplies);
    _answers->GetNode()->SetActive(hasReplies);
    if (!hasReplies)
        return;
    _replyAvatar->SetupForCurrentUser();
    for (auto const& reply : _comment->Comments.Data) {
        auto const row = PoolingExtensions::AddChildren(_replies.Get(), "UI/Social/Posts/Comment");
        row->SetActive(true);
        // Handing over _comment as the thread ends the recursion after one level, because the
        // reply's own SetReplies then returns early.
        row->GetComponent<CommentElement>()->SetData(reply, _comment);
    }
}

void CommentElement::OnClick_Like()
{
    // A second tap is ignored while the first is still being sent.
    if (!_like.IsWaiting())
        TaskUtils::Forget(Like());
}

Task<> CommentElement::Like()
{
    auto const sending = PostUtils::ToggleLike(_comment);
    // Draws from the comment's state right after the call, without waiting for the answer. Only an
    // error makes it draw once more.
    ShowLikes();
    if (auto const error = co_await _like.Only(sending))
        ShowLikes();
}

void CommentElement::OpenKeyboard()
{
    // The tap does nothing if the current view has no comment field to offer.
    auto const view = dynamic_cast<ICommentHost*>(Shell::RouteViewController::CurrentView());
    if (!view)
        return;
    // An answer to a reply goes below the same top comment and names the reply, so threads stay
    // one level deep. For a top comment, Thread is that comment itself and Reply is null.
    view->StartAnswer({.Thread = _thread ? _thread : _comment,
        .Reply = _thread ? _comment : nullptr,
        .Focus = GetNode(),
        .OnCloseKeyboard = [self = Handle<CommentElement>(this)] {
            // The keyboard may close after this row has gone, so the handle is checked first.
            if (self)
                self->SetCommentBG(/*isActive=*/false);
        }});
    // Set after StartAnswer, so that the highlight stays even if that call closes an earlier
    // answer to this same comment.
    SetCommentBG(/*isActive=*/true);
}

// Folds them away, or scrolls until all of the opened ones show.
void CommentElement::OnClick_Replies()
{
    if (_thread || _comment->Comments.Data.empty())
        return;
    _answers->Toggle();
    _connectingLine->SetActive(_answers->GetNode()->IsSelfActive());
    auto const scroll = GetNode()->GetComponentInParent<ScrollView>();
    // The heights must be worked out anew before the distance is measured, or it would be that of
    // the layout before the toggle.
    Layout::Rebuild(scroll->Content.Get());
    auto const hidden = TransformExtensions::DistanceToViewPortBottom(GetNode(), scroll->GetNode());
    // Scrolls only after unfolding, and only by the part below the viewport: with 120 hidden and
    // the content at 300, it moves to 420.
    if (_answers->GetNode()->IsSelfActive() && hidden > 0)
        scroll->Content->SetAnchoredY(scroll->Content->AnchoredPosition().Y + hidden);
}

MemberTable const& CommentElement::Members()
{
    static auto const table = MemberTable::Of<CommentElement>({
        Field<&CommentElement::_avatar>(),
        Field<&CommentElement::_title>(),
        Field<&CommentElement::_date>(),
        Field<&CommentElement::_text>(),
        Field<&CommentElement::_background>(),
        Field<&CommentElement::_likes>(),
        Field<&CommentElement::_likeCount>(),
        Field<&CommentElement::_likeButtonText>(),
        Field<&CommentElement::_likeButtonIcon>(),
        Field<&CommentElement::_replyCount>(),
        Field<&CommentElement::_connectingLine>(),
        Field<&CommentElement::_replies>(),
        Field<&CommentElement::_answers>(),
        Field<&CommentElement::_replyAvatar>(),
        Field<&CommentElement::_feedActionsButton>(),
        Field<&CommentElement::_activeColor>(),
        Field<&CommentElement::_inactiveColor>(),
        Handler<&CommentElement::OnClick_Like>(),
        Handler<&CommentElement::OpenKeyboard>(),
        Handler<&CommentElement::OnClick_Replies>(),
        Handler<&CommentElement::OnClick_OpenProfile>(),
        Handler<&CommentElement::OnClick_OpenLikes>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<CommentElement>("CommentElement");

}

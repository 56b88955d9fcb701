/*
 * Fills and runs the part of a post's card that all kinds share. SetPost comes first, from AddTo
 * or from a list: it fills the common parts, then calls the subclass's ShowContent for the rest.
 * Likes change the shared post object, whether by a tap here or by an event from elsewhere, and
 * ShowChange then redraws the counts and lets the list fit the new height.
 */
#include "Lark/Social/Screens/Posts/SocialFeedElementBase.h"

#include <utility>

#include "Core/Format.h"
#include "Core/MemberTable.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/RouteViewController.h"
#include "Lark/Social/Screens/Posts/ICommentHost.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Node.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::ColorManager;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

SocialFeedElementBase* SocialFeedElementBase::AddTo(Node* parent, PostPtr const& post)
{
    // Second comes the part of the template's name that differs. Images and videos share one: both
    // give "UI/Elements/SocialFeed/SocialFeedMediaElementBase". A type that isn't here, such as a
    // sponsor's, makes AddTo return null.
    static constexpr std::pair<char const*, char const*> Kinds[] = {{PostTypes::Text, "Text"},
        {PostTypes::Image, "Media"}, {PostTypes::Video, "Media"}, {PostTypes::Link, "Link"},
        {PostTypes::Comment, "MediaComment"}, {PostTypes::Highlight, "Highlight"}};
    for (auto const& [type, kind] : Kinds) {
        if (post->Type != type)
            continue;
        auto const node = PoolingExtensions::AddChildren(
            parent, Format::Text("UI/Elements/SocialFeed/SocialFeed{0}ElementBase", kind));
        auto const element = node->GetComponent<SocialFeedElementBase>();
        node->SetActive(true);
        element->SetPost(post, nullptr);
        return element;
    }
    return nullptr;
}

void SocialFeedElementBase::SetPost(PostPtr post, Controls::ListScrollRect* parentRect)
{
    // Cards are used again for other posts, and the answer to a like of the former one must not
    // redraw this one. The same post set again keeps its wait.
    if (post != _post)
        _like.Cancel();
    _post = std::move(post);
    // Must be set before UpdateLikesOrComments, which asks IsInList.
    _parentRect = parentRect;
    _profileElement->Init(_post);
    _feedActionsButton->Setup(_post);
    // The tags go on after Outside has dealt with the text, so they remain markup.
    _postHeader->SetText(Text::IsBlank(_post->ExtraHeader) ? "" : "<b>" + Outside(_post->ExtraHeader) + "</b>");
    _textContent->SetText(_post->GetParsedBody());
    _commentButtonText->SetText(_post->Type == PostTypes::Comment ? Get("CommentCell_2") : Get("SocialFeedElement_7"));
    UpdateLikesOrComments();
    // Last, so that a subclass finds the common parts filled and GetPost giving the new post.
    ShowContent(_post);
}

void SocialFeedElementBase::UpdateLikesOrComments()
{
    _likeElement->Init(_post, IsInList());
    bool const isLiked = _post->IsLiked();
    auto const color = ColorManager::GetColor(isLiked ? "CVGREEN" : "CV_TEXT_LIGHT_GRAY");
    _likeButtonText->SetText(isLiked ? Get("SocialFeedElementScript_3") : Get("SocialFeedElementScript_4"));
    _likeButtonText->SetColor(color);
    _likeButtonImage->SetIcon(isLiked ? "thumb_up" : "thumb_up_off_alt");
    _likeButtonImage->SetColor(color);
}

void SocialFeedElementBase::OnEnable()
{
    _reactedTo = SocialAPI::OnPostReactedTo().Add([this](PostPtr const& post) { OnPostReactedTo(*post); });
}

void SocialFeedElementBase::OnPostReactedTo(Post const& post)
{
    // The event comes for any post. It may carry another object with the same Id, so its values
    // are copied and not just redrawn.
    if (!_post || post.Id != _post->Id)
        return;
    _post->Reactions = post.Reactions;
    _post->Viewer = post.Viewer;
    ShowChange();
}

// The line of counts may have come or gone.
void SocialFeedElementBase::ShowChange()
{
    UpdateLikesOrComments();
    // After the counts are set, since the list has to measure the card as it is now. Outside a
    // list nobody needs telling.
    if (_parentRect)
        _parentRect->Refit(/*forceRebuild=*/true);
}

void SocialFeedElementBase::OnClick_Like()
{
    // Taps during a running request are dropped, so two toggles of one post can't overlap from
    // this card.
    if (!_like.IsWaiting())
        TaskUtils::Forget(Like());
}

Task<> SocialFeedElementBase::Like()
{
    // The post is already changed when this returns, so the first ShowChange shows the like
    // without waiting. On an error ToggleLike has put the post back, and the second one shows
    // that. Success needs no further drawing.
    auto const sending = PostUtils::ToggleLike(_post);
    ShowChange();
    if (auto const error = co_await _like.Only(sending))
        ShowChange();
}

void SocialFeedElementBase::OnClick_StartCommenting()
{
    // A page that can take comments uses its own field. From elsewhere the post's page opens, and
    // for a comment that of its parent: comment 7 on post 3 opens 3, but opens 7 if it has no
    // Parent.
    if (auto const view = dynamic_cast<ICommentHost*>(Shell::RouteViewController::CurrentView()))
        view->StartComment();
    else
        PostUtils::OpenPostToComment(
            _post->Type == PostTypes::Comment && _post->Parent ? _post->Parent->Id : _post->Id);
}

MemberTable const& SocialFeedElementBase::Members()
{
    static auto const table = MemberTable::Of<SocialFeedElementBase>({
        Field<&SocialFeedElementBase::_profileElement>(),
        Field<&SocialFeedElementBase::_postHeader>(),
        Field<&SocialFeedElementBase::_textContent>(),
        Field<&SocialFeedElementBase::_likeElement>(),
        Field<&SocialFeedElementBase::_feedActionsButton>(),
        Field<&SocialFeedElementBase::_likeButtonImage>(),
        Field<&SocialFeedElementBase::_likeButtonText>(),
        Field<&SocialFeedElementBase::_commentButtonText>(),
        Handler<&SocialFeedElementBase::OnClick_Like>(),
        Handler<&SocialFeedElementBase::OnClick_StartCommenting>(),
    });
    return table;
}

}

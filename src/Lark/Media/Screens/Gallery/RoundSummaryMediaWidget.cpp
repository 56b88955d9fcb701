#include "Lark/Media/Screens/Gallery/RoundSummaryMediaWidget.h"

#include "Core/DateTimeExtensions.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Clock.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Pager.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Services/Feed.h"
#include "Lark/Social/Services/UserMediaAPI.h"
#include "Lark/Texts/OutsideText.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Layout/Layout.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

#include <algorithm>

namespace Lark::Media {

using namespace Stage;
using Shell::Router;
using Social::PostPtr;
using Social::PostSource;

// A page of the widget.
class RoundSummaryMediaElement final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<RoundSummaryMediaElement>({
            Field<&RoundSummaryMediaElement::_image>(),
            Handler<&RoundSummaryMediaElement::OnClick_OpenMedia>(),
        });
        return table;
    }

    void Setup(Social::Post const& post)
    {
        _postId = post.Id;
        _image->SetImage(post.File.GetImage(), post.IsVideo(), post.Id);
    }

private:
    void OnClick_OpenMedia() { Social::PostUtils::OpenPost(_postId); }

    Handle<MediaCacheImage> _image;

    std::string _postId;
};

namespace {

Social::FeedPtr RoundFeed() { return Social::Feed::GetInstance(PostSource::RoundFeed); }

}

void RoundSummaryMediaWidget::Setup(
    Game::GameEvent const& game, Game::EventRoundPtr const& round, bool populateWidget, bool isOwnRound)
{
    auto const start = Game::GameTimeUtils::GetAdjustedTimeForRound(game, round);
    _roundTooOldForNewMedia =
        DateTimeExtensions::DaysBetween(start, Device::Clock::Get().LocalNow()) > ShowEmptyElementDayCount;
    _isOwnRound = isOwnRound;
    bool const isFresh = std::exchange(_roundId, round->Id()) != round->Id() || populateWidget;
    if (isFresh) {
        GetNode()->SetActive(false);
        _media.clear();
        _pagingComponent->CurrentPage = 0;
    }

    RoundFeed()->LoadWithRetry(_roundId); // It has the counts, and takes new media.
    _feedChanged =
        RoundFeed()->OnPostsChanged.Add([this] { TaskUtils::Forget(PopulateMediaElements(/*forceUpdate=*/false)); });
    TaskUtils::Forget(PopulateMediaElements(isFresh));
}

void RoundSummaryMediaWidget::OnClose()
{
    _feedChanged.End();
    _mediaChanged.End();
}

Task<> RoundSummaryMediaWidget::PopulateMediaElements(bool forceUpdate)
{
    _mediaChanged.End();
    _load.Cancel();
    auto const pager = Social::UserMediaAPI::RoundMedia(_roundId, forceUpdate);
    if (!pager)
        co_return;
    while (pager->HasNext())
        co_await _load.Also(pager->IsFetching() ? TaskUtils::SafeDelay(100) : pager->Next());

    // A new post is there before its file, and is put in again once that has been uploaded.
    _mediaChanged = pager->OnDataUpdated.Add([this](auto const& posts) { ShowMedia(posts); });
    ShowMedia(pager->Data());
    if (pager->HasError()) {
        co_await _load.Also(Api::Connection::UntilBack());
        TaskUtils::Forget(PopulateMediaElements(/*forceUpdate=*/true));
    }
}

void RoundSummaryMediaWidget::ShowMedia(std::vector<PostPtr> media)
{
    std::erase_if(media, [](PostPtr const& post) {
        return !post || !post->File.IsValid() || (post->Type != Social::PostTypes::Image && !post->IsVideo());
    });
    SetWidgetElements(int(media.size()));
    if (std::exchange(_media, media) != media) {
        PoolingSystem::ReleaseChildren(_container.Get());
        for (auto const& post : media) {
            PoolingExtensions::AddChildren(_container.Get(), _mediaElement->GetNode())
                ->GetComponent<RoundSummaryMediaElement>()
                ->Setup(*post);
        }
        Layout::Rebuild(GetNode());
        _pagingComponent->RefreshPageCount();
        _pagingComponent->SetPage(CurrentPost() ? _pagingComponent->CurrentPage : 0);
    }
    OnPageChanged();
}

void RoundSummaryMediaWidget::SetWidgetElements(int postCount)
{
    bool const hasMedia = postCount > 0;
    GetNode()->SetActive(hasMedia || (_isOwnRound && !_roundTooOldForNewMedia));
    _regularElements->SetActive(hasMedia);
    _emptyElements->SetActive(!hasMedia);
    _addButton->SetActive(hasMedia && _isOwnRound);
    _galleryButton->SetActive(_isOwnRound && postCount > 1);
    _pageNumberElement->GetNode()->SetActive(postCount > 1);
    _pageIndicators->SetActive(postCount > 1);
}

void RoundSummaryMediaWidget::OnPageChanged()
{
    auto const post = CurrentPost();
    if (!post)
        return;
    auto const& creator = post->Creator;
    _avatar->Setup(creator ? &*creator : nullptr);
    _name->SetText(creator ? Texts::Outside(creator->FullName()) : "");
    _profileButton->SetInteractable(!creator || creator->Id != Shell::SignedInUserId());
    _likes->SetText(std::to_string(post->LikeCount()));
    _comments->SetText(std::to_string(post->CommentCount()));

    _pageNumber->SetText(Format::Text("{0}/{1}", _pagingComponent->CurrentPage + 1, int(_media.size())));
    _pageNumberElement->SetAlpha(1);
    _pageNumberFade = Tweens::Fade(_pageNumberElement.Get(), 0, _animationDuration)->SetDelay(_pageNumberFadeDelay);
}

// The feed's copy is the one that gets likes and comments.
PostPtr RoundSummaryMediaWidget::CurrentPost() const
{
    auto const page = std::size_t(_pagingComponent->CurrentPage);
    if (page >= _media.size())
        return nullptr;
    auto const inFeed = RoundFeed()->GetPost(_media[page]->Id);
    return inFeed ? inFeed : _media[page];
}

void RoundSummaryMediaWidget::OnClick_AddMedia()
{
    TaskUtils::Forget(MediaViewBridge::OpenWritePostViewWithMedia(PostSource::RoundFeed));
}

void RoundSummaryMediaWidget::OnClick_ViewProfile()
{
    if (auto const post = CurrentPost(); post && post->Creator)
        Router::Next(Format::Text("/profile/{0}", post->Creator->Id));
}

void RoundSummaryMediaWidget::OnClick_ViewLikes()
{
    if (auto const post = CurrentPost())
        Social::PostUtils::OpenLikes(*post);
}

void RoundSummaryMediaWidget::OnClick_ViewComments()
{
    if (auto const post = CurrentPost())
        Social::PostUtils::OpenPost(post->Id);
}

void RoundSummaryMediaWidget::OnClick_OpenGallery() { Router::Next(Format::Text("/round/{0}/media", _roundId)); }

MemberTable const& RoundSummaryMediaWidget::Members()
{
    using Widget = RoundSummaryMediaWidget;
    static auto const table = MemberTable::Of<Widget>({
        Field<&Widget::_pagingComponent>(),
        Field<&Widget::_container>(),
        Field<&Widget::_mediaElement>(),
        Field<&Widget::_regularElements>(),
        Field<&Widget::_emptyElements>(),
        Field<&Widget::_avatar>(),
        Field<&Widget::_name>(),
        Field<&Widget::_profileButton>(),
        Field<&Widget::_pageNumberElement>(),
        Field<&Widget::_pageNumber>(),
        Field<&Widget::_pageIndicators>(),
        Field<&Widget::_likes>(),
        Field<&Widget::_comments>(),
        Field<&Widget::_galleryButton>(),
        Field<&Widget::_addButton>(),
        Field<&Widget::_animationDuration>(),
        Field<&Widget::_pageNumberFadeDelay>(),
        Handler<&Widget::OnPageChanged>(),
        Handler<&Widget::OnClick_AddMedia>(),
        Handler<&Widget::OnClick_ViewProfile>(),
        Handler<&Widget::OnClick_ViewLikes>(),
        Handler<&Widget::OnClick_ViewComments>(),
        Handler<&Widget::OnClick_OpenGallery>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<RoundSummaryMediaWidget>("RoundSummaryMediaWidget");
static auto const RegisteredPage = ComponentType::Add<RoundSummaryMediaElement>("RoundSummaryMediaElement");

}

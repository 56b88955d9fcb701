/*
 * Fills the parts of a post card: author line, counts with an action, media and text. Each part is
 * set up on its own, and those with tap handlers keep the post for them, so Init has to run before
 * a tap. Parts with nothing to show hide their node. The choice of action text in
 * FeedLikeElement::Init and the action run on a tap follow the same order: a link goes before the
 * game.
 */
#include "Lark/Social/Screens/Posts/PostParts.h"

#include <algorithm>
#include <utility>

#include "Core/Text.h"
#include "Lark/Base/Services.h"
#include "Lark/Base/TimeService.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/Navigation/DeeplinkManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Texts/Globalization.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

namespace {

void ShowCount(Label& label, int count, char const* termForOne, char const* termForMany)
{
    // A count of 0 hides the label and leaves its old text, 1 takes the singular term, and 5 the
    // plural term with 5 filled in.
    label.GetNode()->SetActive(count > 0);
    if (count > 0)
        label.SetText(Get(count == 1 ? termForOne : termForMany, "{0}", count));
}

}

void FeedProfileElement::Init(PostPtr post)
{
    _post = std::move(post);
    auto const& author = _post->Creator;
    // Without an author the date is blanked as well, so nothing remains from the post shown
    // before.
    if (!author) {
        _avatar->Clear();
        _avatarText->SetText("");
        _dateText->SetText("");
        return;
    }
    _avatar->Setup(&*author);
    _avatarText->SetText(
        PostUtils::AuthorLink(*author) + " " + PostUtils::GetActionText(_post->Action, author->Gender));

    auto const createdAt = TimezoneUtils::ToZone(_post->CreatedAt, TimezoneUtils::DeviceZone());
    auto date = Texts::Globalization::ToLocalizedDate(createdAt, "g");
    // On a route below /feed/ the course name is left out of the date line.
    bool const isGameFeed = Router::History().GetLatestEntry().Uri.starts_with("/feed/");
    if (!isGameFeed && _post->Round.IsValid() && !_post->Round.Course.Name.empty())
        date += " | " + Outside(_post->Round.Course.Name);
    _dateText->SetText(date);
}

void FeedLikeElement::Init(PostPtr post, bool isInList)
{
    _post = std::move(post);
    auto const& type = _post->Type;
    // A comment reaches this part with a picture of its own; what stands below it is then counted
    // as replies, not as comments.
    if (type == PostTypes::Comment && _post->File.IsValid()) {
        ShowCount(*_likesText, _post->LikeCount(), "Reactions_OneLike", "CommentElementScript_4");
        ShowCount(*_commentsText, _post->CommentCount(), "Comment_OneReply", "CommentElementScript_3");
    } else {
        ShowCount(*_likesText, _post->LikeCount(), "Reactions_OneLike", "SocialFeedElementScript_6");
        ShowCount(*_commentsText, _post->CommentCount(), "Feed_OneComment", "SocialFeedElementScript_5");
    }

    bool const takesLink = type == PostTypes::Image || type == PostTypes::Video || type == PostTypes::Highlight;
    bool const hasLink = takesLink && !_post->Deeplink.empty();
    // Images, videos and highlights may lead to their game anywhere, a text only in a list and
    // without a link. So a text with a link gets no action here, and an image without one offers
    // the game if CanViewGame agrees.
    bool const mayLeadToGame = takesLink || (type == PostTypes::Text && isInList && _post->Deeplink.empty());
    bool const hasAction = hasLink || (mayLeadToGame && PostUtils::CanViewGame(*_post));
    _mediaActionText->GetNode()->SetActive(hasAction);
    if (hasLink)
        _mediaActionText->SetText(Get(_post->DeeplinkTerm, Get("SocialFeedElementScript_1")));
    else if (hasAction)
        _mediaActionText->SetText(Get("SocialFeedElementScript_2"));
    GetNode()->SetActive(hasAction || _post->LikeCount() > 0 || _post->CommentCount() > 0);
}

void FeedLikeElement::OnClick_RunAction()
{
    // An empty link means that Init offered the game. Otherwise the prefix of the link decides
    // between the DeeplinkManager and URL::Open.
    if (_post->Deeplink.empty())
        PostUtils::ViewGame(*_post);
    else if (_post->Deeplink.starts_with("corvelapp"))
        Services::Need<Shell::DeeplinkManager>().OnDeeplink(_post->Deeplink);
    else
        Shell::URL::Open(_post->Deeplink);
}

void FeedMediaElement::Init(PostPtr post)
{
    _post = std::move(post);
    SetImageElementSize(_post->File.AspectRatio());
    _image->SetImage(_post->File.GetImage(), _post->IsVideo(), _post->Id);
}

void FeedMediaElement::SetImageElementSize(float aspectRatio)
{
    // With the default limits and a width of 1080, a ratio of 1.5 gives a height of 720, and 10 is
    // clamped to 5 and gives 216. A ratio of 0.5 would give 2160 and is cut to 1350. Zero is
    // raised to the lower limit, so it never divides; a negative ratio takes the fixed height. The
    // lower limit must be above zero and not exceed the upper one.
    _layoutElement->SetPreferredHeight(aspectRatio < 0
            ? NegativeAspectRatioPreferredHeight
            : std::min(MaxImageHeight,
                  _layoutElement->PreferredWidth() / std::clamp(aspectRatio, _minAspectRatio, _maxAspectRatio)));
}

void FeedMediaElement::OnClick_OpenMedia()
{
    if (_post->IsVideo())
        Media::MediaViewBridge::OpenVideoPlayer(_post->File.Url);
    else if (auto const texture = _image->Texture())
        Media::MediaViewBridge::OpenMediaView(texture);
    else
        _image->SetImage(_post->File.GetImage(), /*isVideo=*/false, _post->Id);
}

void FeedTextContent::SetText(std::string const& richText)
{
    _content->SetText(richText);
    // Text of nothing but white space counts as blank and hides the node.
    GetNode()->SetActive(!Text::IsBlank(richText));
}

MemberTable const& FeedProfileElement::Members()
{
    static auto const table = MemberTable::Of<FeedProfileElement>({
        Field<&FeedProfileElement::_avatar>(),
        Field<&FeedProfileElement::_avatarText>(),
        Field<&FeedProfileElement::_dateText>(),
        Handler<&FeedProfileElement::OnClick_OpenProfile>(),
    });
    return table;
}

MemberTable const& FeedLikeElement::Members()
{
    static auto const table = MemberTable::Of<FeedLikeElement>({
        Field<&FeedLikeElement::_likesText>(),
        Field<&FeedLikeElement::_commentsText>(),
        Field<&FeedLikeElement::_mediaActionText>(),
        Handler<&FeedLikeElement::OnClick_Likes>(),
        Handler<&FeedLikeElement::OnClick_Comments>(),
        Handler<&FeedLikeElement::OnClick_RunAction>(),
    });
    return table;
}

MemberTable const& FeedMediaElement::Members()
{
    static auto const table = MemberTable::Of<FeedMediaElement>({
        Field<&FeedMediaElement::_image>(),
        Field<&FeedMediaElement::_layoutElement>(),
        Field<&FeedMediaElement::_minAspectRatio>(),
        Field<&FeedMediaElement::_maxAspectRatio>(),
        Handler<&FeedMediaElement::OnClick_OpenMedia>(),
    });
    return table;
}

MemberTable const& FeedTextContent::Members()
{
    static auto const table = MemberTable::Of<FeedTextContent>({
        Field<&FeedTextContent::_content>(),
    });
    return table;
}

// One array, so that a single static registers all four parts.
static ComponentType const Registered[] = {
    ComponentType::Add<FeedProfileElement>("FeedProfileElement"),
    ComponentType::Add<FeedLikeElement>("FeedLikeElement"),
    ComponentType::Add<FeedMediaElement>("FeedMediaElement"),
    ComponentType::Add<FeedTextContent>("FeedTextContent"),
};

}

/*
 * Adds to the common card what each kind of post shows in its middle. The base class calls
 * ShowContent at the end of SetPost, and a tap later reads the same post through GetPost or uses
 * what ShowContent left in the image. Cards come from a pool and are filled again with other
 * posts, so ShowContent has to set or clear every part it owns, also when the new post lacks it.
 * The tables at the end tie fields and handlers to the templates.
 */
#include <string>

#include "Core/Text.h"
#include "Lark/Game/Model/Wording/GameLocalizationExtensions.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Screens/Posts/PostParts.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Screens/Posts/SocialFeedElementBase.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Shell::Router;
using Texts::Outside;

// The kinds of posts. Their templates are in UI/Elements/SocialFeed.

class SocialFeedTextElement final : public SocialFeedElementBase {
public:
    static MemberTable const& Members();

private:
    // The base class already shows the body, and this kind has nothing to add. The override is
    // needed because the method is pure there.
    void ShowContent(PostPtr const& /*post*/) override {}
};

class SocialFeedMediaElement final : public SocialFeedElementBase {
public:
    static MemberTable const& Members();

private:
    // Gets images and videos alike; AddTo gives both this card.
    void ShowContent(PostPtr const& post) override { _mediaElement->Init(post); }

    Handle<FeedMediaElement> _mediaElement;
};

class SocialFeedLinkElement final : public SocialFeedElementBase {
public:
    static MemberTable const& Members();

private:
    void ShowContent(PostPtr const& post) override
    {
        // Both texts come from outside and pass through Outside for display. OpenUrl takes the
        // address from the post and not from the label, so it opens the address as it was
        // received.
        _title->SetText(Outside(post->Title));
        _url->SetText(Outside(post->File.Url));
    }

    void OpenUrl()
    {
        // A post of this kind may come without an address. Its card still shows, and a tap does
        // nothing.
        if (!Text::IsBlank(GetPost().File.Url))
            Shell::URL::Open(GetPost().File.Url);
    }

    Handle<Label> _title;
    Handle<Label> _url;
};

// A comment, above the picture that it is about.
class SocialFeedMediaCommentElement final : public SocialFeedElementBase {
public:
    static MemberTable const& Members();

private:
    void ShowContent(PostPtr const& post) override
    {
        auto const& parent = post->Parent;
        // The parent may be absent, or be a post without a file. The comment's own text is shown
        // by the base class in either case.
        bool const hasPicture = parent && parent->File.IsValid();
        _targetPost->SetActive(hasPicture);
        // Hiding the panel isn't enough: the image would keep the picture of the card's former
        // post, and a tap opens whatever it holds.
        if (!hasPicture)
            return _image->Clear();
        // Only the creator may be missing here, as hasPicture has made sure of the parent.
        _targetPostPosterName->SetText(parent->Creator ? Outside(parent->Creator->FullName()) : "-");
        _targetPostContent->SetText(parent->GetParsedBody());
        _image->SetImage(parent->File.GetImage(), parent->IsVideo(), parent->Id);
    }

    void OnClick_OpenCommentedPost()
    {
        // Opens the picture that is already loaded. Until there is one, or after Clear, the tap is
        // ignored.
        if (auto const texture = _image->Texture())
            Media::MediaViewBridge::OpenMediaView(texture);
    }

    Handle<Node> _targetPost;
    Handle<Label> _targetPostPosterName;
    Handle<Label> _targetPostContent;
    Handle<Media::MediaCacheImage> _image;
};

// A round's result, or a step in a challenge. Inside a round it leads nowhere.
class SocialFeedHighlightElement final : public SocialFeedElementBase {
public:
    static MemberTable const& Members();

private:
    void ShowContent(PostPtr const& post) override
    {
        // False while the page shown last is a game's. It holds back the challenge button and the
        // tap on the background, so that the golfer isn't led out of the round.
        bool const hasActions = !Router::History().GetLatestEntry().IsGameView;
        bool const isChallenge = post->Challenge.IsValid();
        // A challenge with an empty title doesn't get the stand-by text, but goes through
        // GetMatchResult like any other title.
        _highlightMediaTitle->SetText(post->Title.empty() && !isChallenge // A ball picked up, or a hidden result.
                ? Texts::ScriptLocalization::Get("Feed_RoundPlayed")
                : Outside(Game::GameLocalizationExtensions::GetMatchResult(post->Title)));
        _highlightText->SetText(isChallenge ? Outside(post->Challenge.Subtitle) : "");
        // The two buttons exclude each other, since one needs a challenge and the other needs
        // none. Both can be off: a round's result on the post screen isn't in a list, so it has no
        // button for the match.
        _highlightGenericButton->SetActive(hasActions && isChallenge);
        _highlightViewMatchButton->SetActive(!isChallenge && IsInList() && PostUtils::CanViewGame(*post));
        _highlightBackgroundButton->SetInteractable(hasActions);

        // The post's own icon wins over its file. A reference is enough, as both belong to the
        // post.
        auto const& icon = post->Icon.IsValid() ? post->Icon : post->File;
        // Exactly one of the picture and the default icon is visible. Both are set each time,
        // because the former post may have left them the other way round.
        _image->GetNode()->SetActive(icon.IsValid());
        _defaultIcon->SetActive(!icon.IsValid());
        if (icon.IsValid())
            _image->SetImage(icon.Url);
    }

    void OnClick_Open()
    {
        // Decides by the same test as ShowContent, so the page matches the button shown. A
        // challenge with Id 12 leads to "/challenges/details/12", and anything else to the game.
        if (auto const& challenge = GetPost().Challenge; challenge.IsValid())
            Router::Next("/challenges/details/" + std::to_string(challenge.Id));
        else
            PostUtils::ViewGame(GetPost());
    }

    Handle<Label> _highlightMediaTitle;
    Handle<FeedTextContent> _highlightText;
    Handle<Node> _highlightViewMatchButton;
    Handle<Node> _highlightGenericButton;
    Handle<Button> _highlightBackgroundButton;
    Handle<Media::MediaCacheImage> _image;
    Handle<Node> _defaultIcon;
};

MemberTable const& SocialFeedTextElement::Members()
{
    // Empty but still needed: naming the base here brings in the common fields and handlers.
    static auto const table = MemberTable::Of<SocialFeedTextElement, SocialFeedElementBase>({});
    return table;
}

MemberTable const& SocialFeedMediaElement::Members()
{
    static auto const table = MemberTable::Of<SocialFeedMediaElement, SocialFeedElementBase>({
        Field<&SocialFeedMediaElement::_mediaElement>(),
    });
    return table;
}

MemberTable const& SocialFeedLinkElement::Members()
{
    static auto const table = MemberTable::Of<SocialFeedLinkElement, SocialFeedElementBase>({
        Field<&SocialFeedLinkElement::_title>(),
        Field<&SocialFeedLinkElement::_url>(),
        Handler<&SocialFeedLinkElement::OpenUrl>(),
    });
    return table;
}

MemberTable const& SocialFeedMediaCommentElement::Members()
{
    static auto const table = MemberTable::Of<SocialFeedMediaCommentElement, SocialFeedElementBase>({
        Field<&SocialFeedMediaCommentElement::_targetPost>(),
        Field<&SocialFeedMediaCommentElement::_targetPostPosterName>(),
        Field<&SocialFeedMediaCommentElement::_targetPostContent>(),
        Field<&SocialFeedMediaCommentElement::_image>(),
        Handler<&SocialFeedMediaCommentElement::OnClick_OpenCommentedPost>(),
    });
    return table;
}

// Each Handle of the class has its entry here, and the two lists must be kept in step when a part
// is added or removed.
MemberTable const& SocialFeedHighlightElement::Members()
{
    static auto const table = MemberTable::Of<SocialFeedHighlightElement, SocialFeedElementBase>({
        Field<&SocialFeedHighlightElement::_highlightMediaTitle>(),
        Field<&SocialFeedHighlightElement::_highlightText>(),
        Field<&SocialFeedHighlightElement::_highlightViewMatchButton>(),
        Field<&SocialFeedHighlightElement::_highlightGenericButton>(),
        Field<&SocialFeedHighlightElement::_highlightBackgroundButton>(),
        Field<&SocialFeedHighlightElement::_image>(),
        Field<&SocialFeedHighlightElement::_defaultIcon>(),
        Handler<&SocialFeedHighlightElement::OnClick_Open>(),
    });
    return table;
}

// Filled while the program's static objects are set up. AddTo asks a node for the base class, so
// it needs to know none of these types; which one it gets depends on the template.
static ComponentType const Registered[] = {
    ComponentType::Add<SocialFeedTextElement>("SocialFeedTextElement"),
    ComponentType::Add<SocialFeedMediaElement>("SocialFeedMediaElement"),
    ComponentType::Add<SocialFeedLinkElement>("SocialFeedLinkElement"),
    ComponentType::Add<SocialFeedMediaCommentElement>("SocialFeedMediaCommentElement"),
    ComponentType::Add<SocialFeedHighlightElement>("SocialFeedHighlightElement"),
};

}

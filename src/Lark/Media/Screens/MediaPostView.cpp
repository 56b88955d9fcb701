/*
 * Previews a medium, takes a caption and sends both, either through SocialAPI or as a chat
 * message. Open fills a pooled view and binds the input to a draft. Accepting runs Close, Post and
 * CreatePost, and an error travels back the same way to keep the view open. The draft's place goes
 * along with the request, and AllowClose asks by that place whether it is still being sent.
 */
#include "Lark/Media/Screens/MediaPostView.h"

#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Chat/Services/ConversationManager.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Social/Services/SocialAPI.h"
#include "Lark/Storage/Drafts.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"

namespace Lark::Media {

using namespace Stage;
using Social::PostSource;
namespace Drafts = Storage::Drafts;

std::string MediaPostView::DraftsFor(std::string const& targetId)
{
    // The closing slash keeps targets apart: "MediaMessages/4/" is not the beginning of a place
    // under "MediaMessages/42/".
    return Drafts::PlaceOf("MediaMessages/" + targetId + "/");
}

Task<> MediaPostView::DropArrived(std::string targetId)
{
    for (auto const& draft : Drafts::FindPlaces(DraftsFor(targetId))) {
        auto const messageId = Drafts::Load(draft).MadeId;
        // Without a MadeId there is no message to look up, and a draft on its way is left to the
        // sending in progress.
        if (messageId.empty() || Drafts::IsOnItsWay(draft))
            continue;
        auto const file = co_await Services::Need<Chat::ConversationManager>().GetMessageFile(targetId, messageId);
        // The conversation has a valid file for this message, so the draft is overwritten with an
        // empty one.
        if (file.Value().IsValid())
            Drafts::Save(draft, {});
    }
}

void MediaPostView::Open(PostSource source, std::string targetId, MediaData media, std::string draft)
{
    // The view is reused, so a post from its earlier use must not go on to close this one.
    _posting.Cancel();
    _source = source;
    _targetId = std::move(targetId);
    // Remembered so that AllowClose can tell when the user has moved to another route.
    _page = Shell::Router::History().GetLatestEntry().Uri;
    _media = std::move(media);
    _mediaPreview->SetTexture(_media.Texture);
    _mediaPreviewFitter->SetAspectRatio(TextureExtensions::AspectRatio(_media.Texture));
    _postingOverlay->SetActive(false);
    _playButton->SetActive(_media.Type == MediaType::Video);
    _unsent.Open(*_input, std::move(draft));
    // Starts invisible and fades in after the delay. With the default 0.3 and 0.14 seconds it is
    // fully visible 0.44 seconds after opening.
    _canvasGroup->SetAlpha(0);
    _fade = Tweens::Fade(_canvasGroup.Get(), 1, _fadeTime)->SetDelay(_fadeDelay)->SetEase(Ease::OutCubic);
}

bool MediaPostView::AllowClose() const
{
    return Shell::Router::History().GetLatestEntry().Uri != _page || Drafts::IsOnItsWay(_unsent.Place());
}

void MediaPostView::OnClick_Close() { TaskUtils::Forget(Close(/*mediaAccepted=*/false)); }
void MediaPostView::OnClick_AcceptMedia() { TaskUtils::Forget(Close(/*mediaAccepted=*/true)); }
void MediaPostView::OnClick_PlayVideo() { MediaViewBridge::OpenVideoPlayer(_media.MediaPath); }

Task<> MediaPostView::Close(bool mediaAccepted)
{
    _input->Deselect();
    if (mediaAccepted) {
        _postingOverlay->SetActive(true);
        auto const error = co_await _posting.Only(Post());
        _postingOverlay->SetActive(false);
        // The medium, the caption and the draft stay as they are, so the user can try again.
        if (error)
            co_return;
    } else {
        // Must come before the release, because OnDisable closes _unsent, from which the place is
        // read.
        Drafts::Save(_unsent.Place(), {});
    }
    // Lets go of the texture and of any temporary file, which the pooled view would otherwise hold
    // until its next use.
    _mediaPreview->SetTexture(nullptr);
    _media = {};
    PoolingSystem::Release(this);
}

Task<ErrorPtr> MediaPostView::Post()
{
    // Created before the request and awaited after it, so the two times overlap. With a minimum of
    // 1 second, an answer after 0.3 seconds keeps the overlay up for 1 second, and one after 2
    // seconds adds no wait.
    auto const shortest = TaskUtils::SafeDelay(TimeSpan::FromSeconds(_minTimePostingOverlayIsShown));
    auto const error = co_await CreatePost();
    co_await shortest;
    if (error) {
        error->DebugLog("MediaPostView::Close: ");
        Shell::PopupManager::Error(error);
        Analytics::LogError(error);
    }
    co_return error;
}

Task<ErrorPtr> MediaPostView::CreatePost()
{
    // A copy, so that dropping the texture below leaves _media whole for the preview and for
    // another attempt.
    auto media = _media;
    if (!media.MediaPath.empty())
        media.Texture = nullptr; // The file itself is sent.
    if (_source != PostSource::Chat) {
        auto const posted = co_await Social::SocialAPI::PostCreateWithMedia(
            _source, _targetId, _input->Text(), std::nullopt, media, _unsent.Place());
        co_return posted.Error();
    }
    auto const message = std::make_shared<Chat::Message>();
    message->ConversationId = _targetId;
    // Any type other than Image is sent as a video message.
    message->Type = _media.Type == MediaType::Image ? Chat::MessageTypes::Image : Chat::MessageTypes::Video;
    message->Body = _input->Text();
    auto const sent = co_await Services::Need<Chat::ConversationManager>().CreateMediaMessage(
        message, std::move(media), _unsent.Place());
    co_return sent.Error();
}

MemberTable const& MediaPostView::Members()
{
    // _fadeDelay is bound under the explicit key "_fadedelay", unlike the other fields, so
    // renaming one doesn't change the other.
    static auto const table = MemberTable::Of<MediaPostView>({
        Field<&MediaPostView::_input>(),
        Field<&MediaPostView::_postingOverlay>(),
        Field<&MediaPostView::_playButton>(),
        Field<&MediaPostView::_mediaPreview>(),
        Field<&MediaPostView::_mediaPreviewFitter>(),
        Field<&MediaPostView::_canvasGroup>(),
        Field<&MediaPostView::_minTimePostingOverlayIsShown>(),
        Field<&MediaPostView::_fadeTime>(),
        Field<&MediaPostView::_fadeDelay>("_fadedelay"),
        Handler<&MediaPostView::OnClick_Close>(),
        Handler<&MediaPostView::OnClick_AcceptMedia>(),
        Handler<&MediaPostView::OnClick_PlayVideo>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<MediaPostView>("MediaPostView");

}

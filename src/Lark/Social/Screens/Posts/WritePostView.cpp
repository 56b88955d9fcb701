/*
 * Lets the user write a post, attach a picture or video and publish it, optionally as part of an
 * action handed over by another screen. OnOpen clears what the last visit left, reads source and
 * action, and opens the draft that belongs to them. Pictures from the picker, from another screen
 * and from the draft pass through OnMediaSelected, which stores them with the draft before
 * SetMedia shows them. OnClick_Submit waits for such a load, checks and publishes, and Leave picks
 * the next screen.
 */
#include <algorithm>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Core/MainLoop.h"
#include "Core/StringExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Device/Camera.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Controls/Input/UnsentText.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Media/Model/MediaData.h"
#include "Lark/Media/Model/MediaFile.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Media/Services/MediaValidator.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Model/PostSource.h"
#include "Lark/Social/Screens/Posts/PostUtils.h"
#include "Lark/Social/Screens/Posts/PublishPost.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Storage/MemoryCache.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/LatestLoad.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Shell::PopupManager;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::Outside;
using Texts::ScriptLocalization::Get;
namespace GameManager = GameSession::GameManager;
namespace MemoryCache = Storage::MemoryCache;
namespace Drafts = Storage::Drafts;

// Writes a post with at most one photo or video, to the social feed or to that of the current round.
class WritePostView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool /*isRoutingBack*/) override { Reset(); }
    // The subtitle is built from a localized text, so it has to be set up again.
    void OnLanguageChanged() override { TaskUtils::Forget(SetupSubTitle()); }

    void Reset();
    Task<> SetupSubTitle();
    Task<> OnMediaSelected(Media::MediaData media);
    void SetMedia(Media::MediaData media);
    void OnTextChanged(std::string const& /*text*/) { UpdateSubmit(); }
    void UpdateSubmit();
    bool HasMedia() const { return _media.Type != Media::MediaType::None; }
    // False without an action, so callers may use _action freely once this is true.
    bool HasAction(char const* type) const { return _action && _action->Type == type; }
    Task<bool> CheckMedia();
    void Leave();

    Task<> OnClick_OpenMediaUploadView();
    void OnClick_RemoveMedia();
    Task<> OnClick_Submit();
    void OnClick_Back() { Router::PreviousOrDefault(); }

    Handle<Media::UserAvatar> _avatar;
    Handle<Label> _subText;
    Handle<InputField> _inputField;
    Handle<Label> _prompt;
    Handle<LayoutElement> _mediaFrame;
    Handle<Media::MediaCacheImage> _image;
    Handle<Node> _videoIcon;
    Handle<Box> _submit;

    PostSource _source = PostSource::None;
    // Empty for a plain post.
    std::optional<PostAction> _action;
    Controls::UnsentText _unsent;
    Media::MediaData _media;
    // Decided on opening, because removing the picture can drop the action that it came from.
    bool _routeToFeed = false;
    LatestLoad _targetLoad{this};
    // Also tells OnClick_Submit whether a picture is still on its way, so it isn't shared with the
    // other loads.
    LatestLoad _mediaLoad{this};
    LatestLoad _sending{this};
};

namespace {

Media::MediaData TakeHandedOverMedia()
{
    using namespace Media::MediaViewBridge;
    // The values go into MediaData by position: type, path, texture and the shared owner of a
    // temporary file, which travels with the media that uses it.
    return {MemoryCache::Consume<Media::MediaType>(FeedPostMediaTypeKey),
        MemoryCache::Consume<std::string>(FeedPostMediaPathKey),
        MemoryCache::Consume<TexturePtr>(FeedPostMediaTextureKey),
        MemoryCache::Consume<std::shared_ptr<Media::TemporaryFile const>>(FeedPostMediaOwnedKey)};
}

}

void WritePostView::OnCreate()
{
    ViewBase::OnCreate();
    _inputField->OnValueChanged.Add(this, &WritePostView::OnTextChanged);
}

void WritePostView::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    // Leaves no action or media of an earlier visit, which the lines below would otherwise take
    // for their own.
    Reset();
    // A name that isn't found gives the source with the value 0.
    _source = PostSource(NamesOf(_source).Find(context.GetParam("source"), /*ignoreCase=*/true).value_or(0));
    // An empty type means that no action was handed over, and _action stays unset after Reset.
    if (auto action = MemoryCache::Consume<PostAction>(PostUtils::PostActionKey); !action.Type.empty())
        _action = std::move(action);
    // A post to the round feed needs a current round. This leaves before a draft is opened.
    if (_source == PostSource::RoundFeed && GameManager::CurrentRoundId() == 0) {
        PopupManager::Error(Error::InvalidGame());
        Analytics::LogError(Error::InvalidGame());
        return OnClick_Back();
    }
    _prompt->SetTerm(_source == PostSource::RoundFeed ? "Feed_WriteAboutRound" : "Feed_WritePost");
    // The place of the draft follows from source and action, so both must be final by now.
    _unsent.Open(*_inputField, DraftOf(_source, _action));
    _routeToFeed = HasAction(PostActionTypes::ShareAchievement);
    _avatar->SetupForCurrentUser();
    TaskUtils::Forget(SetupSubTitle());
    if (StringExtensions::AsBool(context.GetParamOrDefault("openmedia")))
        TaskUtils::Forget(OnMediaSelected(TakeHandedOverMedia()));
    else
        _inputField->Select();
    // The picture kept with the draft comes back only if none was handed over or is loading, and
    // if the draft isn't being sent already.
    if (!_mediaLoad.IsWaiting() && !HasMedia() && !Drafts::IsOnItsWay(_unsent.Place()))
        TaskUtils::Forget(OnMediaSelected(Drafts::MediaOf(Drafts::Load(_unsent.Place()))));
}

void WritePostView::Reset()
{
    // Comes first, so that emptying the field below doesn't empty the draft.
    _unsent.Close();
    _action.reset();
    _inputField->SetText("");
    _inputField->Deselect();
    SetMedia({});
}

Task<> WritePostView::SetupSubTitle()
{
    // Hidden until the name is known, so that an earlier one doesn't show during the load.
    _subText->GetNode()->SetActive(false);
    if (!_action || HasAction(PostActionTypes::ShareAchievement))
        co_return;
    auto name = _action->CustomTarget;
    // A name that came with the action is used as it is. Only without one is the user looked up,
    // and if that yields nothing, the label stays hidden.
    if (name.empty() && _action->Target > 0) {
        auto const user = co_await _targetLoad.Only(Services::Need<Api::UserAPI>().GetByID(_action->Target));
        PopupManager::Error(user.Error());
        if (!user.HasError() && user.Value())
            name = user.Value()->FirstName();
    }
    _subText->SetText(Get("CommentingGame", "commenting on<b> {0}'s </b>game", Outside(name)));
    _subText->GetNode()->SetActive(!name.empty());
}

Task<> WritePostView::OnClick_OpenMediaUploadView()
{
    using enum Media::MediaType;
    auto const media = co_await _mediaLoad.Only(Media::MediaViewBridge::OpenMediaBottomMenuOverlay(
        Image | Video, /*canPickFromGallery=*/true, Device::CameraSide::Rear));
    co_await OnMediaSelected(media);
}

Task<> WritePostView::OnMediaSelected(Media::MediaData media)
{
    // Media that brings its texture goes straight on. Without a texture it is read from its path,
    // and without a type or path there was nothing chosen, which isn't an error.
    if (!media.Texture) {
        if (media.Type == Media::MediaType::None || media.MediaPath.empty())
            co_return;
        media.Texture = co_await _mediaLoad.Only(Media::MediaGallery::CreateFromPath(media.Type, media.MediaPath));
    }
    // A file was named but gave no picture. Returning here leaves the media shown before in place.
    if (!media.Texture) {
        PopupManager::Error(Media::MediaValidator::ExplainUnreadable(media));
        co_return;
    }
    // A texture may come without a type. Left at None, HasMedia would deny that there is a
    // picture.
    if (media.Type != Media::MediaType::Video)
        media.Type = Media::MediaType::Image;
    // True for a picture that came from the draft itself, which needn't be stored again. Two empty
    // paths would be equal as well, hence the second test below.
    bool const isKept = Drafts::MediaOf(Drafts::Load(_unsent.Place())).MediaPath == media.MediaPath;
    if (!isKept || media.MediaPath.empty()) // Where there is no room for it now, there may be when it is posted.
        (void)co_await _mediaLoad.Only(Media::AttachToDraft(_unsent.Place(), media));
    // Set after the draft has been dealt with, so a submit during that time waits for _mediaLoad
    // and then finds the media here.
    SetMedia(std::move(media));
}

void WritePostView::SetMedia(Media::MediaData media)
{
    _media = std::move(media);
    _mediaFrame->GetNode()->SetActive(HasMedia());
    if (_media.Texture) {
        constexpr float LeastHeight = 200, GreatestHeight = 1350; // About as the feed shows it.
        // A frame 1000 wide gives a height of 500 at a ratio of 2. A ratio of 0.5 would give 2000
        // and is held to 1350, and a ratio of 10 would give 100 and is raised to 200.
        auto const height = _mediaFrame->PreferredWidth() / Media::TextureExtensions::AspectRatio(_media.Texture);
        _mediaFrame->SetPreferredHeight(std::clamp(height, LeastHeight, GreatestHeight));
    }
    _image->OverrideImage(_media.Texture);
    _videoIcon->SetActive(_media.Type == Media::MediaType::Video);
    UpdateSubmit();
}

void WritePostView::OnClick_RemoveMedia()
{
    // Without its picture, a shared achievement turns into a plain post.
    if (HasAction(PostActionTypes::ShareAchievement))
        _action.reset();
    // Saves the text alone, so the picture doesn't return when the draft is opened again.
    Drafts::Save(_unsent.Place(), {.Text = _inputField->Text()});
    SetMedia({});
}

// The lower alpha is only a hint. The button still works, and OnClick_Submit tests the same
// conditions itself.
void WritePostView::UpdateSubmit() { _submit->SetAlpha(HasMedia() || !Text::IsBlank(_inputField->Text()) ? 1 : 0.7f); }

// Tells the golfer why the picture can't be posted.
Task<bool> WritePostView::CheckMedia()
{
    // The work runs off the main loop on its own copy, so _media may change meanwhile.
    auto const validation =
        MainLoop::RunInBackground([media = _media] { return Media::MediaValidator::Validate(media); });
    if (auto const error = co_await _sending.Only(validation)) {
        PopupManager::Error(error);
        co_return false;
    }
    auto const& game = GameManager::Current();
    auto const userId = SignedInUserId();
    // In a private game, only its players and its creator may post media to the round feed. Text
    // isn't held to this here, since CheckMedia runs only when there is media.
    if (_source == PostSource::RoundFeed && game->IsPrivate() && !game->HasPlayer(userId) && !game->IsCreator(userId)) {
        PopupManager::Error(Get("MediaSharingLimited"), Get("Error_Popup_PrivateGameNoMediaAllowed"));
        co_return false;
    }
    co_return true;
}

Task<> WritePostView::OnClick_Submit()
{
    // A large picture takes a moment to be read. The text must not go without it.
    bool const expectsMedia = _mediaLoad.IsWaiting();
    // Looks again on each frame, so a load that starts during the wait is waited for too.
    while (_mediaLoad.IsWaiting())
        co_await _sending.Only(MainLoop::NextFrame());
    // The picture failed to load or was given up. This had to be noted before the wait, as nothing
    // tells it afterwards.
    if (expectsMedia && !HasMedia())
        co_return;
    // With media, the text may be blank. Without, it must not be.
    bool const mayPost = HasMedia() ? co_await CheckMedia() : !Text::IsBlank(_inputField->Text());
    if (!mayPost)
        co_return;
    // Changed in a copy, so that after a failed attempt _action still says that an achievement is
    // shared.
    auto action = _action;
    if (HasAction(PostActionTypes::ShareAchievement))
        action->Type = PostActionTypes::UploadImage;
    auto const error =
        co_await _sending.Only(PublishPost(_source, _inputField->Text(), action, _media, _unsent.Place()));
    if (!error)
        Leave();
}

void WritePostView::Leave()
{
    // Drops the two latest entries, so that going back from the round's feed doesn't lead to them.
    if (HasAction(PostActionTypes::CommentToUserRound)) {
        Router::History().RemoveLatest();
        Router::History().RemoveLatest();
        Router::Next("/feed/" + std::to_string(GameManager::CurrentRoundId()));
    } else if (_routeToFeed) {
        // Nothing is kept, not even the latest entry, so the feed starts a new history.
        Router::History().Clear(/*keepLatest=*/false);
        Router::Next("/feed");
    } else {
        Router::PreviousOrDefault();
    }
}

MemberTable const& WritePostView::Members()
{
    static auto const table = MemberTable::Of<WritePostView, ViewBase>({
        Field<&WritePostView::_avatar>(),
        Field<&WritePostView::_subText>(),
        Field<&WritePostView::_inputField>(),
        Field<&WritePostView::_prompt>(),
        Field<&WritePostView::_mediaFrame>(),
        Field<&WritePostView::_image>(),
        Field<&WritePostView::_videoIcon>(),
        Field<&WritePostView::_submit>(),
        Handler<&WritePostView::OnClick_OpenMediaUploadView>(),
        Handler<&WritePostView::OnClick_RemoveMedia>(),
        Handler<&WritePostView::OnClick_Submit>(),
        Handler<&WritePostView::OnClick_Back>(),
    });
    return table;
}

// Initialising this constant at start-up is what adds the view under its name.
static auto const Registered = ComponentType::Add<WritePostView>("WritePostView");

}

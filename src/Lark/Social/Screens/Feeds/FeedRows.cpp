#include "Lark/Social/Screens/Feeds/FeedRows.h"

#include <algorithm>

#include "Core/EnumNames.h"
#include "Core/Error.h"
#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Device/Camera.h"
#include "Lark/Base/Services.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/Display/ColorManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;
using Shell::ColorManager;
using Shell::Router;
namespace GameManager = GameSession::GameManager;

void WriteFeedPostElement::Setup(PostSource source)
{
    _source = source;
    _avatar->SetupForCurrentUser();
}

void WriteFeedPostElement::SetInteractable(bool isInteractable)
{
    _createPostButton->SetInteractable(isInteractable);
    _createPostText->SetColor(ColorManager::GetColor(isInteractable ? "CV_TEXT_DARK_GRAY" : "MATCHPLAY_ALL_SQUARE"));
}

void WriteFeedPostElement::OnEnable()
{
    if (auto const user = Services::Get<Shell::CurrentUser>())
        _userRefresh = user->OnRefresh.Add([this](auto const&) { _avatar->SetupForCurrentUser(); });
}

void WriteFeedPostElement::OnClick_OpenWritePostView(bool openMedia)
{
    using enum Media::MediaType;
    if (openMedia) {
        TaskUtils::Forget(Media::MediaViewBridge::OpenWritePostViewWithMedia(
            _source, Image | Video, /*canPickFromGallery=*/true, Device::CameraSide::Rear));
    } else {
        Router::Next("/writepost/" + EnumText(_source) + "/False");
    }
}

void UploadIndicator::Setup(std::shared_ptr<Media::MediaUploader> const& uploader)
{
    _uploader = uploader;
    _events.Clear();
    if (uploader) {
        _events += uploader->OnUploadProgressed.Add([this] { Redraw(); });
        _events += uploader->OnError.Add([this](ErrorPtr const&) { Redraw(); });
    }
    Redraw();
}

void UploadIndicator::Redraw()
{
    auto const uploader = _uploader.lock();
    bool const hasFailed = !uploader || uploader->Error();
    auto const progress = hasFailed ? 0 : std::clamp(uploader->UploadProgress(), 0.f, 1.f);
    _progressText->SetText(Format::Text("{0:N0}%", progress * 100));
    _progressBar->SetValue(progress);
    _failedState->SetActive(hasFailed);
    _uploadingState->SetActive(!hasFailed && progress < 1);
    _processingState->SetActive(!hasFailed && progress >= 1);
}

void UploadIndicator::OnClick_Cancel()
{
    if (auto const uploader = _uploader.lock())
        uploader->Cancel();
}

void UploadIndicator::OnClick_Retry()
{
    if (auto const uploader = _uploader.lock())
        TaskUtils::Forget(uploader->Upload());
    Redraw();
}

void GameFeedEmptyElement::OnEnable()
{
    bool const isSpectating = Services::Get<GameSession::GameService>() && GameManager::IsSpectating();
    _ownVersion->SetActive(!isSpectating);
    _spectateVersion->SetActive(isSpectating);
}

void GameFeedEmptyElement::OnClick_Action() { Router::Next("/writepost/" + EnumText(PostSource::RoundFeed)); }

MemberTable const& WriteFeedPostElement::Members()
{
    static auto const table = MemberTable::Of<WriteFeedPostElement>({
        Field<&WriteFeedPostElement::_avatar>(),
        Field<&WriteFeedPostElement::_createPostButton>(),
        Field<&WriteFeedPostElement::_createPostText>(),
        Handler<&WriteFeedPostElement::OnClick_OpenWritePostView>(),
    });
    return table;
}

MemberTable const& UploadIndicator::Members()
{
    static auto const table = MemberTable::Of<UploadIndicator>({
        Field<&UploadIndicator::_progressText>(),
        Field<&UploadIndicator::_progressBar>(),
        Field<&UploadIndicator::_uploadingState>(),
        Field<&UploadIndicator::_processingState>(),
        Field<&UploadIndicator::_failedState>(),
        Handler<&UploadIndicator::OnClick_Cancel>(),
        Handler<&UploadIndicator::OnClick_Retry>(),
    });
    return table;
}

MemberTable const& GameFeedEmptyElement::Members()
{
    static auto const table = MemberTable::Of<GameFeedEmptyElement>({
        Field<&GameFeedEmptyElement::_ownVersion>(),
        Field<&GameFeedEmptyElement::_spectateVersion>(),
        Handler<&GameFeedEmptyElement::OnClick_Action>(),
    });
    return table;
}

static ComponentType const Registered[] = {
    ComponentType::Add<WriteFeedPostElement>("WriteFeedPostElement"),
    ComponentType::Add<UploadIndicator>("UploadIndicator"),
    ComponentType::Add<GameFeedEmptyElement>("GameFeedEmptyElement"),
};

}

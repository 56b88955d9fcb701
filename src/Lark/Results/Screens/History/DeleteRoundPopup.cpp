/*
 * Opens an overlay that plays a video again and again, until the close button gives the popup back
 * to the pool.
 */
#include "Lark/Results/Screens/History/DeleteRoundPopup.h"

#include "Lark/Media/Screens/Video/VideoPlayer.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Resources.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

void DeleteRoundPopup::Open()
{
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<DeleteRoundPopup>("UI/Overlays/DeleteRoundInfoPopup", /*ignoreStatusBarAndSafeArea=*/true)
        ->Play();
}

void DeleteRoundPopup::OnCreate()
{
    // An end without an error starts the video again, which makes the loop. After an error it
    // stays stopped, since a video that can't play would otherwise be started over and over.
    _ended = _video->OnEnded.Add([this](ErrorPtr const& error) {
        if (!error)
            Play();
    });
}

void DeleteRoundPopup::Play() { _video->Play(Stage::Resources::Find("videos/DeleteRoundInfo.mp4")); }

void DeleteRoundPopup::OnClick_Close() { Stage::PoolingSystem::Release(this); }

MemberTable const& DeleteRoundPopup::Members()
{
    static auto const table = MemberTable::Of<DeleteRoundPopup>({
        Field<&DeleteRoundPopup::_video>(),
        Handler<&DeleteRoundPopup::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<DeleteRoundPopup>("DeleteRoundPopup");

}

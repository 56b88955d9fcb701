#include "Lark/Results/Screens/AfterRound/RoundSummarySponsorOverlay.h"

#include "Core/IOUtils.h"
#include "Core/MotionJpeg.h"
#include "Core/TaskUtils.h"
#include "Lark/Analytics/Analytics.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Tween.h"

#include <algorithm>

namespace Lark::Results {

using namespace Stage;

Task<> RoundSummarySponsorOverlay::Run(std::string filePath)
{
    Analytics::Log("RoundSummarySponsorOverlay_Run");
    GetNode()->SetActive(true);
    _group->SetAlpha(1);
    _screen->GetNode()->SetActive(false);

    auto const file = co_await _playing.Only(IOUtils::FileReadAsync(filePath));
    auto left = TimeSpan::FromSeconds(_animationDuration);
    for (auto const& frame : MotionJpeg::Read(file.value_or(""))) {
        auto const picture = Texture::Decode(frame.Picture);
        if (!picture || left <= TimeSpan())
            break;
        _screen->SetTexture(picture);
        _screen->GetNode()->SetActive(true);
        _fitter->SetAspectRatio(float(picture->Width()) / float(picture->Height()));
        auto const time = std::min(left, TimeSpan::FromMilliseconds(std::max(frame.Milliseconds, 16)));
        left -= time;
        co_await _playing.Also(TaskUtils::SafeDelay(time));
    }

    if (_screen->GetNode()->IsSelfActive()) {
        Tweens::Fade(_group.Get(), 0, _fadeDuration)->SetDelay(_freezeDuration)->SetEase(Ease::InOutSine);
        co_await _playing.Also(TaskUtils::SafeDelay(TimeSpan::FromSeconds(_freezeDuration + _fadeDuration)));
    } else {
        Analytics::LogError(Error::MediaVideoError()
                ->SetSource("RoundSummarySponsorOverlay")
                ->SetMessage("Error during intro video handling: unreadable file"));
    }
    Stop();
}

void RoundSummarySponsorOverlay::Stop()
{
    _screen->SetTexture(nullptr);
    GetNode()->SetActive(false);
    _playing.Cancel();
}

bool RoundSummarySponsorOverlay::IsComplete() const { return !GetNode()->IsSelfActive(); }

MemberTable const& RoundSummarySponsorOverlay::Members()
{
    static auto const table = MemberTable::Of<RoundSummarySponsorOverlay>({
        Field<&RoundSummarySponsorOverlay::_group>(),
        Field<&RoundSummarySponsorOverlay::_screen>(),
        Field<&RoundSummarySponsorOverlay::_fitter>(),
        Field<&RoundSummarySponsorOverlay::_animationDuration>(),
        Field<&RoundSummarySponsorOverlay::_freezeDuration>(),
        Field<&RoundSummarySponsorOverlay::_fadeDuration>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundSummarySponsorOverlay>("RoundSummarySponsorOverlay");

}

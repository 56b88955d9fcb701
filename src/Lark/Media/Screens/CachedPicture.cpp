/*
 * Looks for a missing picture when the canvas opens and when the application regains focus, in
 * both cases twice with a pause between.
 */
#include "Lark/Media/Screens/CachedPicture.h"

#include "Core/TaskUtils.h"
#include "Lark/Base/Services.h"
#include "Lark/Shell/FocusManager.h"

namespace Lark::Media {

void CachedPicture::OnCanvasOpen() { TaskUtils::Forget(BruteForceTryRetry()); }

void CachedPicture::OnEnable()
{
    if (auto const focus = Services::Get<Shell::FocusManager>())
        _focus = focus->OnFocus.Add([this](bool hasFocus) {
            if (hasFocus)
                TaskUtils::Forget(BruteForceTryRetry());
        });
}

Task<> CachedPicture::BruteForceTryRetry()
{
    TryRetry();
    co_await TaskUtils::SafeDelay(1);
    // Catches a picture that another element was still loading at the first try.
    TryRetry();
}

}

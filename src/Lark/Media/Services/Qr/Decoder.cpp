/*
 * Polls a source for pictures and has ZXing read them until one shows a code. Run does the waiting
 * and the callback, Decode the work on another thread. A picture without a code and one that makes
 * ZXing throw both give no text, so the loop goes on with the next.
 */
#include "Lark/Media/Services/Qr/Decoder.h"

#define ZX_USE_UTF8
#include <ZXing/ReadBarcode.h>

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"

namespace Lark::Media::Qr {

void Decoder::Start()
{
    if (!_decoding.IsWaiting())
        TaskUtils::Forget(Run());
}

Task<> Decoder::Run()
{
    constexpr int Interval = 100; // Milliseconds.
    std::optional<std::string> text;
    while (!text) {
        co_await _decoding.Also(TaskUtils::SafeDelay(Interval));
        // The lambda holds its own reference, so the picture survives when the source moves on to
        // another.
        if (auto const snapshot = _source.Texture())
            text = co_await _decoding.Also(MainLoop::RunInBackground([snapshot] { return Decode(*snapshot); }));
    }
    _callback(*text);
}

std::optional<std::string> Decoder::Decode(Stage::Texture const& snapshot)
{
    if (snapshot.Pixels().empty())
        return std::nullopt;
    try {
        ZXing::ImageView const image(reinterpret_cast<uint8_t const*>(snapshot.Pixels().data()), snapshot.Width(),
            snapshot.Height(), ZXing::ImageFormat::RGBX);
        auto const code = ZXing::ReadBarcode(image, ZXing::DecodeHints().setTryRotate(false).setTryHarder(false));
        return code.isValid() ? std::optional(code.text()) : std::nullopt;
    } catch (std::exception const& error) {
        Log::Error(std::string("Decode encountered an error: ") + error.what());
        return std::nullopt;
    }
}

}

/*
 * Turns a text into a texture by way of ZXing's bit matrix, one pixel for each bit.
 */
#include "Lark/Media/Services/Qr/Encoder.h"

#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>

namespace Lark::Media::Qr::Encoder {

Stage::TexturePtr EncodeToTexture(std::string const& text, int width, int height, int margin)
{
    constexpr uint32_t Black = 0xff000000;
    constexpr uint32_t White = 0xffffffff;
    std::vector<uint32_t> pixels;
    if (text.empty()) {
        // New elements are zero, which is a transparent pixel.
        pixels.resize(std::size_t(width) * std::size_t(height));
    } else {
        auto const code =
            ZXing::MultiFormatWriter(ZXing::BarcodeFormat::QRCode).setMargin(margin).encode(text, width, height);
        // The matrix can be larger than asked for, and the texture's size has to match the pixels.
        width = code.width();
        height = code.height();
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x)
                pixels.push_back(code.get(x, y) ? Black : White);
        }
    }
    auto const texture = std::make_shared<Stage::Texture>(width, height, std::move(pixels), /*isReadable=*/true);
    // Keeps the modules' edges sharp when the picture is scaled.
    texture->Filter = Stage::TextureFilter::Point;
    return texture;
}

}

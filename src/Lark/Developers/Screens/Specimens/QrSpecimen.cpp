// Examples of sources for a Qr::Decoder other than the camera: resources/UI/Developers/SpecimenQr.xml.

#include <memory>
#include <string>

#include "Core/Log.h"
#include "Lark/Media/Services/Qr/Decoder.h"
#include "Lark/Media/Services/Qr/Encoder.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Developers {

using namespace Stage;
namespace Qr = Media::Qr;

namespace {

// The picture of an Image.
class EditorImageSource final : public Component, public Qr::ISource {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<EditorImageSource>({Field<&EditorImageSource::_image>()});
        return table;
    }

    // Looks the sprite up at each call, so a picture changed later is picked up. Without a sprite
    // the result is null.
    TexturePtr Texture() const override
    {
        auto const& sprite = _image->GetSprite();
        return sprite ? sprite->Texture : nullptr;
    }

private:
    Handle<Image> _image;
};

// A text as a code, which it also shows.
class EncodeSource final : public Component, public Qr::ISource {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<EncodeSource>({
            Field<&EncodeSource::_image>(),
            Field<&EncodeSource::_textToEncode>(),
            Handler<&EncodeSource::Encode>(),
        });
        return table;
    }

    // Hands out the very texture on display, so what is decoded is what can be seen.
    TexturePtr Texture() const override { return _image->GetTexture(); }

private:
    // Encodes the initial text at creation, so that the image has its code before decoding is
    // started by hand.
    void OnCreate() override { Encode(_textToEncode); }

    // Also listed in Members as a handler, so the code can be replaced with another text at run
    // time. The new texture takes the place of the old one on the image, and Texture returns it
    // from then on.
    void Encode(std::string text)
    {
        constexpr int Size = 256;
        // Square, 256 by 256, with no margin: the code reaches the edge of the texture, and a
        // quiet zone has to come from the page around it.
        _image->SetTexture(Qr::Encoder::EncodeToTexture(text, Size, Size, /*margin=*/0));
    }

    Handle<RawImage> _image;
    std::string _textToEncode = "Text to encode";
};

// Reads the first code of the source on a node, and shows its text.
class SourceDecoder final : public Component {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SourceDecoder>({
            Field<&SourceDecoder::_source>(),
            Field<&SourceDecoder::_result>(),
            Handler<&SourceDecoder::StartDecoding>(),
        });
        return table;
    }

private:
    // Drops the decoder when the node is disabled, since its callback writes to _result through
    // this. Decoding does not resume on enabling; StartDecoding has to be called again.
    void OnDisable() override { _decoder.reset(); }

    void StartDecoding()
    {
        // The lookup is by interface, so either source above will do, and the decoder needs to
        // know neither. A node without one is logged and leaves an earlier decoder in place.
        auto const source = _source->GetComponent<Qr::ISource>();
        if (!source)
            return Log::Error("SourceDecoder::StartDecoding: Failed, invalid source");
        // A repeated start replaces the earlier decoder; the new one is built before the old one
        // is destroyed. It takes the source by reference to the component, not as a texture.
        _decoder = std::make_unique<Qr::Decoder>(*source, [this](std::string const& text) {
            Log::Info("SourceDecoder::OnCodeDecoded: " + text);
            _result->SetText(text);
        });
        _decoder->Start();
    }

    Handle<Node> _source;
    Handle<Label> _result;
    std::unique_ptr<Qr::Decoder> _decoder;
};

ComponentType const Registered[] = {
    ComponentType::Add<EditorImageSource>("EditorImageSource"),
    ComponentType::Add<EncodeSource>("EncodeSource"),
    ComponentType::Add<SourceDecoder>("SourceDecoder"),
};

}

}

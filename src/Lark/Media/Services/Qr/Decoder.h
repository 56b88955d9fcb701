#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Core/Handle.h"
#include "Core/Latest.h"
#include "Core/Task.h"
#include "Lark/Media/Services/Qr/ISource.h"

namespace Lark::Media::Qr {

// Watches a source and reports the first code that it sees. It looks ten times a second, on a worker.
class Decoder final : public Trackable {
public:
    using QrCodeDecoded = std::function<void(std::string const& text)>;

    // The callback comes on the UI thread, once for each Start.
    Decoder(ISource const& source, QrCodeDecoded callback) : _source(source), _callback(std::move(callback)) {}

    void Start(); // Nothing while it runs.
    void StopDecoding() { _decoding.Cancel(); }

    static std::optional<std::string> Decode(Stage::Texture const& snapshot); // On any thread.

private:
    Task<> Run();

    ISource const& _source;
    QrCodeDecoded _callback;
    Latest _decoding;
};

}

#pragma once

#include <cstdint>
#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// Reads MP4, QuickTime, Matroska and WebM files. Everything here is slow and belongs on a worker. The codecs are in a
// module of their own, which the first call loads: linked, they would slow down every start.
namespace Lark::Video {

constexpr int SampleRate = 48000;
constexpr int Channels = 2;

struct Frame {
    int Width = 0; // Upright, as it is to be shown.
    int Height = 0;
    std::vector<uint32_t> Pixels; // R, G, B, A; the first row is the top one.
    double Time = 0; // Seconds from the beginning at which it appears.
    std::vector<float> Sound; // Continues that of the last frame, and reaches a little beyond this one. Interleaved.
};

struct Options {
    int LongSide = 1920; // Larger pictures are shrunk to this.
    double From = 0; // Seconds.
    bool WithSound = true;
};

// For one thread at a time.
class __attribute__((visibility("default"))) Decoder {
public:
    // Null when it isn't a video that can be played. Nothing but the stream is ever read, whatever the file refers to.
    static std::unique_ptr<Decoder> Open(std::shared_ptr<std::istream> file, Options const& options = {});
    static std::unique_ptr<Decoder> Open(std::string const& path, Options const& options = {});

    virtual ~Decoder() = default;

    virtual double Duration() const = 0; // Seconds; 0 when the file doesn't say.

    // The next frame. A player that is late passes its time, and frames that are over by then are skipped. None at the
    // end, and where a damaged file can't be read on.
    virtual std::optional<Frame> Next(double now = 0) = 0;
    virtual bool HasFailed() const = 0; // The file ends before its time.

    virtual std::string ToJpeg(Frame const& frame) const = 0; // Empty on failure.
};

}

#pragma once

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include <istream>
#include <memory>

namespace Lark::Video {

// The codec libraries free most of their objects through a pointer to the pointer.
template<auto Free>
struct Freeing {
    void operator()(auto* object) const { Free(&object); }
};
template<typename T, auto Free>
using Owned = std::unique_ptr<T, Freeing<Free>>;

using OwnedFrame = Owned<AVFrame, av_frame_free>;
using OwnedPacket = Owned<AVPacket, av_packet_free>;
using OwnedCodec = Owned<AVCodecContext, avcodec_free_context>;

// The pictures or the sound of a file. Each track reads the file by itself, so neither has to wait for the other's data.
class Track {
public:
    // Null when the file has no such track, or none that can be decoded.
    static std::unique_ptr<Track> Open(std::shared_ptr<std::istream> file, AVMediaType type);

    void Seek(double seconds); // To the key frame before it.
    OwnedFrame Next(); // Null at the end. Damaged packets are skipped.

    double TimeOf(AVFrame const& frame) const;
    double Duration() const;
    bool IsCutShort() const;
    int QuarterTurns() const; // Clockwise, to be upright.

private:
    static void FreeInput(AVIOContext** input);
    static int ReadFile(void* track, uint8_t* buffer, int size);
    static int64_t SeekFile(void* track, int64_t offset, int whence);

    bool OpenFile();
    bool OpenCodec(AVMediaType type);
    void Feed();
    double Start() const;

    std::shared_ptr<std::istream> _file;
    int64_t _size = 0;
    int64_t _position = 0;
    Owned<AVIOContext, FreeInput> _input;
    Owned<AVFormatContext, avformat_close_input> _format;
    OwnedCodec _codec;
    AVStream* _stream = nullptr;
    bool _isAtEnd = false;
    bool _hasReadFailed = false;
};

}

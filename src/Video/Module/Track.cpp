/*
 * Decodes one stream of a media file, read through a std::istream. Open sets up the input before
 * the codec, because the stream is chosen from the opened format. Next asks the codec for a frame
 * and lets Feed supply packets until one comes out or the file ends. Tracks that take turns on one
 * thread can share an istream, as each keeps its own position and seeks before every read. Times
 * are in seconds from the stream's own start.
 */
#include "Video/Module/Track.h"

extern "C" {
#include <libavutil/display.h>
}

#include <algorithm>
#include <cmath>

namespace Lark::Video {

namespace {

constexpr int BufferSize = 64 * 1024;
// 3840 x 2160 has 8294400 pixels and passes; 8192 x 4320 has 35389440 and is refused by the
// decoder.
constexpr int64_t MaxPixels = 4096 * 4096;

// Videos come from strangers. These lists keep playlists and rarely used decoders away from them.
constexpr char Formats[] = "mov,matroska";
constexpr char Codecs[] = "h264,hevc,vp8,vp9,mpeg4,mjpeg,aac,mp3,mp3float,opus,vorbis,pcm_s16le";

int RefuseOtherFiles(AVFormatContext*, AVIOContext**, char const*, int, AVDictionary**) { return AVERROR(EPERM); }

}

std::unique_ptr<Track> Track::Open(std::shared_ptr<std::istream> file, AVMediaType type)
{
    auto track = std::make_unique<Track>();
    // A track opened earlier may have left the stream at its end with flags set, which would make
    // the seek fail.
    file->clear();
    track->_size = file->seekg(0, std::ios::end).tellg();
    track->_file = std::move(file);
    return track->OpenFile() && track->OpenCodec(type) ? std::move(track) : nullptr;
}

bool Track::OpenFile()
{
    auto const buffer = static_cast<uint8_t*>(av_malloc(BufferSize));
    _input.reset(avio_alloc_context(buffer, BufferSize, /*write_flag=*/0, this, ReadFile, nullptr, SeekFile));

    auto format = avformat_alloc_context();
    // With its input already set, the library reads through the callbacks and opens nothing by
    // name, hence the empty one below.
    format->pb = _input.get();
    format->io_open = RefuseOtherFiles;
    // The context frees its lists when it is closed, so it needs copies from the library's
    // allocator.
    format->format_whitelist = av_strdup(Formats);
    format->codec_whitelist = av_strdup(Codecs);
    if (avformat_open_input(&format, "", nullptr, nullptr) < 0)
        return false; // It has freed the context.
    // _format is declared after _input and so destroyed before it, while the input it reads from
    // still exists.
    _format.reset(format);
    return true;
}

bool Track::OpenCodec(AVMediaType type)
{
    // The headers of these formats say all that a decoder needs, so no packet is read on trial.
    for (unsigned i = 0; i < _format->nb_streams; ++i) {
        auto const stream = _format->streams[i];
        // Cover art is stored as a video stream of a single picture, and would otherwise pass for
        // the video. The first real stream of the type wins, and the demuxer may skip the packets
        // of all others.
        bool const isCover = stream->disposition & AV_DISPOSITION_ATTACHED_PIC;
        if (!_stream && stream->codecpar->codec_type == type && !isCover)
            _stream = stream;
        else
            stream->discard = AVDISCARD_ALL;
    }
    auto const codec = _stream ? avcodec_find_decoder(_stream->codecpar->codec_id) : nullptr;
    if (!codec)
        return false;

    _codec.reset(avcodec_alloc_context3(codec));
    _codec->codec_whitelist = av_strdup(Codecs);
    _codec->max_pixels = MaxPixels;
    _codec->pkt_timebase = _stream->time_base;
    _codec->thread_count = 2;
    return avcodec_parameters_to_context(_codec.get(), _stream->codecpar) >= 0
        && avcodec_open2(_codec.get(), codec, nullptr) >= 0;
}

// Belongs before the first Next, as frames already in the decoder aren't flushed. Streams needn't
// start at 0: with a start of 1.5, seeking to 10 means 11.5, which is 1035000 in units of 1/90000.
void Track::Seek(double seconds)
{
    auto const time = av_rescale_q(int64_t((Start() + seconds) * AV_TIME_BASE), {1, AV_TIME_BASE}, _stream->time_base);
    av_seek_frame(_format.get(), _stream->index, time, AVSEEK_FLAG_BACKWARD);
}

OwnedFrame Track::Next()
{
    OwnedFrame frame(av_frame_alloc());
    // A negative result means that the codec wants more data or couldn't decode some. Either way
    // the next packet follows, and after the end the frames still held come out before null.
    while (avcodec_receive_frame(_codec.get(), frame.get()) < 0) {
        if (_isAtEnd)
            return nullptr;
        Feed();
    }
    return frame;
}

void Track::Feed()
{
    OwnedPacket const packet(av_packet_alloc());
    if (auto const error = av_read_frame(_format.get(), packet.get()); error < 0) {
        _isAtEnd = true;
        // Any error ends the track, but only one other than a regular end marks the file as cut
        // short.
        _hasReadFailed = error != AVERROR_EOF;
        avcodec_send_packet(_codec.get(), nullptr); // Asks for the frames that it still holds.
    } else if (packet->stream_index == _stream->index) {
        avcodec_send_packet(_codec.get(), packet.get());
    }
}

bool Track::IsCutShort() const
{
    // The index gives the place of the last packet before reading gets there. One at 900 with 200
    // bytes reaches 1100, beyond a file of 1000. An empty index gives null and proves nothing.
    auto const last = avformat_index_get_entry(_stream, avformat_index_get_entries_count(_stream) - 1);
    return _hasReadFailed || (last && last->pos + last->size > _size);
}

double Track::Start() const
{
    return _stream->start_time == AV_NOPTS_VALUE ? 0 : double(_stream->start_time) * av_q2d(_stream->time_base);
}

double Track::TimeOf(AVFrame const& frame) const
{
    auto const time = frame.best_effort_timestamp;
    // Frames from before the stream's start, or without a time, count as 0.
    return time == AV_NOPTS_VALUE ? 0 : std::max(0.0, double(time) * av_q2d(_stream->time_base) - Start());
}

double Track::Duration() const
{
    // Some files state a duration only for the whole and not for the stream, so that one comes
    // second. It is in microseconds.
    if (_stream->duration > 0)
        return double(_stream->duration) * av_q2d(_stream->time_base);
    return _format->duration > 0 ? double(_format->duration) / AV_TIME_BASE : 0;
}

int Track::QuarterTurns() const
{
    size_t size = 0;
    auto const matrix = av_stream_get_side_data(_stream, AV_PKT_DATA_DISPLAYMATRIX, &size);
    if (!matrix || size < 9 * sizeof(int32_t))
        return 0;
    // The library reports counterclockwise degrees, so the sign is turned. Its -90 becomes one
    // turn; its 90 becomes -1, and adding 4 before the remainder makes that 3. A matrix that can't
    // be inverted gives no finite angle and counts as upright.
    auto const degrees = -av_display_rotation_get(reinterpret_cast<int32_t const*>(matrix));
    return std::isfinite(degrees) ? int(std::lround(degrees / 90) + 4) % 4 : 0;
}

void Track::FreeInput(AVIOContext** input)
{
    // The library may have replaced the buffer from OpenFile, so the current one is freed. Freeing
    // the context doesn't include it.
    av_freep(&(*input)->buffer);
    avio_context_free(input);
}

int Track::ReadFile(void* track, uint8_t* buffer, int size)
{
    auto& self = *static_cast<Track*>(track);
    // Clears the end flag of an earlier short read, then seeks, because the other track may have
    // moved the stream. A short read still returns its bytes; only an empty one reports the end.
    self._file->clear();
    auto const count = self._file->seekg(self._position).read(reinterpret_cast<char*>(buffer), size).gcount();
    self._position += count;
    return count > 0 ? int(count) : AVERROR_EOF;
}

int64_t Track::SeekFile(void* track, int64_t offset, int whence)
{
    auto& self = *static_cast<Track*>(track);
    // The library asks for the size through this value instead of seeking. It turns relative seeks
    // into absolute ones itself, so no others are accepted. A position beyond the end is stored,
    // and the next read finds nothing there.
    if (whence == AVSEEK_SIZE)
        return self._size;
    if (whence != SEEK_SET || offset < 0)
        return AVERROR(EINVAL);
    return self._position = offset;
}

}

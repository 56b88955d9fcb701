/*
 * Joins the pictures and the sound of two tracks into upright frames of limited size, and packs
 * single frames as JPEG. LarkOpenVideo opens the tracks and builds the decoder, which reads one
 * picture ahead at once. Next takes that picture, reads the one after it, scales and turns the
 * picture, and adds sound until shortly after the following one appears. The picture read ahead,
 * the scaler, the resampler and the sound time carry over from call to call, so calls must not
 * overlap.
 */
#include "Video/Module/Entry.h"
#include "Video/Module/Track.h"

extern "C" {
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cmath>
#include <mutex>
#include <utility>

namespace Lark::Video {

namespace {

constexpr double SoundLead = 0.5; // Seconds, so that the speaker doesn't run dry while a picture is decoded.
constexpr double MaxSoundPerFrame = 30; // Seconds. Bounds the memory that a file with absurd times can claim.

using Scaler = std::unique_ptr<SwsContext, decltype(&sws_freeContext)>;

// Null when no buffer can be had. The library chooses the row length, which may exceed the visible
// pixels, so rows have to be walked by linesize.
OwnedFrame MakePicture(int width, int height, AVPixelFormat format)
{
    OwnedFrame picture(av_frame_alloc());
    picture->width = width;
    picture->height = height;
    picture->format = format;
    return av_frame_get_buffer(picture.get(), 0) < 0 ? nullptr : std::move(picture);
}

// Copies the picture clockwise by quarterTurns into tightly packed rows. The number picks an entry
// of walks, so it must be from 0 to 3, as Track::QuarterTurns returns it.
Frame Turn(AVFrame const& rgba, int quarterTurns)
{
    int const width = rgba.width;
    int const height = rgba.height;
    bool const isSideways = quarterTurns % 2 == 1;
    Frame frame{isSideways ? height : width, isSideways ? width : height};
    frame.Pixels.resize(size_t(width) * size_t(height));

    // Where the first pixel goes, and how far a step to the right and a step down lead from there.
    struct Walk {
        int First, Right, Down;
    };
    // One turn of a picture 2 wide and 3 high gives First 2, Right 3 and Down -1 in a target 3
    // wide. The upper left pixel lands at 2, the upper right corner, and its right neighbour at 5,
    // the lower right corner.
    Walk const walks[] = {
        {0, 1, width}, {height - 1, height, -1}, {width * height - 1, -1, -width}, {(width - 1) * height, -height, 1}};
    auto const walk = walks[quarterTurns];
    auto const target = frame.Pixels.data();
    for (int y = 0; y < height; ++y) {
        auto const row = reinterpret_cast<uint32_t const*>(rgba.data[0] + ptrdiff_t(y) * rgba.linesize[0]);
        for (int x = 0; x < width; ++x)
            target[walk.First + x * walk.Right + y * walk.Down] = row[x];
    }
    return frame;
}

class FileDecoder final : public Decoder {
public:
    FileDecoder(std::unique_ptr<Track> pictures, std::unique_ptr<Track> sound, Options const& options)
        : _pictures(std::move(pictures)), _sound(std::move(sound)), _options(options), _soundTime(options.From)
    {
        // Both tracks must seek before the first picture is read ahead, or that one would come
        // from the beginning of the file.
        if (options.From > 0) {
            _pictures->Seek(options.From);
            if (_sound)
                _sound->Seek(options.From);
        }
        _upcoming = _pictures->Next();
    }

    bool HasPicture() const { return _upcoming != nullptr; }
    double Duration() const override { return _pictures->Duration(); }
    bool HasFailed() const override { return _hasFailed || _pictures->IsCutShort(); }

    std::optional<Frame> Next(double now) override
    {
        if (!_upcoming)
            return std::nullopt;
        OwnedFrame picture;
        // Stops at the last picture that has begun by now. With pictures at 1.00, 1.04, 1.08 and
        // 1.12 and now at 1.10, it drops two and keeps 1.08. The start time counts as well,
        // because a seek lands on an earlier key frame. The final picture is kept however late it
        // is, since nothing follows it.
        do
            picture = std::exchange(_upcoming, _pictures->Next());
        while (_upcoming && _pictures->TimeOf(*_upcoming) <= std::max(now, _options.From));

        auto frame = Convert(*picture);
        _hasFailed = !frame;
        if (!frame)
            return std::nullopt;
        frame->Time = _pictures->TimeOf(*picture);
        // If the next picture appears at 2.04, sound is read up to 2.54. After the last picture
        // the duration takes the place of that time.
        ReadSound((_upcoming ? _pictures->TimeOf(*_upcoming) : Duration()) + SoundLead, frame->Sound);
        return frame;
    }

    std::string ToJpeg(Frame const& frame) const override;

private:
    std::optional<Frame> Convert(AVFrame const& picture);
    void ReadSound(double until, std::vector<float>& sound);
    bool Resample(AVFrame const& samples, std::vector<float>& sound);

    std::unique_ptr<Track> _pictures;
    std::unique_ptr<Track> _sound; // Null without sound, and after its end.
    Options _options;
    OwnedFrame _upcoming; // One is read ahead, to know how long the one before it shows.
    Scaler _scaler{nullptr, sws_freeContext};
    Owned<SwrContext, swr_free> _resampler{swr_alloc()};
    double _soundTime; // Up to where sound has been handed out.
    bool _hasFailed = false;
};

std::optional<Frame> FileDecoder::Convert(AVFrame const& picture)
{
    // Pixels needn't be square: 1440 x 1080 with a pixel shape of 4:3 is shown 1920 wide. The
    // width is stretched before the scale is chosen, so that LongSide limits what is seen. The
    // scale never exceeds 1, and a very thin picture keeps at least one pixel each way.
    auto const pixelShape = picture.sample_aspect_ratio.num > 0 ? av_q2d(picture.sample_aspect_ratio) : 1;
    double const width = picture.width * pixelShape;
    double const scale = std::min(1.0, _options.LongSide / std::max(width, double(picture.height)));
    auto const scaled = [&](double length) { return std::max(1, int(std::lround(length * scale))); };
    auto const rgba = MakePicture(scaled(width), scaled(picture.height), AV_PIX_FMT_RGB0);
    if (!rgba)
        return std::nullopt;

    // The call takes over the old scaler and either returns it or frees it and makes another, as
    // when the picture size changes midway. It has to be released first, or it could be freed
    // twice.
    _scaler.reset(sws_getCachedContext(_scaler.release(), picture.width, picture.height, AVPixelFormat(picture.format),
        rgba->width, rgba->height, AV_PIX_FMT_RGB0, SWS_BILINEAR, nullptr, nullptr, nullptr));
    if (!_scaler)
        return std::nullopt;
    // Without these details the scaler would assume a default colour matrix and range, and tint or
    // flatten some videos. Zero brightness and a contrast and saturation of 1.0, in 16.16 fixed
    // point, change nothing else.
    auto const colours = sws_getCoefficients(picture.colorspace);
    constexpr int One = 1 << 16;
    sws_setColorspaceDetails(_scaler.get(), colours, picture.color_range == AVCOL_RANGE_JPEG, colours,
        /*dstRange=*/1, /*brightness=*/0, /*contrast=*/One, /*saturation=*/One);
    sws_scale(_scaler.get(), picture.data, picture.linesize, 0, picture.height, rgba->data, rgba->linesize);
    // Turning comes last, when the picture has its final size and fewer pixels have to be moved.
    // LongSide holds for either orientation, so the order doesn't affect the limit.
    return Turn(*rgba, _pictures->QuarterTurns());
}

void FileDecoder::ReadSound(double until, std::vector<float>& sound)
{
    // With sound handed out up to 2 and an absurd time of 1000000, reading stops at about 32. It
    // may go beyond the limit by part of a block, as blocks are taken whole.
    until = std::min(until, _soundTime + MaxSoundPerFrame);
    while (_sound && _soundTime < until) {
        auto const samples = _sound->Next();
        // A seek may land before the start time. Blocks that begin earlier are dropped whole and
        // don't count towards _soundTime, which starts at From.
        if (samples && _options.From > 0 && _sound->TimeOf(*samples) < _options.From)
            continue;
        if (!samples || !Resample(*samples, sound))
            _sound.reset(); // The pictures go on in silence.
    }
}

// Appends the block as interleaved stereo floats. The resampler sets itself up from the first
// block and refuses one of another format, so sound that changes its format midway ends there.
bool FileDecoder::Resample(AVFrame const& samples, std::vector<float>& sound)
{
    OwnedFrame const converted(av_frame_alloc());
    av_channel_layout_default(&converted->ch_layout, Channels);
    converted->sample_rate = SampleRate;
    converted->format = AV_SAMPLE_FMT_FLT;
    // The lower limit bounds how much a block can grow: from 8000 to 48000 samples a second is six
    // times as many.
    if (samples.sample_rate < 8000 || swr_convert_frame(_resampler.get(), converted.get(), &samples) < 0)
        return false;
    auto const first = reinterpret_cast<float const*>(converted->data[0]);
    sound.insert(sound.end(), first, first + converted->nb_samples * Channels);
    // nb_samples counts per channel: 1024 of them are 2048 floats, but 1024 / 48000 or about 0.021
    // seconds.
    _soundTime += double(converted->nb_samples) / SampleRate;
    return true;
}

std::string FileDecoder::ToJpeg(Frame const& frame) const
{
    constexpr auto Format = AV_PIX_FMT_YUVJ420P;
    constexpr int Quality = 4; // From 2, the best, to 31.
    auto const picture = MakePicture(frame.Width, frame.Height, Format);
    // The size stays the same and only the pixel format changes. A scaler of its own leaves the
    // one for playing as it is, and lets this method be const.
    Scaler const scaler(sws_getContext(frame.Width, frame.Height, AV_PIX_FMT_RGBA, frame.Width, frame.Height, Format,
                            SWS_BILINEAR, nullptr, nullptr, nullptr),
        sws_freeContext);
    auto const codec = avcodec_find_encoder(AV_CODEC_ID_MJPEG);
    if (!picture || !scaler || !codec)
        return {};
    auto pixels = frame.Pixels;
    pixels.resize(pixels.size() + AV_INPUT_BUFFER_PADDING_SIZE); // The scaler reads a little beyond the end.
    uint8_t const* const planes[4] = {reinterpret_cast<uint8_t const*>(pixels.data())};
    int const strides[4] = {frame.Width * 4};
    sws_scale(scaler.get(), planes, strides, 0, frame.Height, picture->data, picture->linesize);

    OwnedCodec const encoder(avcodec_alloc_context3(codec));
    encoder->width = frame.Width;
    encoder->height = frame.Height;
    encoder->pix_fmt = Format;
    encoder->time_base = {1, 1};
    // With this flag the encoder takes its quality from the picture, where it is given in lambda
    // units, instead of aiming at a bit rate.
    encoder->flags |= AV_CODEC_FLAG_QSCALE;
    picture->quality = Quality * FF_QP2LAMBDA;
    OwnedPacket const packet(av_packet_alloc());
    // Every JPEG picture stands alone, so the encoder returns the packet right after one frame,
    // without being drained.
    if (avcodec_open2(encoder.get(), codec, nullptr) < 0 || avcodec_send_frame(encoder.get(), picture.get()) < 0
        || avcodec_receive_packet(encoder.get(), packet.get()) < 0)
        return {};
    return {reinterpret_cast<char const*>(packet->data), size_t(packet->size)};
}

}

}

Lark::Video::Decoder* LarkOpenVideo(std::shared_ptr<std::istream> const& file, Lark::Video::Options const& options)
{
    using namespace Lark::Video;
    static std::once_flag silenced;
    // The log level belongs to the whole library, so setting it once covers all decoders.
    std::call_once(silenced, av_log_set_level, AV_LOG_QUIET);

    auto pictures = Track::Open(file, AVMEDIA_TYPE_VIDEO);
    if (!pictures)
        return nullptr;
    // Sound that is absent or can't be decoded leaves a null track, and the video plays without
    // it.
    auto sound = options.WithSound ? Track::Open(file, AVMEDIA_TYPE_AUDIO) : nullptr;
    auto decoder = std::make_unique<FileDecoder>(std::move(pictures), std::move(sound), options);
    // Headers alone aren't enough: the first picture must have been decoded. Otherwise the decoder
    // is freed here and the caller gets null.
    return decoder->HasPicture() ? decoder.release() : nullptr;
}

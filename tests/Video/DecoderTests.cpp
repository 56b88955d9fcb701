/*
 * Has ffmpeg write real clips into a temporary folder, opens them by path or from bytes in memory,
 * and takes pictures with Next until it gives none. A refused clip shows as an empty decoder. The
 * coloured halves of the picture tell which second was decoded and which way up it is.
 */
#include "Video/Decoder.h"

#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Video/Clips.h"

#include <algorithm>
#include <random>
#include <sstream>

using namespace Lark;
using namespace Lark::Testing;
using Video::Decoder;

namespace {

std::string Corners(Video::Frame const& frame) { return CornersOf(frame.Pixels, frame.Width); }

std::unique_ptr<Decoder> OpenBytes(std::string const& bytes)
{
    return Decoder::Open(std::make_shared<std::istringstream>(bytes));
}

}

TEST_CASE("Clips of the usual kinds give all their pictures on time, and all their sound")
{
    TemporaryFolder const folder;
    std::pair<char const*, char const*> const kinds[] = {
        {"h264.mp4", "-c:v libx264 -pix_fmt yuv420p"},
        {"hevc.mov", "-c:v libx265 -pix_fmt yuv420p10le -x265-params log-level=none -c:a pcm_s16le"},
        {"vp9.webm", "-c:v libvpx-vp9 -c:a libopus"},
        {"jpeg.mp4", "-c:v mjpeg -c:a libmp3lame"},
    };
    for (auto const& kind : kinds) {
        CAPTURE(std::string(kind.first));
        auto const decoder = Decoder::Open(MakeClip(folder.Path + "/" + kind.first, kind.second));
        REQUIRE(decoder);
        CHECK(decoder->Duration() == doctest::Approx(2).epsilon(0.05));

        int count = 0;
        std::vector<float> sound;
        for (; auto const frame = decoder->Next(); ++count) {
            CHECK(frame->Time == doctest::Approx(count / 10.0).epsilon(0.02));
            // At ten pictures a second, the right half turns from blue to green at 1 s, which is
            // picture 10.
            CHECK(Corners(*frame) == (count < 10 ? "RBRB" : "RGRG"));
            sound.insert(sound.end(), frame->Sound.begin(), frame->Sound.end());
        }
        CHECK(count == 20);
        CHECK(!decoder->HasFailed());
        REQUIRE(double(sound.size()) / Video::Channels / Video::SampleRate == doctest::Approx(2).epsilon(0.05));
        CHECK(std::ranges::max(sound) > 0.05f);
    }
}

TEST_CASE("A clip that is marked as turned comes out upright")
{
    TemporaryFolder const folder;
    auto const clip = MakeClip(folder.Path + "/clip.mp4");
    // Turning RBRB clockwise by 90 degrees brings the left side, both R, to the top and the right
    // side, both B, to the bottom: RRBB.
    for (auto const& [degrees, corners] : {std::pair{90, "RRBB"}, {180, "BRBR"}, {270, "BBRR"}}) {
        auto const frame =
            Decoder::Open(TurnClip(clip, folder.Path + "/turned.mp4", degrees), {.LongSide = 64})->Next();
        CHECK(Corners(*frame) == corners);
        // LongSide shrinks 128 x 64 to 64 x 32, and a quarter turn swaps the sides.
        CHECK(frame->Width == (degrees == 180 ? 64 : 32));
    }
}

TEST_CASE("Playing can begin anywhere, and a late player skips pictures but never the last")
{
    TemporaryFolder const folder;
    auto const decoder = Decoder::Open(MakeClip(folder.Path + "/clip.mp4"), {.From = 1.25});
    auto const first = decoder->Next();
    // The picture shown at 1.25 s is the one that began at 1.2 s.
    CHECK(first->Time == doctest::Approx(1.2));
    auto const last = decoder->Next(/*now=*/60);
    CHECK(last->Time == doctest::Approx(1.9));
    CHECK(!decoder->Next());
    // The sound of the skipped pictures isn't lost: both frames together hold 2 - 1.25 = 0.75 s.
    auto const samples = double(first->Sound.size() + last->Sound.size());
    CHECK(samples / Video::Channels / Video::SampleRate == doctest::Approx(0.75).epsilon(0.05));
}

TEST_CASE("Playlists and formats that phones don't record are refused, whatever they are called")
{
    TemporaryFolder const folder;
    auto const clip = MakeClip(folder.Path + "/clip.ts");
    CHECK(!Decoder::Open(clip));
    CHECK(!OpenBytes("#EXTM3U\n#EXT-X-TARGETDURATION:2\n#EXTINF:2,\nfile://" + clip + "\n#EXT-X-ENDLIST\n"));
    CHECK(!OpenBytes("ffconcat version 1.0\nfile " + clip + "\n"));
    // A .mov with HEVC opens above, so here it is the codec that is refused, not the container.
    CHECK(!Decoder::Open(MakeClip(folder.Path + "/rare.mov", "-c:v qtrle")));
    CHECK(!OpenBytes(""));
    CHECK(!Decoder::Open(folder.Path + "/missing.mp4"));
}

TEST_CASE("A clip that is cut off says so, and damaged ones end without harm")
{
    TemporaryFolder const folder;
    // faststart puts the index before the pictures, so the first half can still be opened and
    // fails only while playing.
    auto const whole = *IOUtils::FileRead(MakeClip(folder.Path + "/clip.mp4", "-c:v mjpeg -movflags faststart"));
    auto const cut = OpenBytes(whole.substr(0, whole.size() / 2));
    REQUIRE(cut);
    while (cut->Next()) {}
    CHECK(cut->HasFailed());

    auto const clip = *IOUtils::FileRead(MakeClip(folder.Path + "/clip.mp4"));
    // The fixed seed does the same damage to the same clip in every run, so a failure can be
    // repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 100; ++round) {
        auto damaged = clip;
        for (int i = 0; i < 20; ++i)
            damaged[random() % damaged.size()] = char(random());
        auto const decoder = OpenBytes(damaged);
        // A damaged clip may be refused or end early, and both are fine here.
        while (auto const frame = decoder ? decoder->Next() : std::nullopt)
            REQUIRE(frame->Pixels.size() == std::size_t(frame->Width * frame->Height));
    }
}

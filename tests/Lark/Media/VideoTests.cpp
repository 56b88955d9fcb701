/*
 * Plays, marks and sends small MP4 clips and checks the corners of the picture, the simulated
 * speaker, the messages on screen and the bytes of the file. The tests on VideoTest drive the
 * player in the running application, from a file's path or an address. The other three work
 * without the application, with Box building the nested boxes of the format.
 */
#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"
#include "Device/Speaker.h"
#include "Lark/AppTest.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Media/Services/MediaUploader.h"
#include "Lark/Media/Services/MetadataUtil.h"
#include "Stage/Drawing/Image.h"
#include "Video/Clips.h"
#include "Video/Decoder.h"

using namespace Lark;
using namespace Lark::Media;
using namespace Lark::Testing;
using namespace std::string_literals;
using enum Device::Orientation;

namespace {

struct VideoTest : AppTest {
    // Empty as long as there is no picture, so tests can poll it from the moment the player opens.
    std::string Corners()
    {
        auto const node = FindNode("VideoPicture");
        auto const picture = node ? node->GetComponent<Stage::RawImage>()->GetTexture() : nullptr;
        return picture ? CornersOf(picture->Pixels(), picture->Width()) : "";
    }

    TemporaryFolder const Folder;
    std::string const Clip = MakeClip(Folder.Path + "/clip.mp4");
    Device::SimulatedSpeaker& Speaker = Phone<Device::SimulatedSpeaker>();
};

// An MP4 box: a big-endian length that counts its own eight-byte header, the type, then the
// content. Only the lowest length byte is filled, so the content can have at most 247 bytes.
std::string Box(std::string const& type, std::string const& content)
{
    return "\0\0\0"s + char(content.size() + 8) + type + content;
}

}

TEST_CASE_FIXTURE(VideoTest, "A video plays with its sound, pauses, goes on from where its knob is put, and replays")
{
    SignIn();
    MediaViewBridge::OpenVideoPlayer(Clip);
    REQUIRE(WaitUntil([&] { return Corners() == "RBRB"; }));
    CHECK(Speaker.IsPlaying);

    SetFocus(false);
    SetFocus(true);
    // Longer than the clip: had it gone on by itself, it would no longer show its opening picture.
    Wait(3);
    CHECK(Corners() == "RBRB");
    CHECK(!Speaker.IsPlaying);

    auto const track = FindNode("Position")->WorldRect();
    Tap({track.X + track.Width * 0.75f, track.Center().Y});
    Wait(0.4f);
    CHECK(Corners() == "RGRG");
    CHECK(Sees("icon:play_arrow"));
    CHECK(Shows("0:02 / 0:02"));

    Tap("icon:play_arrow");
    CHECK(WaitUntil([&] { return Corners() == "RBRB"; }));
    PressBack();
    CHECK(!FindNode("VideoPicture"));
    CHECK(!Speaker.IsPlaying);
}

TEST_CASE_FIXTURE(VideoTest, "A video that is broken or can't be fetched says which")
{
    SignIn();
    Server.Disconnect();
    IOUtils::FileWrite(Clip, "#EXTM3U");
    for (auto const& [video, reason] :
        {std::pair(Clip, "The video can't be played"), {"http://127.0.0.1:1/putt.mp4"s, "No connection"}}) {
        MediaViewBridge::OpenVideoPlayer(video);
        REQUIRE(Sees(reason));
        CHECK(!FindNode("Surface"));
        Tap("OK");
    }
}

TEST_CASE_FIXTURE(VideoTest, "A fetched video is quiet in the background, and fetched again if it can't be played")
{
    SignIn();
    auto const address = "http://127.0.0.1:1/putt.mp4"s;
    auto const& videos = Services::Need<MediaStoreService>().Videos;
    std::string path;
    // Called for the path it fills in, so that the clip can lie where the download would have
    // gone.
    videos.TryGetCached(address, path);
    IOUtils::FileWrite(path, IOUtils::FileRead(Clip).value());
    SetFocus(false);
    MediaViewBridge::OpenVideoPlayer(address);
    Wait(1);
    CHECK(!Speaker.IsPlaying);
    SetFocus(true);
    Tap("icon:play_arrow");
    CHECK(WaitUntil([&] { return Speaker.IsPlaying; }));
    PressBack();

    // Failing to play this must also make the store forget it, or the page would be opened again
    // each time.
    IOUtils::FileWrite(path, "<html>Welcome to the clubhouse!</html>");
    MediaViewBridge::OpenVideoPlayer(address);
    REQUIRE(Sees("The video can't be played"));
    CHECK(videos.GetState(address) == VideoState::NeedToLoad);
}

TEST_CASE("A recording is marked with how the phone was held, and then plays upright")
{
    TemporaryFolder const folder;
    auto const clip = MakeClip(folder.Path + "/clip.mp4");
    // One file is marked five times over, so each mark must replace the last. Portrait comes at
    // the end, as it gives back the unturned clip that the final comparison needs.
    struct {
        Device::Orientation Held;
        bool IsFlipped;
        char const* Corners;
    } const cases[] = {{LandscapeRight, false, "RRBB"}, {LandscapeRight, true, "BBRR"}, {LandscapeLeft, false, "BBRR"},
        {PortraitUpsideDown, true, "BRBR"}, {Portrait, true, "RBRB"}};
    auto const original = IOUtils::FileRead(clip);
    for (auto const& test : cases) {
        REQUIRE(MetadataUtil::TryRotateVideoFile(clip, test.Held, test.IsFlipped));
        auto const frame = Video::Decoder::Open(clip)->Next();
        CHECK(CornersOf(frame->Pixels, frame->Width) == test.Corners);
    }
    CHECK(IOUtils::FileRead(clip) == original);
}

TEST_CASE("A film that is sent keeps nothing of where it was taken, and still plays")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/clip.mp4";
    auto const clip = IOUtils::FileRead(MakeClip(path)).value();
    auto const place = "+59.2802+017.9499/"s;
    auto const notes = Box("udta", Box("\xa9xyz", place)) + Box("meta", Box("ilst", place));
    // Behind the pictures, so that these stay where the film looks for them.
    size_t const moov = clip.find("moov");
    REQUIRE(clip.find("mdat") < moov);
    // From the length field, four bytes before the type, to the end of the file, plus the notes.
    // It is written in two bytes, so it must stay below 65536.
    auto const size = clip.size() - moov + 4 + notes.size();
    IOUtils::FileWrite(path,
        clip.substr(0, moov - 4) + "\0\0"s + char(size >> 8) + char(size) + clip.substr(moov) + notes
            + Box("uuid", place));

    auto const copy = folder.Path + "/copy";
    auto const uploader = MainLoop::RunUntilEnd(MediaUploader::Create("7", {MediaType::Video, path}, {}, {}, copy));
    REQUIRE(!uploader.HasError());
    // The place is overwritten, not cut out, so offsets into the film still hold.
    CHECK(IOUtils::FileSize(copy) == IOUtils::FileSize(path));
    CHECK(IOUtils::FileRead(copy)->find(place) == std::string::npos);
    CHECK(Video::Decoder::Open(copy)->Next());
}

TEST_CASE("The matrix is found behind large boxes and long times, and a file without one is kept")
{
    TemporaryFolder const folder;
    auto const path = folder.Path + "/clip.mp4";
    auto const movie = [](std::string const& header) { return Box("moov", Box("trak", Box("tkhd", header))); };

    // A length of 1 says that the real one follows the type in eight bytes: here 18, for 16 of
    // header and 2 of content.
    auto const large = "\0\0\0\1mdat\0\0\0\0\0\0\0\x12.."s;
    // Version 1 has 64-bit times, so the header grows from 84 to 96 bytes and the matrix moves
    // from byte 40 to 52.
    IOUtils::FileWrite(path, large + movie("\1" + std::string(95, '.')));
    CHECK(MetadataUtil::TryRotateVideoFile(path, LandscapeRight, /*flipHorizontal=*/false));
    auto const zero = "\0\0\0\0"s;
    auto const matrix = zero + "\0\1\0\0"s + zero + "\xff\xff\0\0"s + zero + zero + zero + zero + "\x40\0\0\0"s;
    CHECK(IOUtils::FileRead(path) == large + movie("\1" + std::string(51, '.') + matrix + "........"));

    // No matrix to change: an empty file, no moov, a free box whose length 0 reaches to the end of
    // the file and hides the movie, a header too short to hold the matrix, and a trak outside its
    // moov.
    for (auto const& file : {""s, Box("ftyp", "isom"), "\0\0\0\0free"s + movie(std::string(84, '\0')),
             movie(std::string(60, '\0')), Box("moov", "") + Box("trak", Box("tkhd", std::string(84, '\0')))}) {
        IOUtils::FileWrite(path, file);
        CHECK(!MetadataUtil::TryRotateVideoFile(path, LandscapeRight, /*flipHorizontal=*/false));
        CHECK(IOUtils::FileRead(path) == file);
    }
}

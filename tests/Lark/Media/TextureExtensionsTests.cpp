/*
 * Checks how pictures are copied, turned, shrunk, written, loaded and taken from the screen. Most
 * tests give the four corners different colours and compare pixels, which shows both where a part
 * went and whether it was mirrored. Photos are built in memory, and some have bytes of their
 * header changed to claim a size that their data doesn't have. The last test draws a small scene
 * and captures a node, first as it is seen and then alone.
 */
#include "Lark/Media/Services/TextureExtensions.h"

#include <array>
#include <cstdio> // jpeglib.h needs it.
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include <doctest/doctest.h>
#include <jpeglib.h>

#include "Core/Log.h"
#include "Core/MainLoop.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Camera.h"
#include "Stage/Drawing/Jpeg.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/StageTest.h"

using namespace Lark;
using namespace Lark::Media;
using namespace Lark::Stage;

namespace {

// The lowest byte is red, so these are red, green, blue and white, all opaque.
constexpr uint32_t A = 0xFF0000FF;
constexpr uint32_t B = 0xFF00FF00;
constexpr uint32_t C = 0xFFFF0000;
constexpr uint32_t D = 0xFFFFFFFF;

// The first row is the top one.
TexturePtr Picture(int width, int height, std::vector<uint32_t> pixels)
{
    return std::make_shared<Texture>(width, height, std::move(pixels), true);
}
TexturePtr Plain(int width, int height, uint32_t pixel = A)
{
    return Picture(width, height, std::vector<uint32_t>(std::size_t(width * height), pixel));
}

// A grey photo of 16 x 16 pixels that is sent in scans, each finer than the one before.
std::string ProgressivePhoto()
{
    jpeg_compress_struct writer{};
    jpeg_error_mgr errors{};
    // The writer keeps a pointer to the error handler, which must live as long as the writer does.
    writer.err = jpeg_std_error(&errors);
    jpeg_create_compress(&writer);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    // The library allocates the buffer, and the caller has to free it.
    jpeg_mem_dest(&writer, &bytes, &size);
    writer.image_width = writer.image_height = 16;
    writer.input_components = 3;
    writer.in_color_space = JCS_RGB;
    jpeg_set_defaults(&writer);
    // Must follow the defaults, which would clear the list of scans again.
    jpeg_simple_progression(&writer);
    jpeg_start_compress(&writer, TRUE);
    // One row of 16 pixels with 3 bytes each, written 16 times.
    std::array<JSAMPLE, 48> row{};
    for (JSAMPROW line = row.data(); writer.next_scanline < writer.image_height;)
        jpeg_write_scanlines(&writer, &line, 1);
    jpeg_finish_compress(&writer);
    // The address and the size are valid only after the compression has finished. The size is
    // passed along because the bytes contain zeros.
    std::string photo(reinterpret_cast<char const*>(bytes), size);
    jpeg_destroy_compress(&writer);
    std::free(bytes);
    return photo;
}

}

TEST_CASE("Pictures are mirrored and turned")
{
    auto const picture = Picture(2, 2, {A, B, C, D});
    CHECK(TextureExtensions::Copy(picture)->Pixels() == std::vector{A, B, C, D});
    // The first flag swaps left and right, the second top and bottom.
    CHECK(TextureExtensions::Copy(picture, true, false)->Pixels() == std::vector{B, A, D, C});
    CHECK(TextureExtensions::Copy(picture, false, true)->Pixels() == std::vector{C, D, A, B});
    CHECK(TextureExtensions::Copy(nullptr) == nullptr);

    auto const wide = Picture(3, 1, {A, B, C});
    // True turns clockwise: the left end of the row becomes the top of the column. In the square,
    // C rises from the lower left to the upper left.
    auto const turned = TextureExtensions::RotateTexture(wide, true);
    CHECK(turned->Size() == Vec2{1, 3});
    CHECK(turned->Pixels() == std::vector{A, B, C});
    CHECK(TextureExtensions::RotateTexture(wide, false)->Pixels() == std::vector{C, B, A});
    CHECK(TextureExtensions::RotateTexture(picture, true)->Pixels() == std::vector{C, A, D, B});
    CHECK(TextureExtensions::AspectRatio(wide) == 3);
    CHECK(TextureExtensions::AspectRatio(TexturePtr()) == 1);
}

TEST_CASE("Large pictures shrink, others stay")
{
    struct Case {
        int Width, Height;
        Vec2 Wanted;
    };
    // The longer side is brought to 1080 and the other follows: 1080 / 2000 is 0.54, and 1500
    // times that is 810.
    for (auto const& [width, height, wanted] :
        {Case{800, 600, {800, 600}}, {1500, 2000, {810, 1080}}, {2000, 1500, {1080, 810}}})
        CHECK(TextureExtensions::ResizeFast(Plain(width, height))->Size() == wanted);
    // A picture whose pixels can't be read comes back as the same object instead of failing.
    auto const locked = std::make_shared<Texture>(20, 20, std::vector<uint32_t>(400, A), false);
    CHECK(TextureExtensions::ResizeToDimensionsFast(locked, 10, 10) == locked);
    CHECK(TextureExtensions::ResizeToDimensionsFast(Plain(20, 20), 0, 10)->Width() == 20);
}

TEST_CASE("Pictures are written as JPEG, transparent ones as PNG, and read again")
{
    auto const photo = TextureUtils::TryEncode(Plain(40, 20));
    REQUIRE(photo);
    CHECK(photo->Extension == ".jpg");
    CHECK(TextureUtils::TryEncode(Plain(40, 20), true)->Extension == ".png");
    // The highest byte is 0x80, so the picture is half transparent, which JPEG can't store.
    auto const glass = TextureUtils::TryEncode(Plain(40, 20, 0x80000080));
    REQUIRE(glass);
    CHECK(glass->Extension == ".png");
    CHECK_FALSE(TextureUtils::TryEncode(nullptr));

    // The process id keeps test runs at the same time out of each other's folder. The blank in the
    // file name is there for the address below, where it is written as %20.
    auto const folder = std::filesystem::temp_directory_path() / ("lark-textures-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    auto const path = (folder / "a photo.jpg").string();
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before it is loaded.
    std::ofstream(path, std::ios::binary) << photo->Bytes;
    int warnings = 0;
    // The sink refers to a local counter, so the one that was set before is put back at the end.
    auto const sink = Log::SetSink([&](LogLevel level, std::string_view) { warnings += level == LogLevel::Warning; });
    auto const loaded = MainLoop::RunUntilEnd(TextureExtensions::LoadTextureAsync(path));
    REQUIRE(loaded);
    CHECK(loaded->Size() == Vec2{40, 20});
    // JPEG loses a little, so red is nearly but not surely 255.
    CHECK((loaded->Pixels()[0] & 255) > 240);
    CHECK(MainLoop::RunUntilEnd(TextureExtensions::LoadTextureAsync("file://" + folder.string() + "/a%20photo.jpg")));
    CHECK(warnings == 0);
    CancellationSource cancellation;
    cancellation.Cancel();
    // A cancelled load gives no picture but is no fault, so it isn't logged. A missing file is.
    CHECK_FALSE(MainLoop::RunUntilEnd(TextureExtensions::LoadTextureAsync(path, cancellation.GetToken())));
    CHECK(warnings == 0);
    CHECK_FALSE(MainLoop::RunUntilEnd(TextureExtensions::LoadTextureAsync(folder.string() + "/missing.jpg")));
    CHECK(warnings == 1);
    Log::SetSink(sink);
    std::filesystem::remove_all(folder);
}

TEST_CASE("A photo is turned as the camera was held, and gets no larger than it is needed")
{
    // A quarter of each colour: red and green above blue and white.
    constexpr int Width = 1600;
    constexpr int Height = 800;
    std::vector<uint32_t> pixels;
    // The index is twice the lower half plus the right half: row 500 and column 100 give 2, which
    // is blue.
    for (int i = 0; i < Width * Height; ++i)
        pixels.push_back(std::array{A, B, C, D}[(i / Width >= Height / 2) * 2 + (i % Width >= Width / 2)]);
    auto const photo = Jpeg::Encode(Texture(Width, Height, std::move(pixels), true), 90);
    // Compression shifts the colours, so a channel counts as set above the middle of its range.
    // What is neither red nor green must be blue.
    auto const name = [](uint32_t pixel) {
        bool const isRed = (pixel & 255) > 128;
        bool const isGreen = (pixel >> 8 & 255) > 128;
        return isRed && isGreen ? 'w' : isRed ? 'r' : isGreen ? 'g' : 'b';
    };

    // The corners in the order upper left, upper right, lower left, lower right, one word for each
    // orientation from 1 to 8.
    char const* const wanted[] = {"rgbw", "grwb", "wbgr", "bwrg", "rbgw", "brwg", "wgbr", "gwrb"};
    for (int orientation = 1; orientation <= 8; ++orientation) {
        using namespace std::string_literals;
        // The length 0x1e is 30: its own 2 bytes, the 24 of the second literal and 4 with the
        // orientation. The literals are split because the E of "Exif" would otherwise be read as
        // another hex digit.
        auto const mark = "\xff\xe1\0\x1e"s
                          "Exif\0\0II*\0\x08\0\0\0\1\0\x12\1\3\0\1\0\0\0"s
            + char(orientation) + "\0\0\0"s;
        auto const turned = TextureExtensions::Decode(std::string(photo).insert(2, mark), 300);
        REQUIRE(turned);
        // The limit holds for the longer side, so 1600 x 800 becomes 300 x 150. Orientations from
        // 5 on lay the picture on its side, which swaps the two.
        CHECK(turned->Size() == (orientation < 5 ? Vec2{300, 150} : Vec2{150, 300}));
        auto const& shown = turned->Pixels();
        // For 300 x 150 the corners are the pixels 0, 299, 44700 and 44999.
        auto const last = shown.size() - 1;
        auto const row = std::size_t(turned->Width()) - 1;
        CHECK(std::string{name(shown[0]), name(shown[row]), name(shown[last - row]), name(shown[last])}
            == wanted[orientation - 1]);
    }
    CHECK(TextureExtensions::Decode(photo)->Width() == Width);
    auto large = photo; // 108 megapixels by its header, as some phones take them.
    // Height and width follow the marker's 2 bytes, the 2 of the length and 1 of the precision.
    // They become 9000 and 12000. With a limit the photo can be shrunk while it is read; without
    // one it is refused.
    large.replace(photo.find("\xff\xc0") + 5, 4, "\x23\x28\x2e\xe0");
    CHECK(TextureExtensions::Decode(large, 300)->Width() == 300);
    CHECK_FALSE(Texture::Decode(large));
    CHECK_FALSE(TextureExtensions::Decode(photo.substr(0, 100)));
    CHECK_FALSE(TextureExtensions::Decode("\xff\xd8\xff"));
}

TEST_CASE("A photo in scans costs neither all memory nor endless work")
{
    auto const photo = ProgressivePhoto();
    CHECK(TextureExtensions::Decode(photo)->Width() == 16);
    auto const size = photo.find("\xff\xc2") + 5;
    auto const withSize = [&](std::string const& heightAndWidth) {
        return std::string(photo).replace(size, 4, heightAndWidth);
    };
    // Twice 2049, some 4 megapixels, is still taken. A photo in scans has to be kept whole until
    // the last scan, so shrinking saves less memory, and 8000 x 8000 is refused although a larger
    // plain photo passed above.
    CHECK(TextureExtensions::Decode(withSize("\x08\x01\x08\x01"), 300)->Width() == 300);
    CHECK_FALSE(TextureExtensions::Decode(withSize("\x1f\x40\x1f\x40"), 300)); // 64 megapixels.

    // Reaches to the end of the file and so includes the two bytes that close it. They are cut off
    // below, and the copies go in before the closing bytes, since the position is taken from the
    // unchanged photo.
    auto const lastScan = photo.substr(photo.rfind("\xff\xda"));
    auto endless = photo;
    for (int scan = 0; scan < 1000; ++scan)
        endless.insert(photo.size() - 2, lastScan.substr(0, lastScan.size() - 2));
    CHECK_FALSE(TextureExtensions::Decode(endless));
}

TEST_CASE_FIXTURE(StageTest, "A part of the screen, and a node alone")
{
    auto const renderer = Renderer::Create({});
    TheScene.SetRenderer(renderer);
    auto const node = AddBox(Root, "Card", 100, 100, 60, 80);
    node->AddComponent<Box>()->SetColor({1, 0, 0, 1});
    // Covers the upper 20 rows of the card, which reaches from 100 to 180. The shot of the screen
    // therefore starts blue and ends red.
    auto const cover = AddBox(Root, "Cover", 0, 0, 1080, 120);
    cover->AddComponent<Box>()->SetColor({0, 0, 1, 1});
    auto const camera = Node::Create("Main Camera", Root)->AddComponent<Camera>();
    Step();
    auto const shot = CameraExtensions::TakeScreenshot(camera, node);
    REQUIRE(shot);
    CHECK(shot->Size() == Vec2{60, 80});
    CHECK(shot->Pixels().front() == 0xFFFF0000);
    CHECK(shot->Pixels().back() == 0xFF0000FF);
    CHECK_FALSE(CameraExtensions::TakeScreenshot(nullptr, node));
    // One step to the side puts a part of it beyond the screen, and such a node can't be taken.
    cover->SetAnchoredX(1);
    CHECK_FALSE(CameraExtensions::TakeScreenshot(camera, cover));

    TheScene.SetRenderer(nullptr); // As in a script.
    TexturePtr alone;
    int calls = 0;
    auto const done = [&](TexturePtr picture) {
        alone = std::move(picture);
        ++calls;
    };
    camera->StartRoutine(CameraExtensions::CaptureUIObjectToTexture(node, 100, 100, done));
    // The helper camera appears as soon as the routine starts and must be gone once the picture is
    // delivered.
    CHECK(TheScene.Find("UI_Capture_Camera"));
    Step();
    REQUIRE(alone);
    CHECK(TheScene.Find("UI_Capture_Camera") == nullptr);
    // The diagonal of 60 x 80 is as high as the picture.
    CHECK(alone->Pixels()[50 * 100 + 50] == 0xFF0000FF);
    // The diagonal is 100, so the scale is 1 and the card fills columns 20 to 79 and rows 10 to
    // 89. This pixel lies in the part that the cover hides on the screen, yet it is red, and the
    // one at row 5 lies outside and is transparent.
    CHECK(alone->Pixels()[15 * 100 + 25] == 0xFF0000FF);
    CHECK(alone->Pixels()[5 * 100 + 50] == 0);

    // Without a node the answer comes at once and is empty, with no step in between.
    camera->StartRoutine(CameraExtensions::CaptureUIObjectToTexture(nullptr, 100, 100, done));
    CHECK(calls == 2);
    CHECK_FALSE(alone);
    camera->StartRoutine(CameraExtensions::CaptureUIObjectToTexture(node, 100, 100, done));
    // Switching the node off ends its routine halfway. The helper camera must still be removed,
    // and the callback stays uncalled.
    camera->GetNode()->SetActive(false);
    CHECK(TheScene.Find("UI_Capture_Camera") == nullptr);
    Step();
    CHECK(calls == 2);
}

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Device/Gallery.h"
#include "Device/SystemInfo.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Media/Screens/ImageCropper.h"
#include "Lark/Media/Screens/MediaGallery.h"
#include "Lark/Media/Screens/MediaViewBridge.h"
#include "Lark/Shell/DeviceManager.h"
#include "Lark/Shell/ShellTest.h"
#include "Stage/Drawing/Png.h"

using namespace Lark;
using namespace Lark::Media;
using Stage::Texture;
using Stage::TexturePtr;

namespace {

// The lowest byte is red and the highest is alpha.
constexpr uint32_t Red = 0xff0000ff;
constexpr uint32_t Blue = 0xffff0000;

// Red on the left, blue on the right.
TexturePtr MakePicture(int width, int height)
{
    std::vector<uint32_t> pixels;
    // The remainder is the column: at a width of 400, columns 0 to 199 are red and 200 to 399
    // blue.
    for (int i = 0; i < width * height; ++i)
        pixels.push_back(i % width < width / 2 ? Red : Blue);
    return std::make_shared<Texture>(width, height, std::move(pixels), true);
}

struct GalleryTest : Shell::ShellTest {
    GalleryTest()
    {
        Services::Initialize().Register(std::make_shared<Shell::DeviceManager>());
        // The members are built before this body runs, so the gallery already stands on its
        // folder.
        Gallery->Save("", "photo.png", Stage::Png::Encode(*MakePicture(60, 40)));
    }
    ~GalleryTest() { Services::Dispose(); }
    template<typename T>
    T Finish(Task<T> const& task)
    {
        // An unfinished task ends the test here, so its value isn't read too early.
        REQUIRE(WaitUntil([&] { return task.IsCompleted(); }));
        return task.Value();
    }

    Testing::TemporaryFolder Folder;
    // Needs the path of Folder, which must stay declared above it.
    Device::StandIn<Device::FolderGallery> Gallery{Folder.Path};
};

}

TEST_CASE_FIXTURE(GalleryTest, "The part of a picture that lies in the window is kept")
{
    // The two steps let the cropper open before it is touched. The touch runs between opening and
    // accepting, so it can look up the window's place.
    auto const crop = [&](auto const& touch) {
        auto const task = ImageCropper::Crop(MakePicture(400, 200), 1, true);
        Step(2);
        touch();
        Tap("Use picture");
        return Finish(task);
    };
    auto const middle = [&] { return Canvas->GetNode()->FindDeep("Window")->WorldRect().Center(); };

    // A square window on a picture of 400 x 200 keeps columns 100 to 299, so the first pixel is
    // red and the last one blue.
    auto const untouched = crop([] {});
    CHECK(untouched->Width() == 200);
    CHECK(untouched->Height() == 200);
    CHECK(untouched->Pixels().front() == Red);
    CHECK(untouched->Pixels().back() == Blue);

    // The drag is longer than the picture can follow, so it stops with its left edge at the
    // window's. The window then holds columns 0 to 199, and the end of the first row, blue before,
    // is red.
    auto const moved = crop([&] { Drag(middle() - Stage::Vec2{300, 0}, middle() + Stage::Vec2{300, 0}); });
    CHECK(moved->Width() == 200);
    CHECK(moved->Pixels()[199] == Red);

    // The fingers go from 200 apart to 400, which doubles the picture. The window then spans 100
    // of its pixels, columns 150 to 249: pixel 20 is column 170, still red, and pixel 80 is column
    // 230, blue.
    auto const pinched = crop([&] {
        Press(middle() - Stage::Vec2{100, 0}, 0);
        Press(middle() + Stage::Vec2{100, 0}, 1);
        Move(middle() - Stage::Vec2{200, 0}, 0);
        Move(middle() + Stage::Vec2{200, 0}, 1);
        Release(middle() - Stage::Vec2{200, 0}, 0);
        Release(middle() + Stage::Vec2{200, 0}, 1);
    });
    CHECK(pinched->Width() == 100);
    CHECK(pinched->Pixels()[20] == Red);
    CHECK(pinched->Pixels()[80] == Blue);

    // The first turn must change nothing, as the picture fills the window already. The second
    // enlarges by about a tenth, and 200 / 1.1 gives 182. Had the first one counted, the width
    // would differ.
    auto const wheeled = crop([&] {
        TheScene.GetInput().Wheel(middle(), {0, -5}); // Never smaller than the window.
        TheScene.GetInput().Wheel(middle(), {0, 1});
        Step(2);
    });
    CHECK(wheeled->Width() == 182);
}

TEST_CASE_FIXTURE(GalleryTest, "The gallery offers what is asked for, and what can't be read has no preview")
{
    Gallery->Save("Trip", "broken.png", "no picture");
    Gallery->Save("Trip", "film.mp4", "film");
    auto const open = [&](MediaType types) {
        auto task = MediaGallery::Get(types);
        Step(2);
        // The tiles come some time after the call, so the first one has to be active before a tap
        // can find it.
        REQUIRE(WaitUntil([&] {
            auto const picker = Canvas->GetNode()->FindDeep("GalleryPicker");
            auto const tile = picker ? picker->FindDeep("First") : nullptr;
            return tile && tile->IsActiveInHierarchy();
        }));
        return task;
    };
    // Relies on the tiles standing in the order of Gallery->Files(), which holds while both types
    // are asked for. The name must be that of one of the three files, since there are three tile
    // names to choose from.
    auto const pick = [&](MediaType types, std::string_view file) {
        auto const task = open(types);
        auto const files = Gallery->Files();
        auto const index = std::ranges::find_if(files, [&](auto const& path) { return path.ends_with(file); });
        char const* const tiles[] = {"First", "Second", "Third"};
        Tap(Canvas->GetNode()->FindDeep("GalleryPicker")->FindDeep(tiles[index - files.begin()]));
        return Finish(task);
    };
    auto const both = MediaType::Image | MediaType::Video;
    auto const photo = pick(both, "photo.png");
    CHECK(photo.Type == MediaType::Image);
    CHECK(photo.Texture->Width() == 60);
    CHECK(pick(both, "film.mp4").Type == MediaType::Video);
    // A file that can't be decoded can still be picked: its path comes back, and just the picture
    // is missing.
    auto const broken = pick(both, "broken.png");
    CHECK(broken.MediaPath.ends_with("broken.png"));
    CHECK(!broken.Texture);

    auto const videos = open(MediaType::Video);
    CHECK(Canvas->GetNode()->FindDeep("GalleryPicker")->FindDeep("First")->IsActiveInHierarchy());
    CHECK(!Canvas->GetNode()->FindDeep("GalleryPicker")->FindDeep("Second")->IsActiveInHierarchy());
    // The second request ends at once with nothing and leaves the first one waiting, which the tap
    // on the close icon then ends.
    CHECK(Finish(MediaGallery::Get(both)).Type == MediaType::None); // It is open already.
    Tap("icon:close");
    CHECK(Finish(videos).Type == MediaType::None);
}

TEST_CASE_FIXTURE(GalleryTest, "Photos saved within a second keep apart, and nothing is saved without leave")
{
    auto const photo = MediaData{MediaType::Image, "", MakePicture(4, 4)};
    CHECK(!Finish(MediaGallery::Set(photo, false)));
    CHECK(!Finish(MediaGallery::Set(photo, false)));
    // The fixture's photo and the two saved here. Equal names would have left two files.
    CHECK(Gallery->Files().size() == 3);
    // Neither a picture nor a path is invalid media, while a path that leads to no file is a
    // failure to read.
    CHECK(Finish(MediaGallery::Set({MediaType::Image, "", nullptr}, false)) == Error::MediaInvalid());
    CHECK(Finish(MediaGallery::Set({MediaType::Image, "/nowhere.png", nullptr}, false)) == Error::IOError());

    // Put in place after the saves above, which need the permission that is now denied.
    Device::StandIn<Device::SimulatedPermission> permissions;
    permissions->Denied = {Device::Permission::GalleryWrite, Device::Permission::GalleryRead};
    CHECK(Finish(MediaGallery::Set(photo, false)) == Error::NoPermissions());
    // With false as the second argument the refusal is told by the result alone, without a notice
    // on the screen.
    CHECK(!Shows("Lark can't save photos"));
    auto const refused = MediaGallery::Get(MediaType::Image);
    Wait(0.2f);
    CHECK(Shows("Lark can't see your photos"));
    Tap("Not now");
    CHECK(Finish(refused).Type == MediaType::None);
}

TEST_CASE_FIXTURE(GalleryTest, "A video ends by itself, shows its first frame and goes into the album")
{
    Testing::TemporaryFolder const data;
    Device::StandIn<Device::SimulatedSystemInfo> info;
    info->DataFolder = data.Path;
    Device::StandIn<Device::SimulatedCamera> camera;
    camera->IsMoving = true;
    Services::Instance()->Register(std::make_shared<AppConfig>());
    Services::Instance()->Register(std::make_shared<MediaService>());

    auto recording = MediaViewBridge::OpenCaptureView(MediaType::Video, CameraSide::Rear);
    Wait(1);
    CHECK(!Shows("0:0"));
    Tap(Canvas->GetNode()->FindDeep("Shutter"));
    Wait(2);
    CHECK(Shows("0:02"));
    // Two seconds are recorded already, so this wait passes the limit. The shutter isn't tapped
    // again: the view has to end the recording itself.
    Wait(float(MediaService::MaxVideoLength));
    auto video = Finish(recording);
    CHECK(video.Type == MediaType::Video);
    CHECK(!camera->IsOpen());
    CHECK(Finish(MediaGallery::CreateFromPath(video.Type, video.MediaPath))->Width() == camera->Frame.Width);
    // The photo of the fixture and the video. The result may be there before the album has its
    // copy, hence the wait.
    CHECK(WaitUntil([&] { return Gallery->Files().size() == 2; }));

    Device::StandIn<Device::SimulatedPermission> permissions;
    permissions->Denied = {Device::Permission::Microphone};
    recording = MediaViewBridge::OpenCaptureView(MediaType::Video, CameraSide::Rear);
    Wait(0.2f);
    CHECK(Shows("Lark can't use the microphone"));
    Tap("Not now");
    CHECK(Finish(recording).Type == MediaType::None);

    // The path is copied because clearing the video takes it away. The task of the first recording
    // was replaced above, so it doesn't hold on to the file either.
    auto const path = video.MediaPath;
    CHECK(IOUtils::FileExists(path));
    video = {}; // Nobody needs the file any more.
    CHECK(WaitUntil([&] { return !IOUtils::FileExists(path); }));
}

TEST_CASE_FIXTURE(GalleryTest, "A picture over the whole screen is dragged away, but not while it is enlarged")
{
    MediaViewBridge::OpenMediaView(MakePicture(400, 200));
    auto const view = Canvas->GetNode()->FindDeep("View");
    auto const picture = view->FindDeep("Picture");
    auto const middle = view->WorldRect().Center();
    Step();
    // A picture of 400 x 200 is widened to the full 1080 of the view.
    CHECK(picture->Size().X == doctest::Approx(1080));
    TheScene.GetInput().Wheel(middle, {0, 10});
    Step(2);
    CHECK(picture->Size().X > 2000);
    // While the picture is enlarged, the drag moves it about and the view stays open. After the
    // wheel has turned back, the same drag closes it.
    Drag(middle, middle - Stage::Vec2{0, 500});
    Wait(1);
    CHECK(Shows("icon:close"));

    TheScene.GetInput().Wheel(middle, {0, -10});
    Step(2);
    Drag(middle, middle - Stage::Vec2{0, 500});
    Wait(1);
    CHECK(!Shows("icon:close"));

    MediaViewBridge::OpenMediaView(MakePicture(400, 200));
    CHECK(Shows("icon:close"));
    // The node found at the first opening serves the second one too, and the size it had must not
    // linger.
    CHECK(picture->Size().X == doctest::Approx(1080));
    // Nothing is checked afterwards: the call merely has to cope with a missing picture.
    MediaViewBridge::OpenMediaView(nullptr);
}

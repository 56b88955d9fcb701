/*
 * Tests the stores that fetch and keep pictures and videos, and the elements that show them,
 * against a local server that makes up a picture from the size in its path. A case asks a store or
 * an element, then counts the server's requests to tell a fetch from a cached copy. Paths under
 * /slow wait until IsHeld is cleared, which lets a case decide the order of arrival. Restart
 * replaces the store but keeps its folder, so only what is on the disk survives.
 */
#include <atomic>
#include <chrono>
#include <filesystem>
#include <thread>

#include <doctest/doctest.h>

#include "Core/DiskFault.h"
#include "Core/Json.h"
#include "Core/TemporaryFolder.h"
#include "Lark/Api/ApiFixture.h"
#include "Lark/Api/Model/User.h"
#include "Lark/Media/Screens/MediaCacheImage.h"
#include "Lark/Media/Screens/UserAvatar.h"
#include "Lark/Media/Services/MediaStoreService.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Drawing/Texture.h"
#include "Stage/StageTest.h"
#include "Stage/Templates/Template.h"

using namespace Lark;
using namespace Lark::Media;
using namespace Lark::Stage;

namespace {

std::string Png(int width, int height)
{
    auto const pixels = std::vector<uint32_t>(std::size_t(width * height), 0xFF336699);
    return TextureUtils::TryEncode(std::make_shared<Texture>(width, height, pixels, true), true)->Bytes;
}

// A server with pictures named by their size, /30x20 for example; /slow/30x20 comes once it isn't held any more.
struct MediaTest : Testing::ApiFixture {
    // The handler goes to the base before the members below are set up, so no request may come
    // until the constructor's body runs.
    MediaTest()
        : ApiFixture([this](auto& connection, auto const& request) {
              // Counted before the path is looked at, so requests that end in 404 count as well.
              ++Requests;
              // For /slow/30x20?token=1 this leaves /slow/30x20, and the last part, /30x20, gives
              // width 30 and height 20. A path without two numbers, such as /missing, gets a 404.
              auto const target = request.Target.substr(0, request.Target.find('?'));
              int width = 0;
              int height = 0;
              if (std::sscanf(target.substr(target.rfind('/')).c_str(), "/%dx%d", &width, &height) != 2)
                  return connection.Answer(404, "{}");
              while (target.starts_with("/slow") && IsHeld)
                  connection.Wait(std::chrono::milliseconds(2));
              connection.Answer(200, Png(width, height));
          })
    {
        Restart();
    }
    ~MediaTest()
    {
        // Lets go of waiting requests first; their loop would otherwise go on while the fixture is
        // taken down. The store goes next, while its folder still exists.
        IsHeld = false;
        Services::Dispose();
    }

    void Restart()
    {
        Services::Dispose();
        Services::Initialize().Register(std::make_shared<MediaStoreService>(Folder.Path, false, nullptr, true));
        Store = Services::Get<MediaStoreService>();
    }
    ImageStore& Images() const { return Store->Images; }

    Testing::TemporaryFolder Folder;
    // Both are atomic because the server's handler and the test use them at the same time.
    std::atomic<int> Requests = 0;
    std::atomic<bool> IsHeld = true;
    // Belongs to Services, so it is valid until the next Dispose; Restart sets it again.
    MediaStoreService* Store = nullptr;
};

// The bases are taken down in reverse order, so the stage and its elements go before the store
// they load from.
struct PictureTest : MediaTest, StageTest {
    template<typename Condition>
    void Until(Condition const& condition)
    {
        CHECK_MESSAGE(WaitUntil(condition), LogText);
    }
};

// Gives 0 while there is no picture, so that a condition can ask again and again.
int WidthOf(TexturePtr const& texture) { return texture ? texture->Width() : 0; }

}

TEST_CASE("A media record knows its shape and its still pictures")
{
    MediaFile file;
    // The result is an error, so false means success. The ratio in the record is ignored in favour
    // of 1920 / 1080, and "url" is read in lower case too.
    CHECK_FALSE(Json::ReadInto(
        file, R"({"url": "v", "ContentType": "video/mp4", "Width": 1920, "Height": 1080, "AspectRatio": 7})"));
    CHECK(file.AspectRatio() == doctest::Approx(1.7777778));
    // A video's own address is no picture, so without a still there is nothing to show.
    CHECK(file.GetImage().empty());
    CHECK(file.GetImagePreview().empty());
    file.Previews = {{"still"}};
    CHECK(file.GetImage() == "still");
    file.ContentType = "image/png";
    CHECK(file.GetImage() == "v");
    CHECK(file.GetImagePreview() == "still");
    // An empty preview counts as none, and the picture itself takes its place.
    file.Previews = {{""}};
    CHECK(file.GetImagePreview() == "v");
    // Without a height there is no ratio; -1 says so instead of a division by zero.
    file.Height = 0;
    CHECK(file.AspectRatio() == -1);
}

TEST_CASE_FIXTURE(MediaTest, "Those who ask for the same picture share one request, whatever its signature")
{
    auto const first = Images().Get(Server.Url("/30x20?token=1"));
    // Asked before the first has been awaited. The query isn't part of the key, so both end up
    // with the same texture.
    auto const second = Images().Get(Server.Url("/30x20?token=2"));
    auto const texture = Run(first).Value().Texture;
    CHECK(WidthOf(texture) == 30);
    CHECK(Run(second).Value().Texture == texture);
    CHECK(Requests == 1);

    Restart(); // From the file.
    CHECK(WidthOf(Run(Images().Get(Server.Url("/30x20"))).Value().Texture) == 30);
    CHECK(Requests == 1);
    // The last argument passes over the stored copy and asks the server again.
    CHECK_FALSE(Run(Images().Get(Server.Url("/30x20"), "", true)).HasError());
    CHECK(Requests == 2);

    Store->ClearStores();
    CHECK(Run(Images().GetCached(Server.Url("/30x20"))) == nullptr);
    CHECK(Images().GetPathForKey(Server.Url("/30x20")).empty());
}

TEST_CASE_FIXTURE(MediaTest, "What is no picture is refused, and asked for again the next time")
{
    // Neither address leads to a request: the first isn't a full one, and the second ends in a
    // type that isn't supported.
    CHECK(Run(Images().Get("pictures/1")).Error() == Error::InvalidParameters());
    CHECK(Run(Images().Get(Server.Url("/a.gif"))).Error() == Error::MediaTypeNotSupported());
    CHECK(Requests == 0);
    CHECK(Run(Images().Get(Server.Url("/missing"))).HasError());
    // The failure isn't remembered, so this makes a second request.
    CHECK(Run(Images().Get(Server.Url("/missing"))).HasError());
    CHECK(Requests == 2);
}

TEST_CASE_FIXTURE(MediaTest, "A picture that finds no room on the phone shows all the same")
{
    DiskFault const full(1);
    CHECK(WidthOf(Run(Images().Get(Server.Url("/30x20"))).Value().Texture) == 30);
    // Makes sure that the write was really tried and failed; otherwise the case would prove
    // nothing.
    CHECK(full.HasStruck());
    CHECK(Images().GetPathForKey(Server.Url("/30x20")).empty());
}

TEST_CASE_FIXTURE(MediaTest, "A list's pictures are loaded ahead, and of videos the stills")
{
    std::vector<MediaFile> files;
    for (int i = 1; i <= 12; ++i)
        files.push_back({.Url = Server.Url("/" + std::to_string(i) + "x5"), .ContentType = "image/png"});
    files.push_back({.Url = Server.Url("/90x5"), .ContentType = "video/mp4", .Previews = {{Server.Url("/40x5")}}});
    files.push_back({.Url = Server.Url("/91x5")});
    Run(Store->PreloadFiles(files, true));
    // Twelve pictures and the video's still. Neither the video itself nor the file without a
    // content type is fetched.
    CHECK(Requests == 13);
    CHECK(WidthOf(Run(Images().GetCached(Server.Url("/12x5")))) == 12);
    CHECK(WidthOf(Run(Images().GetCached(Server.Url("/40x5")))) == 40);
    CHECK(Store->GetFilePath(&files[12]).empty());
}

TEST_CASE_FIXTURE(MediaTest, "A video is loaded once for all who listen")
{
    auto const url = Server.Url("/slow/9x9");
    std::vector<std::string> paths;
    auto const listener = [&](std::string const&, float, std::string const& path) {
        // Calls without a path come while the video isn't there yet; the listeners are counted by
        // the calls that bring one.
        if (!path.empty())
            paths.push_back(path);
    };
    auto const first = Store->Videos.Get(url, "", listener);
    CHECK(Store->Videos.GetState(url) == VideoState::Loading);
    // The second caller isn't kept waiting, but its listener stays and hears of the path too,
    // hence two paths below.
    CHECK(Run(Store->Videos.Get(url, "", listener)).Error() == Error::MediaNotReady());
    IsHeld = false;
    auto const path = Run(first).Value();
    CHECK(std::filesystem::exists(path));
    CHECK(paths == std::vector{path, path});
    CHECK(Requests == 1);
    CHECK(Store->Videos.GetState(url) == VideoState::Ready);
    CHECK(Run(Store->Videos.Get(Server.Url("/missing"))).HasError());
    // After a failure the state goes back, so the video can be asked for again.
    CHECK(Store->Videos.GetState(Server.Url("/missing")) == VideoState::NeedToLoad);
}

TEST_CASE_FIXTURE(PictureTest, "An element shows the picture that was asked for last, whichever comes first")
{
    auto const image = Templates::Instantiate<MediaCacheImage>("Controls/Picture", Root);
    bool hasShownFirst = false;
    image->SetImage(Server.Url("/slow/30x20"), false, "", false, [&] { hasShownFirst = true; });
    // The first request must be under way before the second picture is asked for.
    Until([&] { return image->GetNode()->Find("Loading")->IsSelfActive(); });
    image->SetImage(Server.Url("/50x20"), true);
    Until([&] { return WidthOf(image->Texture()) == 50; });
    CHECK(Shows("icon:play_arrow"));
    IsHeld = false;
    // Waits until the late picture is in the store, then gives the element a few frames in which
    // it could wrongly show it.
    Until([&] { return Run(Images().GetCached(Server.Url("/slow/30x20"))) != nullptr; });
    Step(3);
    CHECK(WidthOf(image->Texture()) == 50);
    CHECK_FALSE(hasShownFirst);

    // The element holds the texture itself, so emptying the store doesn't take it off the screen.
    Images().FreeMemory(1);
    Images().Clear();
    CHECK(WidthOf(image->Texture()) == 50); // What is shown stays.

    image->SetImage(Server.Url("/missing"));
    Until([&] { return image->GetNode()->Find("Failed")->IsSelfActive(); });
    // The earlier picture must go, or it would pass for the one that failed.
    CHECK(image->Texture() == nullptr);
}

TEST_CASE_FIXTURE(PictureTest, "A picture of a fixed width shows the middle of what is too high")
{
    Templates::Define("Band", R"(<Node><MediaCacheImage _image="Picture" _imageFixedWidth="300" _imageMaxHeight="200"/>
        <Node Name="Picture" Width="10" Height="10"><RawImage/></Node></Node>)");
    auto const image = Templates::Instantiate<MediaCacheImage>("Band", Root);
    auto const picture = image->GetNode()->Find("Picture");
    image->OverrideImage(std::make_shared<Texture>(100, 100, std::vector<uint32_t>(10000)));
    // At a width of 300 the square would be 300 high. Of that, 200 are shown, which is 2/3 of the
    // texture, and the rest is split evenly: 1/6 is cut off at either end.
    CHECK(picture->Size() == Vec2{300, 200});
    CHECK(picture->GetComponent<RawImage>()->UvRect().Y == doctest::Approx(1.0 / 6));
    CHECK(picture->GetComponent<RawImage>()->UvRect().Height == doctest::Approx(2.0 / 3));
    image->OverrideImage(std::make_shared<Texture>(100, 50, std::vector<uint32_t>(5000)));
    // Half as high as wide gives 150, below the limit of 200, so nothing is cut off.
    CHECK(picture->Size() == Vec2{300, 150});
    CHECK(picture->GetComponent<RawImage>()->UvRect().Height == 1);
}

TEST_CASE_FIXTURE(PictureTest, "A person has a photo, else initials")
{
    auto const avatar = Templates::Instantiate<UserAvatar>("Controls/UserAvatar", Root);
    Api::User user{.Id = 2, .FirstName = "Priya", .LastName = "Raman"};
    user.Assets.Avatar = MediaFile{.Url = Server.Url("/slow/60x40")};
    avatar->Setup(&user);
    // The photo is still held back, and the initials stand in for it.
    CHECK(Shows("PR"));
    IsHeld = false;
    Until([&] { return WidthOf(avatar->Texture()) == 60; });

    // A default picture counts as no photo, and it isn't even requested.
    user.Assets.Avatar->IsDefault = true;
    avatar->Setup(&user);
    CHECK(avatar->Texture() == nullptr);
    CHECK(Requests == 1);

    IsHeld = true;
    user.Assets.Avatar = MediaFile{.Url = Server.Url("/slow/70x40")};
    avatar->Setup(&user);
    // Takes the place of the slow photo that was just asked for, which must not show when it
    // arrives later.
    avatar->Setup(Server.Url("/60x41"), "Åsa Örn von Ek");
    Until([&] { return WidthOf(avatar->Texture()) == 60; });
    IsHeld = false;
    Until([&] { return Images().IsInMemory(Server.Url("/slow/70x40")); });
    Step(3);
    CHECK(WidthOf(avatar->Texture()) == 60);
    // The first and the last word count, so "Örn von" is skipped, and small letters beyond ASCII
    // are raised as well.
    CHECK(UserAvatar::GetInitials("åsa Örn von Ek") == "ÅE");

    auto const edge = avatar->GetNode()->Find("Ring");
    CHECK_FALSE(edge->IsSelfActive());
    // The ring is hidden until it gets a colour.
    dynamic_cast<UserAvatarOverlappable&>(*avatar).SetMaskColor(Color::Black());
    CHECK((edge->IsSelfActive() && edge->GetComponent<Box>()->BorderColor() == Color::Black()));
    avatar->Clear();
    CHECK(Shows("icon:person"));
}

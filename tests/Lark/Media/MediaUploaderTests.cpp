/*
 * Sends photos through an uploader to a scripted local server and checks what arrives there and
 * what the caller hears of it. An upload asks for a target, sends the file to it and then asks for
 * a confirmation; the test picks the answer at each of the three points. The uploader's events are
 * gathered in one string, so their order and number can be compared at once. The limits for files
 * and pictures are checked on the validator directly, and then through the creation of an
 * uploader.
 */
#include "Lark/Media/Services/MediaUploader.h"

#include <atomic>

#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/ImageDimensionUtils.h"
#include "Core/MainLoop.h"
#include "Core/TemporaryFolder.h"
#include "Device/ScriptedServer.h"
#include "Lark/Media/Services/MediaValidator.h"
#include "Stage/Drawing/Jpeg.h"
#include "Stage/Drawing/Texture.h"

using namespace Lark;
using namespace Lark::Media;
using namespace std::string_literals;

namespace {

// A storage whose answers the test chooses.
struct Storage {
    Storage()
    {
        // Of a size that the server would refuse, with a note of where it was taken.
        auto const photo =
            Stage::Jpeg::Encode(Stage::Texture(5000, 4000, std::vector<uint32_t>(20'000'000, ~0u), true), 50);
        // The added segment goes right behind the two bytes that open a JPEG. Its length of 6
        // counts its own two bytes and the four of "home". The s suffix keeps the zero byte, at
        // which a plain literal would end.
        CHECK(IOUtils::FileWrite(Photo.MediaPath, photo.substr(0, 2) + "\xff\xe1\0\x06home"s + photo.substr(2)));
        Uploader = Make(Photo).Value();
        _listeners +=
            Uploader->OnError.Add([this](ErrorPtr const& error) { Events += "error " + error->Message + ";"; });
        _listeners += Uploader->OnCancelled.Add([this] { Events += "cancelled;"; });
        _listeners += Uploader->OnUploadConfirmed.Add([this](MediaFile const& file) { Events += file.Url + ";"; });
    }

    // Both callbacks read Target and Confirmation when they are called, so a test can change an
    // answer between two uploads of the same uploader.
    Result<std::shared_ptr<MediaUploader>> Make(MediaData const& media)
    {
        return MainLoop::RunUntilEnd(MediaUploader::Create(
            "7", media, [this] { return Task<Result<MediaFile>>::FromValue(Target); },
            [this] { return Task<Result<MediaFile>>::FromValue(Confirmation); }, Folder.Path + "/temporary"));
    }
    ErrorPtr Upload() { return MainLoop::RunUntilEnd(Uploader->Upload()); }

    // The order of the fields matters: the server's handler reads Status and Delay, Photo needs
    // the folder's path and Target the server's address, so those have to exist first.
    Testing::TemporaryFolder Folder;
    std::atomic<int> Status = 200;
    std::atomic<int> Delay = 0;
    Testing::ScriptedServer Server{[this](auto& connection, auto const&) {
        connection.Wait(std::chrono::milliseconds(Delay.load()));
        connection.Answer(Status, "");
    }};
    MediaData Photo{MediaType::Image, Folder.Path + "/photo.jpg", nullptr};
    Result<MediaFile> Target{MediaFile{.Upload = {Server.Url("/target")}}};
    Result<MediaFile> Confirmation{MediaFile{.Url = "stored"}};
    std::shared_ptr<MediaUploader> Uploader;
    std::string Events;

private:
    // Declared last and therefore destroyed first, while the uploader and the string that the
    // handlers write to still exist.
    Subscriptions _listeners;
};

}

TEST_CASE("An upload that failed goes on where it stopped")
{
    Storage storage;
    // Without a target nothing can be sent, so this attempt leaves no request on the server.
    storage.Target = Error::IOError();
    CHECK(storage.Upload() == Error::IOError());
    storage.Target = MediaFile{.Upload = {storage.Server.Url("/target")}};

    storage.Status = 403;
    CHECK(storage.Upload()->Message == "Forbidden");
    CHECK(storage.Uploader->Error()->StatusCode == 403);

    storage.Status = 200;
    // The file itself arrives this time and just the confirmation fails. The uploader must
    // remember that, and must not offer a file yet.
    storage.Confirmation = Error::MediaNotReady();
    CHECK(storage.Upload() == Error::MediaNotReady());
    CHECK(!storage.Uploader->File());

    storage.Confirmation = MediaFile{.Url = "stored"};
    storage.Events.clear();
    CHECK(!storage.Upload());
    CHECK(!storage.Uploader->Error());
    CHECK(storage.Uploader->File()->Url == "stored");
    CHECK(storage.Events == "stored;");

    // Four calls make two requests: the first ended before sending, the second was refused, the
    // third arrived, and the fourth merely asked for the confirmation again.
    auto const requests = storage.Server.Requests();
    REQUIRE(requests.size() == 2); // The refused one and the one that arrived.
    CHECK(requests.back().Method == "PUT");
    // The note is gone and the width fell from 5000 to 2048, so what was sent is a smaller picture
    // written anew and not the file from the disk.
    CHECK(requests.back().Body.find("home") == std::string::npos);
    CHECK(ImageDimensionUtils::ReadImageDimensions(requests.back().Body).Value().Width == 2048);
    CHECK(requests.back().Header("authorization").empty());
}

TEST_CASE("One upload runs at a time, and a cancelled one says nothing about the next")
{
    Storage storage;
    storage.Delay = 60'000; // Cut short when the server ends.
    auto const first = storage.Uploader->Upload();
    CHECK(storage.Upload() == Error::MediaUploadProcessingAlready());
    // Cancelling has to hit a transfer that is under way, so the test waits until the server has
    // seen the request.
    MainLoop::RunUntil([&] { return !storage.Server.Requests().empty(); });

    storage.Events.clear();
    storage.Uploader->Cancel();
    storage.Delay = 0;
    auto const second = storage.Uploader->Upload();
    // The cancelled upload tells its failure through its own task. An "error" event here would
    // look as if it belonged to the second upload, which is why the events below hold none.
    CHECK(MainLoop::RunUntilEnd(first)->Message.starts_with("Upload failed: "));
    CHECK(!MainLoop::RunUntilEnd(second));
    CHECK(storage.Events == "cancelled;stored;");

    storage.Delay = 60'000; // Cut short when the server ends.
    storage.Events.clear();
    storage.Uploader = storage.Make(storage.Photo).Value();
    auto const last = storage.Uploader->Upload();
    // The test lets go of the uploader in the middle of a transfer. The task must still complete,
    // and the temporary folder must go.
    storage.Uploader.reset();
    MainLoop::RunUntil([&] { return last.IsCompleted(); });
    CHECK(!IOUtils::FileExists(storage.Folder.Path + "/temporary"));
}

TEST_CASE("Only photos and videos that aren't too large are taken")
{
    Storage storage;
    auto const make = [&](char const* name, int64_t size) {
        auto const path = storage.Folder.Path + "/" + name;
        // The file is stretched to its size without writing contents, which makes even the largest
        // case cheap. It also shows that the validator judges a file by its size and not by its
        // bytes.
        CHECK(IOUtils::FileWrite(path, ""));
        std::filesystem::resize_file(path, uintmax_t(size));
        return path;
    };
    auto const picture = std::make_shared<Stage::Texture>(2, 2, std::vector<uint32_t>(4, 0xff00ff00), true);
    auto const unreadable = Stage::Texture::CreateTarget(2, 2);
    struct Case {
        MediaData Media;
        // Null means that the media is accepted.
        ErrorPtr Wanted;
    };
    // The limits themselves still pass and one byte more doesn't. A video may exceed the limit for
    // images, and a file that is too large is refused even if a picture comes with it.
    for (auto const& [media, wanted] : {
             Case{{MediaType::Image, "", picture}, nullptr},
             Case{{MediaType::Image, "", unreadable}, Error::MediaEncodingFailed()},
             Case{{MediaType::Image, " ", nullptr}, Error::MediaInvalid()},
             Case{{MediaType::Image, make("a", MediaValidator::ImageSizeLimit), nullptr}, nullptr},
             Case{{MediaType::Image, make("b", MediaValidator::ImageSizeLimit + 1), nullptr}, Error::MediaTooLarge()},
             Case{{MediaType::Image, make("f", MediaValidator::ImageSizeLimit + 1), picture}, Error::MediaTooLarge()},
             Case{{MediaType::Video, make("c", MediaValidator::ImageSizeLimit + 1), nullptr}, nullptr},
             Case{{MediaType::Video, make("d", MediaValidator::VideoSizeLimit + 1), nullptr}, Error::MediaTooLarge()},
             Case{{MediaType::Video, make("e", 0), nullptr}, Error::MediaInvalid()},
             Case{{MediaType::None, "a", nullptr}, Error::MediaInvalid()},
             Case{{MediaType::Audio, "a", nullptr}, Error::InvalidParameters()},
         })
        CHECK(MediaValidator::Validate(media) == wanted);

    CHECK(storage.Make({}).Error()->Message.starts_with("Media validation failed, "));
    CHECK(!storage.Make({MediaType::Image, "", picture}).HasError());
}

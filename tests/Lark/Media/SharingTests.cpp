/*
 * Shares texts, links and pictures and looks at what reaches the device. With a share sheet, the
 * simulated one records what it was given; without one, the app shows its own choices, which copy
 * a link or save pictures to the downloads folder. Each sharing is a task that must complete, even
 * when the user backs out.
 */
#include <doctest/doctest.h>

#include "Core/IOUtils.h"
#include "Core/TemporaryFolder.h"
#include "Device/Clipboard.h"
#include "Device/ShareSheet.h"
#include "Lark/AppTest.h"
#include "Lark/Media/Services/SharingService.h"
#include "Stage/Drawing/Texture.h"

using namespace Lark;
using namespace Lark::Media::SharingService;
using Testing::AppTest;

TEST_CASE_FIXTURE(AppTest, "Only a web address is shared as a link, with its subject")
{
    // A reference, so the entries added by the sharings below are seen through it.
    auto const& shown = Phone<Device::SimulatedShareSheet>().Shown;
    struct {
        std::string Text;
        std::string SharedText;
        std::string SharedUrl;
    } const cases[]{
        {"https://lark.example/r/7", "My round", "https://lark.example/r/7"},
        {"ftp://lark.example", "ftp://lark.example", ""},
        {"lark.example", "lark.example", ""},
    };
    for (auto const& test : cases) {
        auto const sharing = Share(test.Text, "Test", {.Subject = "My round"});
        REQUIRE(WaitUntil([&] { return sharing.IsCompleted(); }));
        // For a web address the subject becomes the text and the address goes along separately.
        // Otherwise the text itself is shared, the subject is dropped and the address stays empty.
        CHECK(shown.back().Text == test.SharedText);
        CHECK(shown.back().Url == test.SharedUrl);
    }
}

TEST_CASE_FIXTURE(AppTest, "Without a share sheet a link is copied, and pictures of one name are all saved")
{
    SignIn();
    Testing::TemporaryFolder const downloads;
    Phone<Device::SimulatedShareSheet>().Exists = false;
    Phone<Device::SimulatedShareSheet>().Downloads = downloads.Path;

    auto const closed = Share("https://lark.example/r/7", "Test");
    REQUIRE(Sees("Copy link"));
    // Going back without a choice has to complete the task too, or its caller would wait for ever.
    PressBack();
    CHECK(WaitUntil([&] { return closed.IsCompleted(); }));
    Settle();

    auto const copied = Share("https://lark.example/r/7", "Test");
    Tap("Copy link");
    CHECK(WaitUntil([&] { return copied.IsCompleted(); }));
    CHECK(Device::Clipboard::Get().GetText() == "https://lark.example/r/7");
    CHECK(Sees("Copied"));
    Tap("OK");
    Settle();

    auto const picture = std::make_shared<Stage::Texture>(1, 1, std::vector<uint32_t>{0xff00ff00}, /*isReadable=*/true);
    // The name tries to leave the folder, and just its last part may count. The same picture is
    // given twice, so the second file needs a number to keep the first from being overwritten.
    auto const saved = Share("", "Test", {.Images = {picture, picture}, .FileName = "../card"});
    Tap("icon:arrow_downward");
    CHECK(WaitUntil([&] { return saved.IsCompleted(); }));
    CHECK(IOUtils::FileExists(downloads.Path + "/card.png"));
    CHECK(IOUtils::FileExists(downloads.Path + "/card (2).png"));
}

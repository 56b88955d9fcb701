// The longest frame that a golfer waits for, in processor time of the UI thread and without the server's part. The
// triangles are counted, the GPU's work isn't.
#include <ctime>
#include <filesystem>

#include <fmt/format.h>

#include "Core/TemporaryFolder.h"
#include "Device/Gallery.h"
#include "Device/HttpClient.h"
#include "Lark/Chat/ChatTest.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "ScreenBenchmarks/Instructions.h"
#include "Stage/Drawing/DrawList.h"
#include "Stage/Drawing/Jpeg.h"
#include "Stage/ScreenReader.h"

using namespace Lark;
using namespace Lark::Benchmarks;

namespace {

constexpr double FrameGoal = 16; // Milliseconds.
constexpr int PictureCount = 5000;

double ProcessorMilliseconds()
{
    // This clock counts the calling thread alone, so neither sleeping nor the work of other
    // threads adds to it.
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// The server answers on this thread, as soon as it is asked.
class TimedServer final : public Device::HttpClient {
public:
    // Takes the place of the present client and keeps it, to pass requests on. The destructor puts
    // it back.
    TimedServer() : _server(SetStandIn(this)) {}
    ~TimedServer() override { SetStandIn(_server); }

    Task<Device::HttpResult> Send(Device::HttpRequest request, CancellationToken token) override
    {
        // Adds up what the server uses of this thread's time, which Frame then takes off.
        auto const start = ProcessorMilliseconds();
        auto answer = _server->Send(std::move(request), std::move(token));
        Milliseconds += ProcessorMilliseconds() - start;
        return answer;
    }
    bool Configure(Device::HttpSettings settings) override { return _server->Configure(std::move(settings)); }

    double Milliseconds = 0;

private:
    Device::HttpClient* _server;
};

// A photo as phones take them: 12 megapixels, with detail all over.
std::string TakePhoto()
{
    constexpr int Width = 4032, Height = 3024;
    std::vector<uint32_t> pixels;
    pixels.reserve(std::size_t(Width) * Height);
    uint32_t noise = 1;
    for (int i = 0; i < Width * Height; ++i) {
        noise = noise * 1664525 + 1013904223;
        // The top five bits of the noise add up to 31 to a gradient of up to 199. Light is thus at
        // most 230 and stays within its eight bits, as does 255 - light.
        auto const light = uint32_t(i % Width * 200 / Width) + (noise >> 27);
        pixels.push_back(0xff000000 | light << 16 | (255 - light) << 8 | uint32_t(i / Width * 200 / Height));
    }
    return Stage::Jpeg::Encode(Stage::Texture(Width, Height, std::move(pixels), /*isReadable=*/true), 90);
}

struct FrameTest : Chat::ChatTest {
    FrameTest()
    {
        Gallery->Save("", "photo0.jpg", TakePhoto());
        // Hard links give the other 4,999 names to the same file, so the photo is encoded and
        // stored only once. It has to exist before it can be linked.
        for (int i = 1; i < PictureCount; ++i)
            std::filesystem::create_hard_link(
                Folder.Path + "/photo0.jpg", fmt::format("{}/photo{}.jpg", Folder.Path, i));
    }

    void Frame()
    {
        // Both clocks are read before the step. If a frame takes 20 ms and the server 6 of them,
        // 14 count.
        auto const server = Server.Milliseconds;
        auto const start = ProcessorMilliseconds();
        auto& scene = GetScene();
        auto const drawn = scene.DrawnFrames();
        scene.Step();
        // The triangles are built only if the step has drawn something, so an idle frame costs
        // just its step.
        if (scene.DrawnFrames() != drawn)
            _list.Build(scene, Stage::View::WholeScreen(scene));
        Longest = std::max(Longest, ProcessorMilliseconds() - start - (Server.Milliseconds - server));
    }
    // Its steps are measured too, unlike those of FindNode.
    Stage::Node* Seen(std::string_view name)
    {
        auto const found = Stage::ScreenReader::FindNodes(GetScene(), name);
        return found.empty() ? nullptr : found.front().Node;
    }
    void Frames(int count)
    {
        while (count-- > 0)
            Frame();
    }
    void TapText(std::string_view text)
    {
        std::vector<Stage::ScreenReader::Seen> found;
        // The search runs between frames and isn't measured. The limit turns a text that never
        // comes into a failure that shows the screen.
        for (int frame = 0; found.empty(); ++frame) {
            REQUIRE_MESSAGE(frame < 100'000, text, " isn't in\n", Screen());
            Frame();
            found = Stage::ScreenReader::FindText(GetScene(), text);
        }
        Frames(30); // It may still be moving.
        // The text is looked for again, since its place may have changed during those frames.
        Touch(Stage::ScreenReader::FindText(GetScene(), text).front().Area.Center());
    }
    // The node has to be on the screen already, so callers wait for it with Seen first.
    void TapTile(std::string_view name) { Touch(Seen(name)->WorldRect().Center()); }
    void Touch(Stage::Vec2 place)
    {
        auto& input = GetScene().GetInput();
        input.ForgetLastTap();
        input.PointerDown(0, place);
        // The finger rests for four frames, and four more let the screen answer. All of them count
        // towards Longest.
        Frames(4);
        input.PointerUp(0, place);
        Frames(4);
    }
    // Flings the list that a node lies in, back and forth.
    void Fling(std::string_view name)
    {
        auto const list = Seen(name)->GetComponentInParent<Controls::ListScrollRect>();
        REQUIRE(list);
        // Slowly and then fast in one direction, and fast back again.
        for (auto const speed : {6000.f, 20000.f, -20000.f}) {
            list->SetVelocity({0, speed});
            Frames(90);
        }
        list->SetVelocity({}); // The next touch would only stop it.
        Frames(30);
    }
    void Report(std::string_view what)
    {
        fmt::print(
            "{}: the longest frame takes {:.1f} ms of processor time (goal: at most {})\n", what, Longest, FrameGoal);
        CHECK(Longest <= FrameGoal);
    }

    // The order of these members matters: the gallery needs the folder's path, and is gone before
    // the folder is.
    Testing::TemporaryFolder Folder;
    Device::StandIn<Device::FolderGallery> Gallery{Folder.Path};
    TimedServer Server;
    // The maximum since a test last set it to 0, which it does before each part that it reports.
    double Longest = 0;

private:
    Stage::DrawList _list;
};

}

TEST_CASE_FIXTURE(FrameTest, "An opened gallery of 5,000 pictures, and a posted photo of 12 megapixels")
{
    GetScene().RequestDraw();
    Frames(60); // The home page, to which a posted photo leads back, has been drawn.
    Open("/writepost/SocialFeed");
    Settle();
    Frames(60);
    // Opening the page and settling don't count towards the gallery.
    Longest = 0;
    TapTile("AddMedia");
    TapText("Choose");
    while (!Seen("GalleryPicker/First"))
        Frame();
    Frames(60);
    Fling("GalleryPicker/First");
    Report("An opened and flung gallery of 5,000 pictures");

    Longest = 0;
    TapTile("GalleryPicker/First");
    while (!Seen("Chosen"))
        Frame();
    Frames(30);
    TapText("Post");
    // The picture disappears once the post is sent off. The 300 frames after that catch the work
    // that follows.
    while (Seen("Chosen"))
        Frame();
    Frames(300);
    Report("A chosen and posted photo of 12 megapixels");
}

TEST_CASE_FIXTURE(FrameTest, "A flung chat")
{
    for (int i = 0; i < 300; ++i)
        Say(i % 3 == 0 ? "nora.lindqvist" : "amina.yusuf", Private,
            "Shall we play the back nine, too? " + std::to_string(i));
    Open("/conversation/" + Private);
    Frames(120);
    Longest = 0; // Opening is measured with the other routes.
    Fling("Messages");
    Report("A flung chat of 300 messages");
}

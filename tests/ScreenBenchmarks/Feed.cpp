// A flung feed, with a picture in every other post.
#include <cstdio>

#include "Backend/Database.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Social/Screens/Feeds/FeedContentFiller.h"
#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;

namespace {

struct FeedBenchmark : Testing::AppTest {
    void OpenFeed(int posts)
    {
        // Post i is i seconds old, which puts post 0 first by time. Odd numbers get the picture.
        // Filler is found only at the end, so nothing may scroll before this has run.
        auto const author = Server.UserId("maja.forsell");
        for (int i = 0; i < posts; ++i) {
            Server.Db().Execute(
                "INSERT INTO Posts (CreatorId, Time, Type, Body, File) VALUES (?1, unixepoch() - ?2, "
                "iif(?2 % 2, 'image', 'text'), 'Round ' || ?2 || ': windy on the back nine, and the putts "
                "would not drop. #golf', iif(?2 % 2, 'posts/photo.png', NULL))",
                author, i);
        }
        SignIn();
        Open("/feed");
        Settle();
        Filler = Canvas()->GetComponentInChildren<Social::FeedContentFiller>();
    }

    void Frame(float speed)
    {
        // The speed is set anew for each frame, so the fling doesn't run out while it is measured.
        Filler->ScrollRect().SetVelocity({0, speed});
        DrawFrames(*this);
    }

    int64_t BytesAfter(int posts)
    {
        // Scrolls until the last row in use has reached the given index. The feed has to hold more
        // posts than that, or the loop wouldn't end.
        while (Filler->ScrollRect().Pool.InUse().back()->Index < posts)
            Frame(60000);
        Settle();
        return HeapBytes();
    }

    Social::FeedContentFiller* Filler = nullptr;
};

}

TEST_CASE_FIXTURE(FeedBenchmark, "A flung feed")
{
    constexpr int Frames = 300;
    OpenFeed(200);
    BytesAfter(20); // Rows and glyphs have been made.
    auto const instructions = CountInstructions([this] {
        for (int i = 0; i < Frames; ++i)
            Frame(6000);
    });
    CheckInstructions("A frame of a flung feed", instructions / Frames, 3'000'000);
}

TEST_CASE_FIXTURE(FeedBenchmark, "The memory of a long feed")
{
    OpenFeed(2100);
    auto const few = BytesAfter(200);
    // The feed only moves forward, so the smaller number has to be measured first. The 100 posts
    // beyond 2000 keep its end out of reach.
    auto const many = BytesAfter(2000);
    auto const ratio = double(many) / double(few);
    std::printf("The heap: %.1f MB after 200 posts, %.1f MB after 2000, ratio %.2f (goal: at most 1.2)\n",
        double(few) / 1e6, double(many) / 1e6, ratio);
    CHECK(ratio <= 1.2);
}

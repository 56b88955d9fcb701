// What the stage promises of its speed. A list's frames end with the triangles: the GPU's work isn't measured.
#include <cstdio>
#include <cstdlib>

#include "Benchmarks/Benchmarks.h"
#include "Core/MainLoop.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Controls/Lists/ListRows.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/DrawList.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Scene.h"
#include "Stage/Templates/Template.h"
#include "Stage/Text/Label.h"

using namespace Lark;
using namespace Lark::Stage;

namespace {

// Counted for each thread apart, so work on other threads doesn't disturb a measurement. It starts
// from a constant, so malloc can use it before any initializer has run.
thread_local int64_t Allocations = 0;

// A scene with a canvas, on a clock that moves a sixtieth of a second a frame however long the
// frame really takes. The scene is declared before the root, so it's there when the node is
// created.
struct Screen {
    Screen()
    {
        MainLoop::SteerClock(1.0 / 60);
        Root->AddComponent<Canvas>();
    }
    ~Screen() { MainLoop::SteerClock(0); }

    Scene TheScene{{1080, 1920}};
    Node* Root = Node::Create("Canvas");
};

// There is one scene at a time, so the screens of the two sizes take turns. The fastest run of each counts.
template<typename ScreenType, typename Run>
std::pair<double, double> CompareSizes(int few, int many, Run const& run)
{
    std::pair<double, double> best(1e9, 1e9);
    for (int i = 0; i < 6; ++i) {
        // Each size travels with a pointer to its own best time, so one loop serves both.
        for (auto const& [size, result] : {std::pair(few, &best.first), std::pair(many, &best.second)}) {
            // Building the screen isn't timed. The three runs share it, so each goes on from where
            // the last one stopped.
            ScreenType screen(size);
            for (int j = 0; j < 3; ++j)
                *result = std::min(*result, Benchmarks::Seconds([&] { run(screen); }));
        }
    }
    return best;
}

// Compares making and destroying a button with borrowing one from the pool. Both sides attach it
// to the screen and activate it, so the difference lies in where it comes from and goes to.
bool MeasurePool()
{
    constexpr double Goal = 0.2;
    constexpr int Count = 500;
    Screen const screen;
    constexpr char Name[] = "Controls/PrimaryButton";
    // Puts a button into the pool first, so that making it isn't timed as pooling.
    PoolingSystem::Release(PoolingSystem::Get(Name));
    // Gives each node back before taking the next, so the pool needs no more than one button.
    auto const use = [&](auto const& take, auto const& giveBack) {
        for (int i = 0; i < Count; ++i) {
            auto const node = take();
            node->SetParent(screen.Root);
            node->SetActive(true);
            giveBack(node);
        }
    };
    auto const [copied, pooled] = Benchmarks::Compare(
        10,
        [&] {
            use([&] { return Templates::Instantiate(Name); }, [](Node* node) { node->DestroyNow(); });
            screen.Root->GetScene().Step(); // Frees the memory.
        },
        [&] { use([&] { return PoolingSystem::Get(Name); }, [](Node* node) { PoolingSystem::Release(node); }); });
    std::printf("A button: a copy takes %.1f us, one from the pool %.2f us, ratio %.3f (goal: at most %.1f)\n",
        copied / Count * 1e6, pooled / Count * 1e6, pooled / copied, Goal);
    return pooled <= Goal * copied;
}

// Cards of ten nodes each, as screens have them.
class LabelScreen : public Screen {
public:
    explicit LabelScreen(int nodes)
    {
        Root->AddComponent<VerticalLayoutGroup>();
        // A card and its nine labels make ten nodes: 20 nodes are 2 cards, 2000 are 200. The
        // canvas isn't counted.
        for (int i = 0; i < nodes / 10; ++i) {
            auto const card = Node::Create("Card", Root);
            card->AddComponent<Box>();
            card->AddComponent<HorizontalLayoutGroup>();
            // The last label made is the one that Change works on, so a screen needs at least 10
            // nodes.
            for (int j = 0; j < 9; ++j)
                _label = Node::Create("Label", card)->AddComponent<Label>();
            _label->SetText("0000");
        }
        // The first layout of the whole screen is done here, so that it isn't timed with the
        // changes.
        TheScene.Step();
        TheScene.Step();
    }
    void Change(int times)
    {
        for (int i = 0; i < times; ++i) {
            // From 1000 to 9999, so the text keeps four digits: after 9999 comes 1000. The number
            // lives on between runs, so every call brings a new text.
            _label->SetText(std::to_string(1000 + ++_number % 9000));
            TheScene.Step();
            _label->GetMesh(1);
        }
    }

private:
    Label* _label = nullptr;
    int _number = 0;
};

// One label changes on both screens, so the time shouldn't grow with the nodes around it.
bool MeasureLabel()
{
    constexpr double Goal = 1.2; // The same, as exactly as that can be measured.
    constexpr int Count = 300;
    auto const [few, many] = CompareSizes<LabelScreen>(20, 2000, [](LabelScreen& screen) { screen.Change(Count); });
    std::printf(
        "One changed label: %.1f us on a screen of 20 nodes, %.1f us on one of 2000, ratio %.2f (goal: at most %.1f)\n",
        few / Count * 1e6, many / Count * 1e6, many / few, Goal);
    return many <= Goal * few;
}

// Feeds the list with golfers and counts how often it asks for a row.
class Rows : public Component, public Controls::IContentFiller {
public:
    struct Golfer {
        std::string Name;
        std::string Club;
    };
    std::vector<Golfer> Golfers;
    int64_t Requests = 0;

    // A null node means that there's none to reuse, so a row is made from the template. A reused
    // row still shows another golfer, so its data is set in either case.
    Node* GetListItem(int index, int, Node* obj) override
    {
        ++Requests;
        if (!obj)
            obj = Templates::Instantiate("Controls/ListRow");
        auto const& golfer = Golfers[std::size_t(index)];
        obj->GetComponent<Controls::UIListObject>()->SetData(
            golfer.Name, golfer.Club, {}, /*selected=*/index % 7 == 0, Sprites::Load("position"));
        return obj;
    }
    int GetItemCount() override { return int(Golfers.size()); }
    // With a single type, any row can be reused for any golfer.
    int GetItemType(int) override { return 0; }
};

class ListScreen : public Screen {
public:
    explicit ListScreen(int rows)
    {
        auto const view = Node::Create("View", Root);
        view->Stretch();
        auto const content = Node::Create("Content", view);
        content->SetAnchors({0, 1}, {1, 1});
        _rows = view->AddComponent<Rows>();
        // No two rows have the same text.
        for (int i = 0; i < rows; ++i)
            _rows->Golfers.push_back(
                {"Nora Lindqvist " + std::to_string(i), "Royal Golf Club of Skagen, member " + std::to_string(i)});
        _list = view->AddComponent<Controls::ListScrollRect>();
        _list->Content = content;
        // The list is given the node, and Rows sits on that node as a component.
        _list->ContentFillerInterface = view;
        _list->Spacing = 12;
        // Makes the first rows before any run is timed.
        Fling(400);
    }
    // Keeps the list moving: near the top it's sent one way, near the bottom the other. The speed
    // is set again in every frame, so the fling doesn't die down, and the direction is kept for
    // the next call.
    void Fling(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            if (_list->SpaceAbove() <= 500)
                _speed = 6000;
            else if (_list->SpaceBelow() <= 500)
                _speed = -6000;
            _list->SetVelocity({0, _speed});
            TheScene.Step();
            _drawList.Build(TheScene, View::WholeScreen(TheScene));
        }
    }
    // Frames without movement and without triangles, to learn what a frame allocates anyway.
    void Rest(int frames)
    {
        _list->StopMovement();
        for (int i = 0; i < frames; ++i)
            TheScene.Step();
    }
    int64_t Requests() const { return _rows->Requests; }

private:
    Rows* _rows;
    Controls::ListScrollRect* _list;
    DrawList _drawList;
    float _speed = 6000;
};

bool MeasureList()
{
    constexpr double Goal = 1.3; // Rows seen for the first time also correct the estimated length, whatever it is.
    constexpr int AllocationsGoal = 8; // Shaping takes three for each of the two texts.
    constexpr int Frames = 600;
    auto const [few, many] = CompareSizes<ListScreen>(100, 10000, [](ListScreen& screen) { screen.Fling(Frames); });
    std::printf("A frame of a flung list: %.1f us with 100 rows, %.1f us with 10000, ratio %.2f (goal: at most %.1f)\n",
        few / Frames * 1e6, many / Frames * 1e6, many / few, Goal);

    auto const count = [](auto const& run) {
        auto const before = Allocations;
        run();
        return Allocations - before;
    };
    // Made only after CompareSizes has destroyed its screens, as there is one scene at a time.
    ListScreen large(10000);
    // The constructor has already asked for rows, so only the difference counts.
    auto const requests = large.Requests();
    auto const flung = count([&] { large.Fling(Frames); });
    auto const rows = large.Requests() - requests;
    auto const rested = count([&] { large.Rest(Frames); });
    // With 5000 allocations flung, 200 at rest and 800 rows it's 6. Only the fling builds
    // triangles, so whatever that allocates is charged to the rows too.
    auto const perRow = double(flung - rested) / double(rows);
    std::printf("It allocated memory %.2f times for each of %lld rows that came into view (goal: at most %d)\n", perRow,
        static_cast<long long>(rows), AllocationsGoal);
    return many <= Goal * few && perRow <= AllocationsGoal;
}

// Counts frames instead of time. The constructor may have drawn some, so the count from before is
// subtracted.
bool MeasureIdleScreen()
{
    LabelScreen screen(2000);
    auto const before = screen.TheScene.DrawnFrames();
    for (int i = 0; i < 300; ++i)
        screen.TheScene.Step();
    auto const drawn = screen.TheScene.DrawnFrames() - before;
    std::printf("A screen at rest drew %d of 300 frames (goal: none)\n", int(drawn));
    return drawn == 0;
}

}

// Counts for the whole program, the text libraries included; the cost is the same for all that is compared.
extern "C" {

// The allocator of glibc under its inner names. The functions below hand everything on to it, so
// free needs no replacement.
void* __libc_malloc(std::size_t size);
void* __libc_calloc(std::size_t count, std::size_t size);
void* __libc_realloc(void* memory, std::size_t size);

[[gnu::visibility("default")]] void* malloc(std::size_t size) noexcept
{
    ++Allocations;
    return __libc_malloc(size);
}
[[gnu::visibility("default")]] void* calloc(std::size_t count, std::size_t size) noexcept
{
    ++Allocations;
    return __libc_calloc(count, size);
}
// Counts as one allocation even if the block grows in place.
[[gnu::visibility("default")]] void* realloc(void* memory, std::size_t size) noexcept
{
    ++Allocations;
    return __libc_realloc(memory, size);
}
}

bool Benchmarks::MeasureStage()
{
    // The array makes all four run and print their results. A chain of && would stop at the first
    // that misses its goal.
    bool const results[] = {MeasurePool(), MeasureLabel(), MeasureList(), MeasureIdleScreen()};
    return std::all_of(std::begin(results), std::end(results), [](bool isGood) { return isGood; });
}

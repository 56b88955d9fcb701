#pragma once

#include "Core/Deadline.h"
#include "Core/MainLoop.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Input/Input.h"
#include "Stage/Scene.h"
#include "Stage/ScreenReader.h"

#include <string>
#include <string_view>

#include <doctest/doctest.h>

namespace Lark::Stage {

// A scene with a root canvas of 1080 x 1920, and a clock that moves by a sixtieth of a second a frame.
class StageTest {
public:
    StageTest() { Root->AddComponent<Canvas>(); }
    ~StageTest() { Root->DestroyNow(); }

    void Step(int frames = 1)
    {
        for (int i = 0; i < frames; ++i)
            TheScene.Step();
    }
    void Wait(float seconds) { Step(int(seconds * 60 + 0.5f)); }

    // Frames go on until it is so, while other threads work. False when it takes too long.
    template<typename Condition>
    bool WaitUntil(Condition const& condition)
    {
        return Testing::Eventually(condition, [this] { Step(); });
    }

    // What a person does with a finger, frame by frame.
    void Press(Vec2 position, int id = 0)
    {
        TheScene.GetInput().ForgetLastTap();
        TheScene.GetInput().PointerDown(id, position);
        Step();
    }
    void Move(Vec2 position, int id = 0)
    {
        TheScene.GetInput().PointerMove(id, position);
        Step();
    }
    void Release(Vec2 position, int id = 0)
    {
        TheScene.GetInput().PointerUp(id, position);
        Step(2);
    }
    void Tap(Vec2 position)
    {
        Press(position);
        Release(position);
    }
    // Follows the last tap after a moment without a look at the screen, like the second half of a double tap.
    void TapAgain(Vec2 position, float seconds = 0.15f)
    {
        Wait(seconds);
        TheScene.GetInput().PointerDown(0, position);
        Step();
        Release(position);
    }
    void Tap(Node* node) { Tap(node->WorldRect().Center()); }
    // A text that can be seen, alone or as a part of a longer one. "icon:search" is an icon.
    void Tap(std::string_view text)
    {
        Step(); // Lays out what is new.
        auto const found = ScreenReader::FindText(TheScene, text);
        CAPTURE(ScreenReader::Describe(TheScene));
        REQUIRE_MESSAGE(!found.empty(), text, " doesn't show");
        auto const cover = ScreenReader::FindCover(TheScene, found.front());
        REQUIRE_MESSAGE(!cover, text, " is covered by ", cover->Path());
        Tap(found.front().Area.Center());
    }
    bool Shows(std::string_view text)
    {
        Step();
        return !ScreenReader::FindText(TheScene, text).empty();
    }
    void Drag(Vec2 from, Vec2 to, int frames = 10)
    {
        Press(from);
        for (int i = 1; i <= frames; ++i)
            Move(Lerp(from, to, float(i) / float(frames)));
        Release(to);
    }

private:
    struct SteeredClock {
        SteeredClock() { MainLoop::SteerClock(1.0 / 60); }
        ~SteeredClock() { MainLoop::SteerClock(0); }
    } _clock;

public:
    Scene TheScene{{1080, 1920}};
    Node* Root = Node::Create("Canvas");
};

// A child with a size, whose place is counted from the parent's upper left corner.
inline Node* AddBox(Node* parent, std::string name, float x, float y, float width, float height)
{
    auto const node = Node::Create(std::move(name), parent);
    node->SetAnchors({0, 1}, {0, 1});
    node->SetPivot({0, 1});
    node->SetSize({width, height});
    node->SetAnchoredPosition({x, -y});
    return node;
}

}

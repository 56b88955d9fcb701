#pragma once

#include "Core/Event.h"
#include "Core/Handle.h"
#include "Stage/Node.h"
#include "Stage/Routine.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace Lark::Stage {

class Building;
class Input;
class LayoutQueue;
class Renderer;
class TweenRunner;

struct ScreenSize {
    int Width = 1080;  // Pixels.
    int Height = 1920;

    friend constexpr bool operator==(ScreenSize const&, ScreenSize const&) = default;
};

// The tree of all nodes, and the frame loop that updates and draws it.
//
// The current scene is the most recently created one that still exists. Each test creates its own. The steps of a
// frame: input and gestures; OnStart and OnUpdate; posted continuations, then routines and tweens; OnLateUpdate;
// layout; OnBeforeDraw; drawing if something changed; end-of-frame waits; deferred destruction.
class Scene {
public:
    explicit Scene(ScreenSize size = {});
    ~Scene();
    Scene(Scene const&) = delete;
    Scene& operator=(Scene const&) = delete;

    static Scene& Current();
    static bool HasCurrent();

    // Runs one frame, as MainLoop::StepFrame does while there is a scene. Time comes from MainLoop's clock.
    void Step();

    double RealTime() const { return _realTime; } // Seconds since the scene began; neither scales nor pauses.
    double GameTime() const { return _gameTime; }
    float RealDelta() const { return _realDelta; } // Length of the last frame.
    float GameDelta() const { return _gameDelta; }
    float TimeScale = 1; // 0 stops the game time.
    int FrameRate = 60; // The maximum frames per second, for the code that runs the loop.

    ScreenSize const& Screen() const { return _screen; }
    void SetScreen(ScreenSize size); // Pixels; lays out everything again.
    Event<> OnScreenChanged;

    std::span<NodePtr const> Roots() const { return _roots; }
    Node* Find(std::string_view path) const; // "Canvas/Header/Title"

    // Marks the screen as needing a redraw. The stage's own classes call it automatically.
    void RequestDraw() { _needsDraw = true; }
    uint64_t DrawnFrames() const { return _drawnFrames; }

    // Once a frame, after the layout and before the drawing.
    Event<> OnBeforeDraw;

    Input& GetInput() const { return *_input; }
    TweenRunner& Tweens() const { return *_tweens; }
    LayoutQueue& GetLayoutQueue() const { return *_layout; }
    // Draws the frames. None leaves them undrawn, which is enough for most tests.
    void SetRenderer(std::shared_ptr<Renderer> renderer);
    Renderer* GetRenderer() const { return _renderer.get(); }

private:
    friend class Component;
    friend class Node;
    friend class Building;

    void RunFrame();
    void AddToUpdates(Component* component);
    void RunUpdates();
    void RunLateUpdates();
    void RunRoutines(bool isEndOfFrame);
    void Resume(RunningRoutine& routine);
    void Draw();
    void Bury();

    ScreenSize _screen;
    uint64_t _frameNumber = 0;
    double _realTime = 0;
    double _gameTime = 0;
    float _realDelta = 0;
    float _gameDelta = 0;
    bool _needsDraw = true;
    uint64_t _drawnFrames = 0;

    std::vector<NodePtr> _roots;
    std::vector<Component*> _starts; // Enabled for the first time.
    std::vector<Component*> _updates; // Components that don't override the callback are removed during the loop.
    std::vector<Component*> _lateUpdates;
    std::vector<std::shared_ptr<RunningRoutine>> _routines;
    std::vector<Handle<Component>> _unfinished; // Attached while building.
    std::vector<Handle<Component>> _changed; // Scratch space for activating and deactivating nodes.
    int _buildings = 0;

    std::vector<Handle<Node>> _dyingNodes; // To be destroyed at the end of the frame.
    std::vector<Handle<Component>> _dyingComponents;
    std::vector<NodePtr> _deadNodes; // Destroyed; their memory is freed at the end of the frame.
    std::vector<std::unique_ptr<Component>> _deadComponents;

    std::unique_ptr<Input> _input;
    std::unique_ptr<TweenRunner> _tweens;
    std::unique_ptr<LayoutQueue> _layout;
    std::shared_ptr<Renderer> _renderer;
    Scene* _previous;
    double _startTime;
};

// While one of these exists, OnCreate and OnEnable of new components are deferred, so that they see a complete node.
class Building {
public:
    explicit Building(Scene& scene);
    ~Building();
    Building(Building const&) = delete;

    // Makes the components attached so far a prototype for copies: their lifecycle callbacks never run.
    void KeepAsModel();

private:
    Scene& _scene;
    std::size_t _first; // Of the scene's unfinished components.
};

}

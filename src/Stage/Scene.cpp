/*
 * Runs the frame loop and decides when components start, update and are freed. Scenes form a
 * chain: a new one takes over the main loop, and its destructor hands it back to the previous one.
 * Components wait in _starts for their first frame and move on to the update lists, which hold raw
 * pointers, so Bury takes the destroyed ones out before it frees their memory. Building gathers
 * new components, and the outermost one creates and enables them together.
 */
#include "Stage/Scene.h"

#include "Core/MainLoop.h"
#include "Core/UnhandledExceptions.h"
#include "Stage/Component.h"
#include "Stage/Drawing/Canvas.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/FramePacer.h"
#include "Stage/Input/Input.h"
#include "Stage/Layout/Layout.h"
#include "Stage/RunningRoutine.h"
#include "Stage/Tween.h"

#include <cassert>

namespace Lark::Stage {

namespace {

// Head of the chain that _previous links. The destructor sets it to its own _previous, so scenes
// must end in the reverse order of their creation.
Scene* s_latest = nullptr;

// Those that are disabled or want no updates leave the list, as pages stay in the scene when they are closed. They leave
// once all are done: until then a later one may enable an earlier one again, which `isIn` keeps from coming twice.
template<typename Update>
void UpdateAll(
    std::vector<Component*>& components, bool Component::* wants, bool Component::* isIn, Update const& update)
{
    auto const stays = [wants](
                           Component const* component) { return component->IsActiveAndEnabled() && component->*wants; };
    bool haveAllStayed = true;
    // The count is taken beforehand, so components added by an update wait for the next call. An
    // index survives the reallocation that adding may cause.
    for (std::size_t i = 0, count = components.size(); i < count; ++i) {
        auto const component = components[i];
        if (component->IsActiveAndEnabled()) {
            // One failing component is reported and doesn't keep the others from their update.
            try {
                update(*component);
            } catch (...) {
                ReportUnhandled("An update of " + component->GetNode()->Path());
            }
        }
        haveAllStayed = stays(component) && haveAllStayed;
    }
    // The predicate also stores its result in the flag, so that flag and list agree and
    // AddToUpdates can add a removed component again.
    if (!haveAllStayed)
        std::erase_if(components, [&](Component* component) { return !(component->*isIn = stays(component)); });
}

}

Scene::Scene(ScreenSize size)
    : _screen(size),
      _input(std::make_unique<Input>(*this)),
      _tweens(std::make_unique<TweenRunner>()),
      _layout(std::make_unique<LayoutQueue>()),
      _previous(std::exchange(s_latest, this)),
      _startTime(MainLoop::Now())
{
    MainLoop::SetFrame([this] { RunFrame(); });
}

Scene::~Scene()
{
    // Relies on DestroyNow to take the node out of _roots. The last one is looked up anew each
    // time, as callbacks may change the list.
    while (!_roots.empty())
        _roots.back()->DestroyNow();
    Bury();
    _renderer.reset();
    s_latest = _previous;
    MainLoop::SetFrame(s_latest ? std::function<void()>([scene = s_latest] { scene->RunFrame(); }) : nullptr);
}

Scene& Scene::Current()
{
    assert(s_latest);
    return *s_latest;
}

bool Scene::HasCurrent() { return s_latest != nullptr; }

void Scene::Step() { MainLoop::StepFrame(); }

void Scene::RunFrame()
{
    MainLoop::BeginFrame();
    ++_frameNumber;
    auto const now = MainLoop::Now() - _startTime;
    _realDelta = float(now - _realTime);
    _realTime = now;
    // After a pause the game goes on where it was.
    _gameDelta = std::min(_realDelta, 1.f / 3) * TimeScale;
    // After a pause of 5 seconds the real time grows by 5, but the game time by 1/3 at a TimeScale
    // of 1, or by 1/6 at 0.5.
    _gameTime += double(_gameDelta);

    _input->Update();
    RunUpdates();
    MainLoop::RunContinuations();
    RunRoutines(/*isEndOfFrame=*/false);
    _tweens->Update(_realDelta);
    RunLateUpdates();
    _layout->Run();
    OnBeforeDraw();
    // Handlers of OnBeforeDraw may have changed the layout, which would otherwise be drawn
    // outdated.
    _layout->Run();
    Draw();
    MainLoop::RunEndOfFrame();
    RunRoutines(/*isEndOfFrame=*/true);
    Bury();
    // Whatever came up after its step had passed, such as a redraw requested by an end-of-frame
    // routine, needs another frame soon.
    if (_needsDraw || !_starts.empty() || _input->HasQueued() || _input->IsHeld())
        FramePacer::WakeWithin(0);
}

void Scene::RunUpdates()
{
    // Components enabled by an OnStart go to the fresh list and start in the next frame.
    auto const starts = std::exchange(_starts, {});
    for (auto const component : starts) {
        if (component->_isStarted || component->_isDestroyed)
            continue;
        if (!component->_isRunning)
            continue; // Enabled again, it comes again.
        component->_isStarted = true;
        component->Run(&Component::OnStart);
        // OnStart may have disabled its own component.
        if (component->_isRunning)
            AddToUpdates(component);
    }
    UpdateAll(_updates, &Component::_wantsUpdate, &Component::_isInUpdates,
        [](Component& component) { component.OnUpdate(); });
}

void Scene::RunLateUpdates()
{
    UpdateAll(_lateUpdates, &Component::_wantsLateUpdate, &Component::_isInLateUpdates,
        [](Component& component) { component.OnLateUpdate(); });
}

void Scene::AddToUpdates(Component* component)
{
    if (component->_wantsUpdate && !std::exchange(component->_isInUpdates, true))
        _updates.push_back(component);
    if (component->_wantsLateUpdate && !std::exchange(component->_isInLateUpdates, true))
        _lateUpdates.push_back(component);
}

void Scene::Draw()
{
    if (!_needsDraw)
        return;
    // Cleared before drawing, so that a request made while drawing counts for the next frame.
    _needsDraw = false;
    ++_drawnFrames;
    if (_renderer)
        _renderer->Draw(*this);
}

// Memory goes last: until here a destroyed node's own code may still have been running.
void Scene::Bury()
{
    // The lists are emptied first, so whatever the callbacks add to them waits for the next call.
    for (auto const& component : std::exchange(_dyingComponents, {})) {
        if (component)
            component->DestroyNow();
    }
    for (auto const& node : std::exchange(_dyingNodes, {})) {
        if (node)
            node->DestroyNow();
    }
    if (_deadNodes.empty() && _deadComponents.empty())
        return;
    auto const isDead = [](Component* component) { return component->_isDestroyed; };
    // These lists don't own their components and would keep dangling pointers after the memory is
    // freed below.
    std::erase_if(_starts, isDead);
    std::erase_if(_updates, isDead);
    std::erase_if(_lateUpdates, isDead);
    std::erase_if(_routines, [](auto const& routine) { return routine->IsOver; });
    // Locals are destroyed in reverse order, so the components are freed before the nodes.
    auto const nodes = std::exchange(_deadNodes, {});
    auto const components = std::exchange(_deadComponents, {});
}

void Scene::SetScreen(ScreenSize size)
{
    if (size == _screen)
        return;
    _screen = size;
    for (auto const& root : _roots) {
        if (auto const canvas = root->OwnCanvas())
            canvas->FitScreen();
    }
    RequestDraw();
    OnScreenChanged();
}

Node* Scene::Find(std::string_view path) const
{
    // "Canvas/Header/Title" is split into the root's name "Canvas" and the rest "Header/Title".
    // When several roots share a name, a failed search goes on with the next one.
    auto const name = path.substr(0, path.find('/'));
    for (auto const& root : _roots) {
        if (root->Name() == name) {
            if (name.size() == path.size())
                return root.get();
            if (auto const found = root->Find(path.substr(name.size() + 1)))
                return found;
        }
    }
    return nullptr;
}

void Scene::SetRenderer(std::shared_ptr<Renderer> renderer)
{
    _renderer = std::move(renderer);
    RequestDraw();
}

Building::Building(Scene& scene) : _scene(scene), _first(scene._unfinished.size()) { ++_scene._buildings; }

// If 3 components were waiting when this one began and 2 came since, the list shrinks back to 3,
// and those of an outer Building remain.
void Building::KeepAsModel() { _scene._unfinished.resize(_first); }

Building::~Building()
{
    // Only the outermost Building finishes the components, including those gathered by inner ones.
    if (--_scene._buildings > 0)
        return;
    // All are created before the first is enabled.
    auto components = std::exchange(_scene._unfinished, {});
    for (auto const& component : components) {
        // A callback may have destroyed a later component, which its handle then shows. The flag
        // keeps OnCreate from running twice.
        if (component && !std::exchange(component->_isCreated, true))
            component->Run(&Component::OnCreate);
    }
    for (auto const& component : components) {
        if (component)
            component->RefreshState();
    }
    components.clear();
    _scene._unfinished = std::move(components); // The next one needs no memory of its own.
}

}

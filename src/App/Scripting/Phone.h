#pragma once

#include "App/Application.h"
#include "App/Scripting/Film.h"
#include "App/Scripting/Step.h"
#include "Stage/ScreenReader.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Lark::App {

// Uses a running Lark as a person would, on a clock that runs as fast as the machine. docs/scripts.md lists the steps.
class Phone {
public:
    explicit Phone(Application& application);

    Failure Run(Step step);
    Failure WaitForStart(); // Until the first screen shows.
    Failure Open(std::string const& route);
    Failure TakePicture(std::string const& path); // Waits until the screen rests.
    void FinishFilm();

    // A tick is a tenth of a second. Phones of one script wait for each other after each, and so share one time.
    void RunTick();
    std::function<void()> OnTick; // Not called by RunTick.

private:
    using Condition = std::function<bool()>;
    // What is at a place, or why nothing is.
    struct Found {
        std::optional<Stage::ScreenReader::Seen> Seen;
        Failure Problem;
    };
    using FindCover = Stage::Node* (*)(Stage::Scene&, Stage::ScreenReader::Seen const&);

    Failure Start(Step& step);
    Failure OpenRoute(Step& step);
    Failure SignIn(Step& step);
    Failure SetFocus(Step& step);
    Failure Tap(Step& step);
    Failure Drag(Step& step);
    Failure Pinch(Step& step);
    Failure Type(Step& step);
    Failure Copy(Step& step);
    Failure PressKey(Step& step);
    Failure Wait(Step& step);
    Failure Gone(Step& step);
    Failure Reads(Step& step);
    Failure Shot(Step& step);
    Failure StartFilm(Step& step);
    Failure Print(Step& step);

    void RunFrame();
    void NextFrame();
    void Pass(double seconds);
    bool PassUntil(Condition const& isDone, double seconds);
    bool WaitUntil(Condition const& isDone); // False when the deadline has passed.
    void Settle();

    Found Find(Place const& place, FindCover findCover);
    Failure WaitToTouch(Place const& place, Stage::Vec2& point);
    void Press(Stage::Vec2 point, double seconds);
    bool CanDraw();

    Application& _application;
    Stage::Scene& _scene;
    std::shared_ptr<Stage::Renderer> _renderer;
    std::optional<Film> _film; // While it runs.
    int _framesOfTick = 0;
    bool _isInBackground = false;
};

}

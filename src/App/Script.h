#pragma once

#include "App/Application.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/ScreenReader.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Lark::App {

// Does what a person would do, step by step, on a clock that runs as fast as the machine. docs/scripts.md lists the
// steps.
class Script {
public:
    explicit Script(Application& application);

    // False at the first step that can't be done; the standard error stream gets the reason with file and line.
    bool RunFile(std::string const& path);

    // Single steps. They answer what went wrong, and nothing otherwise.
    using Failure = std::string;
    Failure Run(std::string_view line);
    Failure Open(std::string const& route);
    Failure SavePicture(std::string const& path); // Waits until the screen rests.

private:
    struct Word {
        std::string Text;
        bool IsQuoted = false;
    };
    struct Place {
        std::string Text;
        bool IsText = false; // Else a node's name.
        int Index = 0;       // Which of several.
    };

    static std::optional<std::vector<Word>> Split(std::string_view line);
    // Takes the words of a place from the front. None when there is none.
    static std::optional<Place> TakePlace(std::vector<Word>& words);

    void Step();
    template<typename Condition>
    bool StepUntil(Condition const& isDone, double seconds);
    void Settle();

    std::optional<Stage::ScreenReader::Seen> Find(Place const& place);
    Failure FindReachable(Place const& place, Stage::Vec2& point); // Waits for it.
    Failure Drag(std::vector<Word> words, bool isFlung);
    Failure TypeText(std::string const& text);
    bool CanDraw();
    Failure StartFilm(std::string const& path, double seconds);
    void FilmFrame();
    void SaveFilm();
    Failure SetScreen(std::vector<Word> const& words); // Its size, and what the phone covers of it.
    Failure PressKey(std::string const& name);

    Application& _application;
    Stage::Scene& _scene;
    std::shared_ptr<Stage::Renderer> _renderer;

    // Small pictures of the screen, side by side.
    struct Film {
        static constexpr int Pictures = 8;
        static constexpr int Shrinking = 4;
        std::string Path;
        double Interval = 0;
        double NextTime = 0;
        int Taken = 0;
        int Width = 0; // Of a picture.
        int Height = 0;
        std::vector<uint32_t> Pixels;
    };
    std::optional<Film> _film; // While it runs.
};

}

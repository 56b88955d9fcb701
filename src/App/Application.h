#pragma once

#include "Stage/Scene.h"

#include <string>
#include <vector>

namespace Lark::App {

// Lark between its start and its end, with or without a window.
class Application {
public:
    explicit Application(Stage::ScreenSize size = {});
    ~Application();

    Stage::Scene& GetScene() { return _scene; }

    // Shows the screen of a route or link, "/template/UI/Overlays/OkPopup" for example. False when there is none.
    bool Open(std::string const& route);
    // What a person sees first, for pictures of it.
    std::vector<std::string> FirstScreens() const;

private:
    Stage::Scene _scene;
    Stage::Node* _canvas;
};

}

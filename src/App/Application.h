#pragma once

#include "Device/Clipboard.h"
#include "Stage/Scene.h"

#include <string>
#include <vector>

namespace Lark::App {

// What a screen copies can be pasted into a text field, and into other programs.
class SharedClipboard final : public Device::Clipboard {
public:
    std::string GetText() const override;
    void SetText(std::string const& text) override;
};

// Lark between its start and its end, with or without a window.
class Application {
public:
    explicit Application(Stage::ScreenSize size = {});
    ~Application();

    Stage::Scene& GetScene() { return _scene; }

    // Shows the screen of a route or link, "/template/UI/Overlays/OkPopup" for example. False when there is none.
    bool Open(std::string const& route);

private:
    Device::StandIn<SharedClipboard> _clipboard;
    Stage::Scene _scene;
};

}

#pragma once

#include <memory>
#include <string>

#include "Device/Provided.h"

namespace Lark::Device {

// The system clipboard, for text.
class Clipboard : public Provided<Clipboard> {
public:
    virtual std::string GetText() const = 0;
    virtual void SetText(std::string const& text) = 0;

    // On a desktop the clipboard needs a window, so the window installs its own implementation. Without a window this
    // one is used, which keeps the text inside the process.
    static std::unique_ptr<Clipboard> Create();
};

class SimulatedClipboard final : public Clipboard {
public:
    std::string GetText() const override { return Text; }
    void SetText(std::string const& text) override { Text = text; }

    std::string Text;
};

}

#pragma once

#include <memory>
#include <string>

#include "Device/Provided.h"

namespace Lark::Device {

// The text that people carry from one application to another.
class Clipboard : public Provided<Clipboard> {
public:
    virtual std::string GetText() const = 0;
    virtual void SetText(std::string const& text) = 0;

    // The desktop's clipboard belongs to its window, so the window puts its own version in place.
    // Without a window this one stays, and the text stays in the program.
    static std::unique_ptr<Clipboard> Create();
};

class SimulatedClipboard final : public Clipboard {
public:
    std::string GetText() const override { return Text; }
    void SetText(std::string const& text) override { Text = text; }

    std::string Text;
};

}

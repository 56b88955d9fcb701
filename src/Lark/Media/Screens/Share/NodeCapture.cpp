#include "Lark/Media/Screens/Share/NodeCapture.h"

#include <cmath>

#include "Stage/Drawing/Renderer.h"
#include "Stage/Scene.h"

namespace Lark::Media {

Stage::TexturePtr CaptureNode(Stage::Node& node)
{
    return CaptureNode(node, int(std::lround(node.Width())), int(std::lround(node.Height())));
}

Stage::TexturePtr CaptureNode(Stage::Node& node, int width, int height)
{
    // Tests and scripts leave their frames undrawn.
    auto const temporary = Stage::Renderer::Current() ? nullptr : Stage::Renderer::Create({});
    auto const renderer = Stage::Renderer::Current();
    if (!renderer)
        return nullptr;
    return renderer->Render(node.GetScene(), {node.WorldRect(), width, height, &node}, Stage::Color::White());
}

}

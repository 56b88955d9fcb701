#include "Lark/Media/Screens/Share/NodeCapture.h"

#include <cmath>

#include "Stage/Drawing/Renderer.h"
#include "Stage/Scene.h"

namespace Lark::Media {

Stage::TexturePtr CaptureNode(Stage::Node& node)
{
    auto const renderer = node.GetScene().GetRenderer();
    if (!renderer)
        return nullptr;
    return renderer->Render(node.GetScene(),
        {node.WorldRect(), int(std::lround(node.Width())), int(std::lround(node.Height())), &node},
        Stage::Color::White());
}

}

/*
 * Pairs the orientations with their names in one table and supplies the simulated screen, which
 * starts in portrait and raises OnChanged from its setters.
 */
#include "Device/ScreenArea.h"

#include "Core/EnumNames.h"

namespace Lark::Device {

EnumNames const& NamesOf(Orientation)
{
    using enum Orientation;
    static EnumNames const names{{"Unknown", Unknown}, {"Portrait", Portrait},
        {"PortraitUpsideDown", PortraitUpsideDown}, {"LandscapeLeft", LandscapeLeft},
        {"LandscapeRight", LandscapeRight}};
    return names;
}

std::unique_ptr<ScreenArea> ScreenArea::Create() { return std::make_unique<SimulatedScreenArea>(); }

}

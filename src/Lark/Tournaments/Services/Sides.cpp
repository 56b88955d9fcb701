/*
 * Picks the named colour of a side; an id other than Blue's gives red.
 */
#include "Lark/Tournaments/Services/Sides.h"

#include "Lark/Shell/Display/ColorManager.h"

namespace Lark::Tournaments {

Stage::Color Sides::GetColor(int64_t sideId)
{
    return Shell::ColorManager::GetColor(sideId == Blue ? "RVB_BLUE" : "RVB_RED");
}

}

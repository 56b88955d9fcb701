/*
 * Subscribes Follow to the scene's OnBeforeDraw while the component is enabled.
 */
#include "Stage/Follower.h"

#include "Stage/Scene.h"

namespace Lark::Stage {

void Follower::OnEnable()
{
    _beforeDraw = GetScene().OnBeforeDraw.Add([this] { Follow(); });
}

}

/*
 * Holds two events; a report from any thread posts the raising of its event to the main loop.
 */
#include "Lark/Storage/Damage.h"

#include "Core/MainLoop.h"

namespace Lark::Storage {

Event<>& OnDamage()
{
    static Event<> event;
    return event;
}

void ReportDamage()
{
    MainLoop::Post([] { OnDamage()(); });
}

Event<>& OnRefusal()
{
    static Event<> event;
    return event;
}

void ReportRefusal()
{
    MainLoop::Post([] { OnRefusal()(); });
}

}

#include "Lark/Base/Happenings.h"

#include <algorithm>
#include <utility>

namespace Lark {

EnumNames const& NamesOf(Happening)
{
    using enum Happening;
    static EnumNames const names{{"Round", Round}, {"Relationship", Relationship}, {"Goal", Goal},
        {"Challenge", Challenge}, {"Achievement", Achievement}};
    return names;
}

namespace Happenings {

namespace {

Event<Happening>& OnReported()
{
    static Event<Happening> event;
    return event;
}

}

void Report(Happening happening) { OnReported()(happening); }

Subscription Listen(std::vector<Happening> happenings, std::function<void()> callback)
{
    return OnReported().Add([happenings = std::move(happenings), callback = std::move(callback)](Happening reported) {
        if (std::ranges::find(happenings, reported) != happenings.end())
            callback();
    });
}

}

}

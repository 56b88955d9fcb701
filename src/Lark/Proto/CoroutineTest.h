#pragma once

#include <cstdint>

#include "Lark/Proto/TestBase.h"

namespace Lark::Proto {

// Each press starts a routine that logs every frame. The other mouse button ends them all.
class CoroutineTest final : public TestBase {
public:
    static MemberTable const& Members();

protected:
    void OnUpdate() override;

private:
    Stage::Routine Run(int64_t id);
};

}

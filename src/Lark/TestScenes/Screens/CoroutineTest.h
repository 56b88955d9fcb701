#pragma once

#include <cstdint>

#include "Lark/TestScenes/Screens/TestBase.h"

namespace Lark::TestScenes {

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

#pragma once

#include "Lark/Statistics/Model/StatsObject.h"
#include "Stage/Component.h"

#include <cstdint>
#include <string_view>

namespace Lark::Stage {
class Label;
}

namespace Lark::Statistics {

// The lowest score of a record, as a link to its round.
class BestScore final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(StatsObject const& record);
    void SetCaption(std::string_view term);
    int64_t RoundId() const { return _roundId; } // 0 without one.

private:
    Handle<Stage::Label> _value;
    Handle<Stage::Label> _caption;
    Handle<Stage::Node> _link;
    int64_t _roundId = 0;
};

}

#pragma once

#include "Lark/Statistics/Model/StatsFilter.h"
#include "Stage/Component.h"

#include <functional>
#include <vector>

namespace Lark::Stage {
class Label;
class Toggle;
}

namespace Lark::Statistics {

// The bar with the three quick filters, or with a summary of any other filter.
class StatsFilterWidget final : public Stage::Component {
public:
    static MemberTable const& Members();

    using Callback = std::function<void(StatsFilter const&)>;

    void Setup(StatsFilter const& filter, Callback onFilterChanged);

private:
    void SetFilter(StatsFilter const& filter);
    void Choose(StatsFilter const& filter);
    void OnClick_Choice(int index);
    void OnClick_Reset() { Choose({.Rounds = 20}); }

    std::vector<Handle<Stage::Toggle>> _choices; // The last 5, the last 20, this season.
    Handle<Stage::Label> _textSeason;
    Handle<Stage::Node> _quickMode;
    Handle<Stage::Node> _customMode;
    Handle<Stage::Label> _textCustom;
    Callback _onFilterChanged;
};

}

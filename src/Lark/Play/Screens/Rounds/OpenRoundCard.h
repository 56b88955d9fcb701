#pragma once

#include "Core/Task.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Stage/Component.h"

#include <string>

namespace Lark::Results {
class PlayedGameElement;
}

namespace Lark::Stage {
class Label;
}

namespace Lark::Play {

// One of the golfer's ongoing rounds, to open or to remove: UI/Play/Rounds/Card. Lists hear of a removal from
// UserGameAPI::OnEventRemoved.
class OpenRoundCard final : public Stage::Component {
public:
    static MemberTable const& Members();

    // `source` names the screen, for analytics.
    void Setup(Results::LegacyRoundPtr const& round, int64_t userId, std::string source);

private:
    void OnClick_More();

    Handle<Results::PlayedGameElement> _element;
    Handle<Stage::Node> _date;
    Handle<Stage::Label> _day;
    Handle<Stage::Label> _time;
    Results::LegacyRoundPtr _round;
    std::string _source;
};

}

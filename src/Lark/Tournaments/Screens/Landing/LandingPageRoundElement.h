/*
 * Declares the data a landing page gives for one round and the row component that shows it. Setup
 * takes a RoundSummary, writes it into the labels and keeps just its callback for a later tap.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Core/DateTime.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Box;
class Label;
}

namespace Lark::Tournaments {

// What a landing page says of one round.
struct RoundSummary {
    enum class State { None, CreateGroupings, Open, Scoring, Finished };

    // Counted from 1 by the landing page view, so the first round has 1.
    int64_t Order = 0;
    std::string Format; // Empty where all rounds have the same.
    std::string CourseAndClub;
    DateTime StartTime; // On the club's clock.
    State Status = State::None;
    std::function<void()> Open;
};

class LandingPageRoundElement final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(RoundSummary round, bool isFirst);

private:
    void SetStatus(RoundSummary::State state);
    void OnClick_OpenManagement();

    Handle<Stage::Box> _plate;
    Handle<Stage::Node> _line;
    Handle<Stage::Label> _name;
    Handle<Stage::Label> _gameFormatName;
    Handle<Stage::Label> _courseAndClub;
    Handle<Stage::Label> _date;
    Handle<Stage::Label> _status;
    Handle<Stage::Box> _statusIcon;

    // Replaced by each Setup and empty before the first.
    std::function<void()> _open;
};

}

/*
 * Declares a list row that receives its texts and its action together in one Choice, so whoever
 * builds the list decides what a click does.
 */
#pragma once

#include <functional>
#include <string>

#include "Core/DateTime.h"
#include "Stage/Component.h"

namespace Lark::Stage {
class Label;
}

namespace Lark::Tournaments {

// A round to choose.
class SelectMultiroundRoundElement final : public Stage::Component {
public:
    struct Choice {
        std::string RoundName; // Empty where there is only one.
        std::string GameName;
        std::string CourseName;
        std::string ClubName;
        DateTime StartTime; // On the club's clock.
        // Must not be empty, as a click calls it unchecked.
        std::function<void()> OnSelected;
    };

    static MemberTable const& Members();

    void Setup(Choice const& choice);

private:
    void OnClick_OpenRound();

    Handle<Stage::Label> _roundName;
    Handle<Stage::Label> _gameName;
    Handle<Stage::Label> _courseName;
    Handle<Stage::Label> _date;

    // Taken from the last Setup; empty before the first.
    std::function<void()> _callback;
};

}

#pragma once

#include <optional>

#include "Lark/Game/Model/GameEvent.h"
#include "Stage/Component.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Setup {

// Shows when a round starts, on the club's clock. Its two actions move the current round.
class RoundDateComponent : public Stage::Component {
public:
    static MemberTable const& Members();

    // Without one of them, nothing is shown.
    void Init(Game::GameEventPtr const& game, Game::EventRoundPtr const& round);

    void OnClick_SetDate();
    void OnClick_SetTime();

protected:
    struct Target {
        Game::GameEventPtr Game;
        Lark::Game::EventRoundPtr Round;
    };
    struct Bounds {
        DateTime First;
        std::optional<DateTime> Last;
    };

    virtual Target EditedRound() const;
    virtual std::optional<Bounds> DateBounds(Game::GameEvent const& game) const;
    virtual std::string_view ErrorSource() const { return "RoundDateComponent"; }

    Target _shown; // From the last Init.

private:
    bool CanEdit(Target const& target, std::string_view action) const;
    void SetDate(DateTime date);
    void OnDatePicked(DateTime date);
    void OnTimePicked(TimeSpan time);

    Handle<Stage::Label> _dateText;
    Handle<Stage::Label> _optionalTimeText;
    Handle<Stage::Node> _inputBlock; // Covers the actions during a competition.
    bool _includeTimeWithDate = false;
};

// The same for a round of a Red-vs-Blue event: it moves the round that it shows, within the dates of the event.
class RvBDateComponent final : public RoundDateComponent {
public:
    static MemberTable const& Members();

private:
    Target EditedRound() const override { return _shown; }
    std::optional<Bounds> DateBounds(Game::GameEvent const& game) const override;
    std::string_view ErrorSource() const override { return "RvBDateComponent"; }
};

}

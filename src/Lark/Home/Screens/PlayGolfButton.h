#pragma once

#include <cstdint>
#include <optional>

#include "Core/Task.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Home {

// The play button's interface to the service that knows the user's rounds. Without such a service there are no open
// rounds.
class IOpenRounds {
public:
    virtual ~IOpenRounds() = default;

    virtual std::optional<bool> HasOpenRoundsNoFetch(int64_t userId) = 0; // Nullopt when that isn't known yet.
    virtual Task<bool> HasOpenRounds(int64_t userId) = 0; // Asks the server. False when that fails.
    virtual void LeaveGame() = 0; // Deselects the current game.
};

// Makes the button on its node the play button: to the user's open rounds if there are any, else to the play menu.
class PlayGolfButton : public Stage::Component {
public:
    static MemberTable const& Members();

    Task<> OnClick_PlayGolf();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnClick();

    Stage::LatestLoad _load{this};
};

}

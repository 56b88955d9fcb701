#pragma once

#include <cstdint>
#include <optional>

#include "Core/Task.h"
#include "Stage/Component.h"

namespace Lark::Home {

// What the play button asks of the service that knows the user's rounds. Until one is registered there are none.
class IOpenRounds {
public:
    virtual ~IOpenRounds() = default;

    virtual std::optional<bool> HasOpenRoundsNoFetch(int64_t userId) = 0; // None when that isn't known yet.
    virtual Task<bool> HasOpenRounds(int64_t userId) = 0; // Asks the server. False when that fails.
    virtual void LeaveGame() = 0; // No game stays selected.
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
    void OnClick() { OnClick_PlayGolf(); }

    bool _isAsking = false;
};

}

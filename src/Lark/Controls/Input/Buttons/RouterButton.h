#pragma once

#include <string>

#include "Stage/ControlEvent.h"
#include "Stage/Input/Pointer.h"

namespace Lark::Controls {

// Makes the button on its node open a route. Ads ignore touches while it is held.
//
//     <Use Template="Controls/PrimaryButton" Text="Play"><RouterButton _targetId="/play"/></Use>
class RouterButton : public Stage::Component, public Stage::PointerDownHandler, public Stage::PointerUpHandler {
public:
    static MemberTable const& Members();

    void OnPointerDown(Stage::PointerEvent& event) override;
    void OnPointerUp(Stage::PointerEvent& event) override;

protected:
    void OnEnable() override;
    void OnDisable() override;

    std::string _targetId; // Empty leads back, "supportlark" to the help centre.

private:
    void OnClick();

    bool _clearHistory = false;
    bool _ignoreIfAlreadyOpen = false;
    Stage::ControlEvent<> _onClickEvents; // Afterwards.
};

// Its route is a setting of the application.
class RemoteRouterButton : public RouterButton {
public:
    static MemberTable const& Members();

protected:
    void OnEnable() override;

private:
    std::string _remoteKey;
};

}

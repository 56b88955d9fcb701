#pragma once

#include <string>

#include "Stage/Component.h"

namespace Lark::Stage {

class Button;

}

namespace Lark::Controls {

// Base class of components that handle clicks of the button on their node while they are enabled.
class ClickAction : public Stage::Component {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    virtual void OnClick() = 0;
};

// Shows a popup by its preset; without one it closes the open popup.
class PopupButton : public ClickAction {
public:
    static MemberTable const& Members();

private:
    void OnClick() override;

    std::string _popupId;
};

// Opens the system's page about this application, and closes the overlay that it stands in.
class OpenDeviceSettingsButton : public ClickAction {
public:
    static MemberTable const& Members();

protected:
    void OnCreate() override; // Hides the button on a device without settings.

private:
    void OnClick() override;

    bool _hideAfterRouting = true;
    Handle<Stage::Node> _overlayRoot;
};

class OpenURLButton : public ClickAction {
public:
    static MemberTable const& Members();

private:
    void OnClick() override;

    std::string _targetURL;
};

class AnalyticsButton : public ClickAction {
public:
    static MemberTable const& Members();

private:
    void OnClick() override;

    std::string _event;
    std::string _event_action;
};

}

#pragma once

#include <string>

#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/Input/Pointer.h"

// Components that open and close overlays from a template, without code.
namespace Lark::Controls {

class SlideAnimationComponent;

// A tap closes its overlay: it slides out first when it can.
class CloseOverlayElement : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    Handle<Stage::Node> OverlayRootObject; // Defaults to this node.

    void OnClick_Close();
    void ReleaseToPool();
    void OnPointerClick(Stage::PointerEvent&) override { OnClick_Close(); }

private:
    Handle<SlideAnimationComponent> _slideAnimationComponent;
};

// A tap opens a template over the view. The next navigation closes it.
class OpenTemplateToCurrentView : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members();

    void OnPointerClick(Stage::PointerEvent& event) override;

protected:
    void OnEnable() override;
    void OnDisable() override { _navigation.End(); }

private:
    void HideTemplate();

    std::string _resourcePath;
    bool _ignoreStatusBar = false;
    Handle<Stage::Node> _openedTemplate;
    Subscription _navigation;
};

}

#pragma once

#include <functional>

#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Api/Model/UserObject.h"
#include "Lark/Base/PerUser.h"
#include "Stage/Component.h"
#include "Stage/TweenSlot.h"

namespace Lark::Controls {

class ButtonComponent;

}

namespace Lark::Stage {

class Graphic;
class Label;

}

namespace Lark::Account {

// Shown when the terms have changed: the user must accept them or is signed out.
class ToSConsentOverlay : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // True if the user has to accept the terms, also if the overlay is already open.
    static bool TryOpen(Api::UserObjectPtr const& user);

    Task<> TermsAccepted();
    void OnUserGone();
    Task<> OnClick_Decline();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override {}

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnDeclineConfirmation(bool termsDeclined);
    void MoveTo(float y, float alpha, std::function<void()> whenDone = {});

    Handle<Stage::Graphic> _bg;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _content;
    Handle<Controls::ButtonComponent> _acceptButton;
    Handle<Stage::Node> _form; // Slides up from the lower edge.

    Stage::TweenSlot _slide;
    Stage::TweenSlot _fade;
    PerUser<> _user{[this] { OnUserGone(); }};
    static inline bool _isOpen = false;
};

}

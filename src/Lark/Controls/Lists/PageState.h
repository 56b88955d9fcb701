#pragma once

#include <functional>

#include "Core/Error.h"
#include "Core/Event.h"
#include "Stage/Component.h"
#include "Stage/ControlEvent.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

// Tells the golfer why something couldn't be loaded, and offers to try again, or to sign in when the session has ended.
// It tries again by itself once the server can be reached.
class FailureNotice final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Setup(ErrorPtr const& error, std::function<void()> retry);

private:
    void OnUpdate() override;
    void OnClick_Retry();

    Handle<Stage::Label> _icon;
    Handle<Stage::Label> _title;
    Handle<Stage::Label> _text;
    Handle<Stage::Node> _button; // Not for what is gone for certain.
    Handle<Stage::Label> _buttonText;
    std::function<void()> _retry;
    bool _isSignedOut = false;
    ErrorPtr _error;
    Subscription _back;
    bool _isBack = false;
};

// Covers a page's content while there is none to show: with a skeleton, the empty state, or a failure and a button to try
// again. It begins with the skeleton. The template is Controls/PageState; an ItemList has one of its own.
class PageState final : public Stage::Component {
public:
    static MemberTable const& Members();

    void ShowLoading() { ShowOnly(_loading.Get()); }
    void ShowContent() { ShowOnly(nullptr); }
    void ShowEmpty() { ShowOnly(_empty.Get()); }
    void ShowFailed(ErrorPtr const& error);

    Stage::ControlEvent<> OnRetry; // The skeleton shows again by then. Without a listener the view opens anew.

private:
    void OnUpdate() override;
    void ShowOnly(Stage::Node const* shown);

    Handle<Stage::Node> _loading;
    Handle<Stage::Node> _empty;
    Handle<FailureNotice> _failed;
    float _lift = 0; // Of the empty state, for the keyboard.
};

}

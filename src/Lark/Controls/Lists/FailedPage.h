#pragma once

#include "Core/Error.h"
#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Stage {

class Label;

}

namespace Lark::Controls {

class PageState;

// Covers a view that can't show anything: with the reason, a button to open it again, and the way back. It goes when the
// view closes. For views without a PageState of their own.
class FailedPage final : public Stage::Component, public Shell::ICanvasListener {
public:
    static MemberTable const& Members();

    static void Cover(Shell::ViewBase& view, ErrorPtr const& error);

    void OnCanvasOpen() override {}
    void OnCanvasClose() override { Uncover(); }

private:
    void Uncover();
    void Retry();
    void OnClick_Back();

    Handle<PageState> _state;
    Handle<Stage::Node> _bar;
    Handle<Stage::Label> _title; // Of the covered page.
    Handle<Stage::Node> _barOverPicture; // For views that begin at the screen's edge.
    std::vector<Handle<Stage::Node>> _covered; // Switched off, so that no skeleton breathes unseen.
};

}

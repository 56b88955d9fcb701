#pragma once

#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Shell {

// Shows any template alone on a page, as a preview during development: "/template/Controls.PrimaryButton".
class TemplateView : public ViewBase {
protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

public:
    static MemberTable const& Members();

private:
    Handle<Stage::Node> _content;
};

}

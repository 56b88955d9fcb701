#pragma once

#include "Lark/Shell/Navigation/ViewBase.h"

namespace Lark::Shell {

// Any template alone on a page, to look at it while it is made: "/template/Controls.PrimaryButton".
class TemplateView : public ViewBase {
protected:
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;

public:
    static MemberTable const& Members();

private:
    Handle<Stage::Node> _content;
};

}

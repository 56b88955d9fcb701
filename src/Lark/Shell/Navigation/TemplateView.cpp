/*
 * Fills a page with the template that its route names, after destroying what an earlier opening
 * left there.
 */
#include "Lark/Shell/Navigation/TemplateView.h"

#include <algorithm>

#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"

namespace Lark::Shell {

using namespace Stage;

void TemplateView::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    while (_content->ChildCount() > 0)
        _content->Child(0)->DestroyNow();
    auto name = context.GetParam("name");
    // A slash would split the route, so folders are written with dots: "Controls.PrimaryButton"
    // becomes "Controls/PrimaryButton".
    std::ranges::replace(name, '.', '/');
    Templates::Instantiate(name, _content.Get());
}

MemberTable const& TemplateView::Members()
{
    static auto const table = MemberTable::Of<TemplateView, ViewBase>({
        Field<&TemplateView::_content>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<TemplateView>("TemplateView");

}

/*
 * Fills a title and a text into a pooled popup, and on closing empties both before giving the
 * popup back.
 */
#include "Lark/Controls/Overlays/InfoPopup.h"

#include "Core/MemberTable.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Controls {

using namespace Stage;

void InfoPopup::Setup(std::string_view title, std::string_view content)
{
    _title->SetText(title);
    _content->SetText(content);
}

void InfoPopup::OnClickClose()
{
    // Done before the release, so the old texts don't stay in the pooled instance and it isn't
    // touched after its return.
    Setup({}, {});
    PoolingSystem::Release(this);
}

MemberTable const& InfoPopup::Members()
{
    static auto const table = MemberTable::Of<InfoPopup>({
        Field<&InfoPopup::_title>(),
        Field<&InfoPopup::_content>(),
        Handler<&InfoPopup::OnClickClose>(),
    });
    return table;
}

static ComponentType const Registered = ComponentType::Add<InfoPopup>("InfoPopup");

}

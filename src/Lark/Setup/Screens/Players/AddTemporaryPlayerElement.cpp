#include "Lark/Setup/Screens/Players/AddTemporaryPlayerElement.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

MemberTable const& AddTemporaryPlayerElement::Members()
{
    static auto const table = MemberTable::Of<AddTemporaryPlayerElement>({
        Handler<&AddTemporaryPlayerElement::OnClick_Add>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<AddTemporaryPlayerElement>("AddTemporaryPlayerElement");

}

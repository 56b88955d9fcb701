#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Controls {

// On a row with a switch: a tap on its words switches, too.
class SwitchRow final : public Stage::Component, public Stage::PointerClickHandler {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SwitchRow>({});
        return table;
    }

    void OnPointerClick(Stage::PointerEvent&) override
    {
        GetNode()->GetComponentInChildren<Stage::Toggle>()->OnSubmit();
    }
};

static auto const Registered = Stage::ComponentType::Add<SwitchRow>("SwitchRow");

}

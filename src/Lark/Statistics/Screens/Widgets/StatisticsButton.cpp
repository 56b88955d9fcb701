/*
 * Turns a click on a button into navigation. When the component is created it subscribes Open to
 * the button, and Open builds the path from the signed-in user's id and the text in _statsType.
 */
#include "Core/Format.h"
#include "Core/Text.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Component.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

#include <string>

namespace Lark::Statistics {

using namespace Stage;
using Shell::Router;

// Makes the button on its node open a tab of the signed-in user's statistics.
class StatisticsButton final : public Component {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override { _button->OnClick.Add(this, &StatisticsButton::Open); }
    // The id is read at the click, not at creation. For user 42 and the default type the path is
    // "/stats/42/goals/-".
    void Open() { Router::Next(Format::Text("/stats/{0}/{1}/-", Shell::SignedInUserId(), Text::ToLower(_statsType))); }

    Handle<Button> _button;
    std::string _statsType = "Goals";
};

MemberTable const& StatisticsButton::Members()
{
    static auto const table = MemberTable::Of<StatisticsButton>({
        Field<&StatisticsButton::_button>(),
        Field<&StatisticsButton::_statsType>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<StatisticsButton>("StatisticsButton");

}

#include "Core/Task.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/ProviderAPI.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::Router;

// Asks a new golfer whose registration has linked a Finnish membership whether to keep it.
class FGUActivateHCPSection final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnClick_Activate() { Router::Next("/whs/confirmaccount/from/registration"); }
    void OnClick_OpenInfo() { ShowInfo("WHSInfoTile", "WHSInfoContent"); }

    Task<> OnClick_Skip()
    {
        auto const error = co_await ProviderAPI::Unlink("uhs");
        ShowError(*this, error, "FGUActivateHCPSection::OnClick_Skip");
        if (!error && ShouldUpdate())
            Router::Default();
    }
};

MemberTable const& FGUActivateHCPSection::Members()
{
    static auto const table = MemberTable::Of<FGUActivateHCPSection, ViewBase>({
        Handler<&FGUActivateHCPSection::OnClick_Activate>(),
        Handler<&FGUActivateHCPSection::OnClick_OpenInfo>(),
        Handler<&FGUActivateHCPSection::OnClick_Skip>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<FGUActivateHCPSection>("FGUActivateHCPSection");

}

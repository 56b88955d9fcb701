/*
 * Offers the last step out of a handicap round: ending it leads to the page where the card is
 * sent, while closing just removes the view. The text is set on enabling, so a view taken from the
 * pool again follows the theme of that moment.
 */
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Component.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;

// Leads a golfer who ends a handicap round to the sending of its card.
class WHSEndGameVerify final : public Component {
public:
    static MemberTable const& Members();

private:
    void OnEnable() override { _url->SetTerm(Whs().Theme().WhsInfoText); }
    void OnClick_Close() { PoolingSystem::Release(this); }

    void OnClick_EndGame()
    {
        // Closing comes last, as it gives this object back to the pool.
        Shell::Router::Next("/handicap/sendscorecard");
        OnClick_Close();
    }

    Handle<Label> _url;
};

MemberTable const& WHSEndGameVerify::Members()
{
    static auto const table = MemberTable::Of<WHSEndGameVerify>({
        Field<&WHSEndGameVerify::_url>(),
        Handler<&WHSEndGameVerify::OnClick_EndGame>(),
        Handler<&WHSEndGameVerify::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSEndGameVerify>("WHSEndGameVerify");

}

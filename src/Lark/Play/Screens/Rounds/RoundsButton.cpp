/*
 * Opens the list of played rounds of whoever is signed in at the moment of the click, because the
 * user's id is put into the route just then.
 */
#include "Core/Format.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Component.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Play {

// Lets a button open all rounds that the signed-in golfer has played.
class RoundsButton final : public Stage::Component {
public:
    static MemberTable const& Members()
    {
        // Built on the first call and shared by later ones.
        static auto const table = MemberTable::Of<RoundsButton>({Handler<&RoundsButton::OnClick_Rounds>()});
        return table;
    }

private:
    void OnClick_Rounds()
    {
        Shell::Router::Next(Format::Text("/profile/{0}/playedrounds/all", Shell::SignedInUserId()));
    }
};

static auto const Registered = Stage::ComponentType::Add<RoundsButton>("RoundsButton");

}

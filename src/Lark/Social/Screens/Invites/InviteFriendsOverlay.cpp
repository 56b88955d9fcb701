/*
 * Takes the sheet by its path and slides it in; it adds no fields or handlers to those that its
 * table has from SheetOverlay.
 */
#include "Lark/Social/Screens/Invites/InviteFriendsOverlay.h"

#include "Stage/Templates/ComponentType.h"

namespace Lark::Social {

using namespace Stage;

void InviteFriendsOverlay::Open() { Take<InviteFriendsOverlay>("UI/Overlays/InviteFriends")->SlideIn(); }

MemberTable const& InviteFriendsOverlay::Members()
{
    static auto const table = MemberTable::Of<InviteFriendsOverlay, SheetOverlay>({});
    return table;
}

static auto const Registered = ComponentType::Add<InviteFriendsOverlay>("InviteFriendsOverlay");

}

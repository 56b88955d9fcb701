#pragma once

#include "Lark/Social/Screens/SheetOverlay.h"

namespace Lark::Social {

// Says why to invite friends, and offers the link to share.
class InviteFriendsOverlay final : public SheetOverlay {
public:
    static MemberTable const& Members();

    static void Open();
};

}

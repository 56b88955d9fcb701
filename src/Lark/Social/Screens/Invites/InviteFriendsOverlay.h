#pragma once

#include "Lark/Controls/Overlays/SheetOverlay.h"

namespace Lark::Social {

// Says why to invite friends, and offers the link to share.
class InviteFriendsOverlay final : public Controls::SheetOverlay {
public:
    static MemberTable const& Members();

    static void Open();
};

}

#pragma once

#include "Core/Handle.h"
#include "Core/Task.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Social/Screens/Invites/FriendInviteOverlayInviteElement.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// Offers requests for friendship one card at a time, after the golfer has shown their code. One that is passed over
// stays pending.
class FriendInviteOverlay final : public Controls::SheetOverlay {
public:
    static constexpr int AcceptDelay = 2000; // Milliseconds.

    static MemberTable const& Members();

    static void Open(CommunityList const& users); // Nothing opens without any.

private:
    void ShowInviter();
    void ShowNext();
    void LogAnswer(bool isAccepted) const;
    Task<> OnClick_Accept();
    void OnClick_Ignore();

    Handle<FriendInviteOverlayInviteElement> _inviteElement;
    Handle<Stage::Label> _requestCount;

    CommunityList _invites;
    std::size_t _current = 0;
    Stage::LatestLoad _accepting{this};
};

}

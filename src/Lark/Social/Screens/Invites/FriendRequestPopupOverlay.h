#pragma once

#include <cstdint>

#include "Core/Handle.h"
#include "Lark/Controls/Overlays/SheetOverlay.h"
#include "Stage/Node.h"

namespace Lark::Social {

// Offers the requests for friendship on the home page: once in a run, and again on the way back from a requester's
// profile. It reads them from the cached community.
class FriendRequestPopupOverlay final : public Controls::SheetOverlay {
public:
    static constexpr char IsEnabledKey[] = "FriendRequestPopupIsEnabled";
    static constexpr std::size_t MaxRequests = 10; // With more it doesn't open by itself.

    static MemberTable const& Members();

    static void TryOpen(); // Queues it, if it is due.

private:
    static void Open();
    void UpdateList();
    void ViewProfile(int64_t userId);
    void OnClosed() override;

    Handle<Stage::Node> _content;
    Handle<Stage::Node> _rowTemplate;
};

}

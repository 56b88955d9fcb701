/*
 * Shows a handicap update as one or two cards in a pager and shares the current one as a picture.
 * Setup fills both cards and hides the back one if the goal has no range. Sharing captures the
 * node that the current card offers and passes the picture to the sharing service.
 */
#include "Lark/Handicaps/Screens/Goal/ShareHCPUpdateElement.h"

#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Handicaps/Screens/Goal/HCPUpdateCard.h"
#include "Lark/Media/Screens/Share/NodeCapture.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void ShareHCPUpdateElement::Setup(Statistics::HandicapUpdate const& update)
{
    _frontHCPUpdateCard->Setup(update, HCPUpdateCard::Side::Front);
    _backHCPUpdateCard->Setup(update, HCPUpdateCard::Side::Back);
    // Switched before the layout is rebuilt and the pages are counted, so that both steps see
    // which cards are active.
    _backHCPUpdateCard->GetNode()->SetActive(update.HasGoalRange());
    _pagingIndicators->SetActive(update.HasGoalRange());
    Layout::Rebuild(GetNode());
    _pager->RefreshPageCount();
    // Returns to the front card, also when the element is set up again with another update.
    _pager->SetPage(0);
}

Task<> ShareHCPUpdateElement::OnClick_Share()
{
    // Page 0 is the front; a higher page means the back.
    auto const card = (_pager->CurrentPage > 0 ? _backHCPUpdateCard : _frontHCPUpdateCard)->CaptureRt();
    auto const picture = Media::CaptureNode(*card, 1080, 1920);
    // Without a picture the golfer gets an error and nothing is shared.
    if (!picture)
        co_return Shell::PopupManager::Error(Error::UnknownError());
    // Kept as a local of the coroutine, so the options last until the awaited sharing is done.
    Media::SharingService::ShareOptions const options{
        .Images = {picture}, .OverrideShareType = "handicap_update_card", .FileName = "handicap_update"};
    co_await Media::SharingService::Share({}, "share_hcp_update_card", options);
}

MemberTable const& ShareHCPUpdateElement::Members()
{
    static auto const table = MemberTable::Of<ShareHCPUpdateElement>({
        Field<&ShareHCPUpdateElement::_pager>(),
        Field<&ShareHCPUpdateElement::_pagingIndicators>(),
        Field<&ShareHCPUpdateElement::_frontHCPUpdateCard>(),
        Field<&ShareHCPUpdateElement::_backHCPUpdateCard>(),
        Handler<&ShareHCPUpdateElement::OnClick_Share>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<ShareHCPUpdateElement>("ShareHCPUpdateElement");

}

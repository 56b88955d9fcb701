#include "Lark/Handicaps/Screens/Goal/ShareHCPUpdateElement.h"

#include <utility>

#include "Core/TaskUtils.h"
#include "Lark/Controls/Tabs/UIPagingComponent.h"
#include "Lark/Handicaps/Screens/Goal/HCPUpdateCard.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Media/Services/TextureExtensions.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Layout/Layout.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Handicaps {

using namespace Stage;

void ShareHCPUpdateElement::Setup(HandicapUpdate const& update)
{
    _frontHCPUpdateCard->Setup(update, HCPUpdateCard::Side::Front);
    _backHCPUpdateCard->Setup(update, HCPUpdateCard::Side::Back);
    _backHCPUpdateCard->GetNode()->SetActive(update.HasGoalRange());
    _pagingIndicators->SetActive(update.HasGoalRange());
    Layout::Rebuild(GetNode());
    _pager->RefreshPageCount();
    _pager->SetPage(0);
    _shareInProgress = false;
}

void ShareHCPUpdateElement::OnClick_Share()
{
    if (std::exchange(_shareInProgress, true))
        return;
    auto const& card = _pager->CurrentPage > 0 ? _backHCPUpdateCard : _frontHCPUpdateCard;
    StartRoutine(Media::CameraExtensions::CaptureUIObjectToTexture(Handle<Node>(card->CaptureRt()), 1080, 1920,
        [this](TexturePtr picture) { TaskUtils::Forget(Share(std::move(picture))); }));
}

Task<> ShareHCPUpdateElement::Share(TexturePtr picture)
{
    if (picture) {
        Media::SharingService::ShareOptions const options{
            .Images = {picture}, .OverrideShareType = "handicap_update_card", .FileName = "handicap_update"};
        co_await Media::SharingService::Share({}, "share_hcp_update_card", options);
    } else {
        Shell::PopupManager::Error(Error::UnknownError());
    }
    _shareInProgress = false;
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

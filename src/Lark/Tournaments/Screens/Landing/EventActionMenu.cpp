#include "Lark/Tournaments/Screens/Landing/EventActionMenu.h"

#include "Device/Haptics.h"
#include "Lark/Controls/Overlays/BottomSheet.h"
#include "Lark/Game/Model/EventBase.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/GameSession/Services/LostRound.h"
#include "Lark/Results/Model/LegacyRoundObject.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Services/TournamentDeletion.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using Results::UserRoundsService;
using Texts::ScriptLocalization::Get;

void EventActionMenu::Setup(std::shared_ptr<Game::EventBase> event, bool canEdit)
{
    _event = std::move(event);
    _creatorContent->SetActive(canEdit);
    _participantContent->SetActive(!canEdit);
    _privateGameToggle->SetIsOnWithoutNotify(_event->IsPrivate());
}

void EventActionMenu::Open() { _sheet->Open(); }

void EventActionMenu::ResetState()
{
    _sheet->Close();
    _sheet->GetNode()->SetActive(false);
}

void EventActionMenu::OnToggle_PrivateGame(bool isOn)
{
    Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    _event->SetIsPrivate(isOn);
}

Task<> EventActionMenu::OnClick_LeaveTournament()
{
    int64_t const eventId = _event->Id();
    auto const goHome = Shell::WhilePageIsOpen(GameSession::GoHome);
    bool const isConfirmed =
        co_await Shell::PopupManager::Confirm(Get("Popup_LeaveTournament_Headline"), Get("Popup_LeaveTournament_Text"));
    if (!isConfirmed)
        co_return;
    Shell::LoadingIndicator::Scope const loading;
    auto const error =
        co_await Services::Need<UserRoundsService>().DeleteGame(eventId, /*deleteForAll=*/false, /*newCreatorId=*/0);
    if (error)
        co_return EventScreens::ShowAndReport(error, "EventActionMenu::LeaveTournament");
    goHome();
    Services::Need<GameSession::GameService>().Current.LeaveForgotten();
}

Task<> EventActionMenu::OnClick_DeleteTournament()
{
    return TournamentDeletion::Confirm(
        _event->Id(), [goHome = Shell::WhilePageIsOpen(GameSession::GoHome)](bool isDeleted) {
            if (isDeleted)
                goHome();
        });
}

MemberTable const& EventActionMenu::Members()
{
    static auto const table = MemberTable::Of<EventActionMenu>({
        Field<&EventActionMenu::_sheet>(),
        Field<&EventActionMenu::_privateGameToggle>(),
        Field<&EventActionMenu::_creatorContent>(),
        Field<&EventActionMenu::_participantContent>(),
        Handler<&EventActionMenu::OnToggle_PrivateGame>(),
        Handler<&EventActionMenu::OnClick_LeaveTournament>(),
        Handler<&EventActionMenu::OnClick_DeleteTournament>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<EventActionMenu>("EventActionMenu");

}
